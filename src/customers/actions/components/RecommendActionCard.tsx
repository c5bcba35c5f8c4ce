import { ActionIcon, Badge, Menu } from '@mantine/core';
import {
  IconAlertTriangle,
  IconBasketDown,
  IconCalendar,
  IconDiscount,
  IconDotsVertical,
  IconTrendingDown,
  IconTrendingUp,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { ClienteAgendarVisitaDialog } from '@/customers/scheduling/components/ClienteAgendarVisitaDialog';
import { ClienteQuickActions } from '@/customers/scheduling/components/ClienteQuickActions';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { useUnifiedActions } from '../data/recommendedActions';
import { actionPriorityTone, actionStatusLabel, actionStatusTone } from '../rules/recommendedActions';

type Action = NonNullable<ReturnType<typeof useUnifiedActions>['data']>[number];

const kinds: Record<string, { label: string; icon: TablerIcon }> = {
  risco_churn: { label: 'Risco de Churn', icon: IconAlertTriangle },
  queda_volume: { label: 'Queda de Volume', icon: IconTrendingDown },
  crescimento_anormal: { label: 'Crescimento Anormal', icon: IconTrendingUp },
  desconto_excessivo: { label: 'Desconto Excessivo', icon: IconDiscount },
  mix_empobrecido: { label: 'Mix Empobrecido', icon: IconBasketDown },
};

export const salesEventKind = (type: string) => kinds[type] ?? { label: 'Evento', icon: IconAlertTriangle };

type Props = {
  action: Action;
  onUpdateStatus: (actionId: string, status: string) => void;
  isUpdating: boolean;
  /** Where the event stands above the card already. */
  hideEventHeader?: boolean;
};

const OPEN = ['sugerida', 'aceita', 'em_execucao'];
const CONVERTED = ['convertida', 'concluida'];

/** One thing that the analysis proposes, with the means to do it. */
export function RecommendActionCard({ action, onUpdateStatus, isUpdating, hideEventHeader = false }: Props) {
  const { id, cliente, cliente_id, evento, status, resultado, valor_realizado } = action;
  const isOpen = OPEN.includes(status);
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
              {cliente && (
                <Menu.Item component={Link} to={`/clientes?busca=${encodeURIComponent(cliente.codigo)}`}>
                  Abrir cliente
                </Menu.Item>
              )}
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
      {action.descricao && <p className={parts.quiet}>{action.descricao}</p>}
      {CONVERTED.includes(status) && (resultado || valor_realizado !== null) && (
        <p>
          {resultado} {valor_realizado !== null && <b>{formatMoney(valor_realizado)}</b>}
        </p>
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

type DeedsProps = {
  actionId: string;
  customerId: string;
  customerName?: string;
  onVisitPlanned: () => void;
};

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
  const change = event.variacao_percentual;
  return (
    <div className={`${parts.line} ${parts.quiet}`}>
      <Icon size={18} aria-hidden /> {label}
      {change !== null && (
        <b>
          {change > 0 && '+'}
          {change.toFixed(1)}%
        </b>
      )}
    </div>
  );
}
