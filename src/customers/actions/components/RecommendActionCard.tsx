/*
 * Renders one recommended action as a card and offers the deeds that fit its status. A pending
 * action gets the menu and the order and visit buttons, a converted one its result and earned
 * value. The card keeps no copy of the status: it reports a wanted change through onUpdateStatus
 * and shows whatever the action prop says next. An action with a playbook shows the guided sale in
 * place of its description. The only local state is whether the panel and the visit dialog are
 * open.
 */
import { ActionIcon, Badge, Button, Menu } from '@mantine/core';
import { IconCalendar, IconCheck, IconCompass, IconDotsVertical } from '@tabler/icons-react';
import { Suspense, use, useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { GuidedSalePanel } from '@/calls/guidedSale';
import { ClienteAgendarVisitaDialog } from '@/customers/scheduling/components/ClienteAgendarVisitaDialog';
import { ClienteQuickActions } from '@/customers/scheduling/components/ClienteQuickActions';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { useUnifiedActions } from '../data/recommendedActions';
import {
  actionPriorityTone,
  actionStatusLabel,
  actionStatusTone,
  convertedActionStatuses,
  isAmong,
  pendingActionStatuses,
} from '../rules/recommendedActions';
import { salesEventKind } from './salesEventKind';

/**
 * Taken from the query's own result, so a change to the selected columns reaches the card without
 * a second declaration.
 */
type Action = NonNullable<ReturnType<typeof useUnifiedActions>['data']>[number];

type Props = {
  action: Action;
  /**
   * The card itself sends two values: 'dispensada' from the menu and 'convertida' after a planned
   * visit.
   */
  onUpdateStatus: (actionId: string, status: string) => void;
  /**
   * Blocks only the dismissal while a write runs; the customer link and the deeds stay usable.
   */
  isUpdating: boolean;
  /** Where the event stands above the card already. */
  hideEventHeader?: boolean;
};

/**
 * A customer with a code is addressed by it, any other by a search for the name. Encoding keeps a
 * name in one piece: "A & B" becomes A%20%26%20B, where a bare & would start a new parameter.
 * Without a customer the search is empty.
 */
const customerAddress = (customer: Action['cliente']) =>
  customer?.codigo
    ? `/clientes?codigo=${encodeURIComponent(customer.codigo)}`
    : `/clientes?search=${encodeURIComponent(customer?.nome ?? '')}`;

/** One thing that the analysis proposes, with the means to do it. */
export function RecommendActionCard({ action, onUpdateStatus, isUpdating, hideEventHeader = false }: Props) {
  const { id, cliente, cliente_id, evento, status, resultado, valor_realizado } = action;
  // True for 'sugerida', 'aceita' and 'em_execucao'. The menu and the deeds both depend on it, so
  // a finished action can be neither dismissed nor converted from here.
  const isOpen = isAmong(pendingActionStatuses, status);
  return (
    <Section>
      {evento && !hideEventHeader && <EventHeader event={evento} />}
      <div className={parts.line} data-spread>
        <strong>{action.titulo}</strong>
        {isOpen && (
          <PageMenu position="bottom-end">
            <Menu.Target>
              <ActionIcon aria-label={`Mais ações: ${action.titulo}`}>
                <IconDotsVertical size={20} aria-hidden />
              </ActionIcon>
            </Menu.Target>
            <Menu.Dropdown>
              <Menu.Item component={Link} to={customerAddress(cliente)}>
                Abrir cliente
              </Menu.Item>
              <Menu.Item disabled={isUpdating} onClick={() => onUpdateStatus(id, 'dispensada')}>
                Dispensar
              </Menu.Item>
            </Menu.Dropdown>
          </PageMenu>
        )}
      </div>
      {cliente && <div>{cliente.nome}</div>}
      <div className={parts.toolbar}>
        <StatusPill
          size="sm"
          tone={actionStatusTone[status] ?? 'neutral'}
          label={actionStatusLabel[status] ?? status}
        />
        <StatusPill
          size="sm"
          tone={actionPriorityTone[action.prioridade] ?? 'neutral'}
          label={action.prioridade}
        />
        {action.playbook_id && <Badge variant="light">Playbook</Badge>}
        {action.prazo_execucao && (
          <span className={parts.quiet}>
            <IconCalendar size={14} aria-hidden /> {formatDayMonth(action.prazo_execucao)}
          </span>
        )}
        {(action.valor_potencial ?? 0) > 0 && <b>{formatMoney(action.valor_potencial ?? 0)}</b>}
      </div>
      {action.playbook_id ? (
        <GuidedSale action={action} playbookId={action.playbook_id} />
      ) : (
        action.descricao && <p className={parts.quiet}>{action.descricao}</p>
      )}
      {isAmong(convertedActionStatuses, status) && resultado && (
        <div className={parts.line}>
          <IconCheck size={18} color="var(--success)" aria-hidden />
          <span>
            {resultado}
            {valor_realizado ? ` · ${formatMoney(valor_realizado)}` : ''}
          </span>
        </div>
      )}
      {isOpen && cliente_id && (
        <Deeds
          actionId={id}
          customerId={cliente_id}
          customerName={cliente?.nome}
          onVisitPlanned={() => onUpdateStatus(id, 'convertida')}
        />
      )}
    </Section>
  );
}

/** The talk itself, in the card that proposes it. */
function GuidedSale({ action, playbookId }: { action: Action; playbookId: string }) {
  // The panel is mounted only while this is true, so hiding it also drops the React state held
  // inside it.
  const [isOpen, setIsOpen] = useState(false);
  const Panel = use(GuidedSalePanel);
  // With no panel there is nothing to open, so the button goes too. The description does not step
  // in, because the card chose this branch by playbook_id alone.
  if (!Panel) return null;
  return (
    <>
      <Button
        variant="light"
        leftSection={<IconCompass size={18} aria-hidden />}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {isOpen ? 'Ocultar Playbook' : 'Abrir Venda Guiada'}
      </Button>
      {isOpen && (
        <Suspense fallback={<SkeletonRows count={3} />}>
          <Panel
            playbookId={playbookId}
            actionId={action.id}
            clienteId={action.cliente_id}
            vendedorId={action.vendedor_id}
          />
        </Suspense>
      )}
    </>
  );
}

/**
 * Plain ids instead of the whole action, because the card renders the deeds only after checking
 * that cliente_id is there.
 */
type DeedsProps = {
  actionId: string;
  customerId: string;
  customerName?: string;
  /**
   * Runs on the dialog's success, not on its opening; the card answers it by setting the status to
   * 'convertida'.
   */
  onVisitPlanned: () => void;
};

/**
 * The two deeds end differently. An order leaves the page and takes the action's id along in the
 * address, with no status change made here. A visit is planned in a dialog on the spot, and only
 * its success reports back to the card.
 */
function Deeds({ actionId, customerId, customerName, onVisitPlanned }: DeedsProps) {
  const [isScheduling, setIsScheduling] = useState(false);
  const navigate = useNavigate();
  return (
    <>
      <ClienteQuickActions
        onPedido={() => navigate(`/pedidos?cliente_id=${customerId}&novo=true&action=${actionId}`)}
        onVisita={() => setIsScheduling(true)}
      />
      <ClienteAgendarVisitaDialog
        open={isScheduling}
        onOpenChange={setIsScheduling}
        clienteId={customerId}
        clienteNome={customerName}
        onSuccess={onVisitPlanned}
      />
    </>
  );
}

function EventHeader({ event }: { event: NonNullable<Action['evento']> }) {
  const { label, icon: Icon } = salesEventKind(event.tipo_evento);
  // A change of 12.4 reads "+12%", one of -30.6 reads "-31%" with the sign of the number itself,
  // and 0 reads "0%". The test is against null and not for truthiness, so that a zero is still
  // shown.
  const change = event.variacao_percentual;
  return (
    <div className={`${parts.line} ${parts.quiet}`}>
      <Icon size={18} aria-hidden /> {label}
      {change !== null && (
        <b>
          {change > 0 && '+'}
          {Math.round(change)}%
        </b>
      )}
    </div>
  );
}
