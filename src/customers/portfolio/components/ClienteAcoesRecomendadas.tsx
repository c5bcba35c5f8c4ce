/*
 * Lists the first few recommended actions for one customer, each with buttons to start an order or
 * book a visit. An order leaves for the orders page with the customer and the action in the
 * address. A visit stays here: the chosen action's id opens the one dialog that all rows share,
 * and a successful booking marks that action as converted.
 */
import { Button, Skeleton } from '@mantine/core';
import { IconClock } from '@tabler/icons-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { useModulos } from '@/access/data/useModulos';
import {
  useClienteActions,
  useUpdateRecommendActionStatus,
} from '@/customers/actions/data/recommendedActions';
import {
  actionPriorityTone,
  actionStatusLabel,
  actionStatusTone,
} from '@/customers/actions/rules/recommendedActions';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { ClienteAgendarVisitaDialog } from '../../scheduling/components/ClienteAgendarVisitaDialog';
import { ClienteQuickActions } from '../../scheduling/components/ClienteQuickActions';
import styles from './ClienteDetails.module.css';
import { useCustomerDesk } from './CustomerDialogs';

/**
 * The list is cut here and the rest is counted from the same number, so the two cannot disagree.
 */
const SHOWN = 3;

/** What the company's analysis proposes to do about a customer, and the means to do it at once. */
export function ClienteAcoesRecomendadas({ clienteId }: { clienteId: string }) {
  const { data: actions, isLoading } = useClienteActions(clienteId);
  // Holds the id of the action a visit is being booked for, and null means the dialog is closed.
  // One value does both jobs, so the dialog cannot be open without an action to mark afterwards.
  const [visitFor, setVisitFor] = useState<string | null>(null);
  // Whoever else follows the link is refused there.
  const { isAdmin } = useCustomerDesk();
  // The link to all actions needs both: an admin, and the module allowed for this company's use.
  const { salesIntelligencePermitido } = useModulos();
  const updateStatus = useUpdateRecommendActionStatus();
  const navigate = useNavigate();
  if (isLoading) return <Skeleton height={72} radius="md" />;
  // Covers an empty list as well as missing data, so a failed load shows no section at all.
  if (!actions?.length) return null;
  // With 5 actions, 3 are drawn and the line below says +2. With 2 the result is -1, which the
  // test for more than zero keeps off the page.
  const others = actions.length - SHOWN;
  // Priority and status come as data, so a value without a tone falls back to neutral, and a
  // status without a label shows as it came. A potential value of zero or none is left out. The
  // dialog reports success while visitFor still names the action, and closing it clears the id.
  // For an order no status is changed here: the action's id just travels in the address.
  return (
    <section>
      <div className={parts.line} data-spread>
        <h3>Ações Recomendadas</h3>
        {isAdmin && salesIntelligencePermitido && (
          <Button component={Link} to="/sales-intelligence" variant="subtle" size="compact-sm">
            Ver todas
          </Button>
        )}
      </div>
      <ul className={styles.actions}>
        {actions.slice(0, SHOWN).map((action) => (
          <li key={action.id}>
            <div>
              <strong>{action.titulo}</strong>
              <span className={styles.pills}>
                <StatusPill
                  size="sm"
                  tone={actionPriorityTone[action.prioridade] ?? 'neutral'}
                  label={action.prioridade}
                />
                <StatusPill
                  size="sm"
                  tone={actionStatusTone[action.status] ?? 'neutral'}
                  label={actionStatusLabel[action.status] ?? action.status}
                />
                {action.prazo_execucao && (
                  <span>
                    <IconClock size={14} aria-hidden /> {formatDayMonth(action.prazo_execucao)}
                  </span>
                )}
                {(action.valor_potencial ?? 0) > 0 && (
                  <span className={styles.free}>{formatMoney(action.valor_potencial ?? 0)}</span>
                )}
              </span>
              {action.descricao && <p>{action.descricao}</p>}
            </div>
            <ClienteQuickActions
              onPedido={() => navigate(`/pedidos?cliente_id=${clienteId}&novo=true&action=${action.id}`)}
              onVisita={() => setVisitFor(action.id)}
            />
          </li>
        ))}
      </ul>
      {others > 0 && <p className={styles.more}>+{others} ação(ões) adicionais</p>}
      <ClienteAgendarVisitaDialog
        open={visitFor !== null}
        onOpenChange={(open) => !open && setVisitFor(null)}
        clienteId={clienteId}
        onSuccess={() => visitFor && updateStatus.mutate({ actionId: visitFor, status: 'convertida' })}
      />
    </section>
  );
}
