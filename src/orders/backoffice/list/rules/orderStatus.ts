import { rightNow } from '@/shared/clock';
import { dayKeyOf, formatDayMonth, formatTime, toDate } from '@/shared/dates';
import type { PedidoListRow } from './orderRow';

/** `tone` names a colour family of the kit. */
export type StateLook = { label: string; tone: string };

/** Through these people take an order by hand. */
export const manualStatusConfig = {
  draft: { label: 'Rascunho', tone: 'neutral' },
  pending: { label: 'Aguardando', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'success' },
  shipped: { label: 'Em trânsito', tone: 'accent' },
  delivered: { label: 'Entregue', tone: 'success' },
  cancelled: { label: 'Cancelado', tone: 'danger' },
} as const satisfies Record<string, StateLook>;

/** Tells a price that somebody must approve from an order that simply waits its turn. */
export const AWAITS_APPROVAL = 'Aguarda aprovação da liderança';

/** The ERP may hold a part of the order, and waits for the rest. */
export const ON_ITS_WAY_TO_ERP = 'Envio ao ERP não concluído';

/** In the order of the filter. */
export const pedidoStatusConfig = {
  ...manualStatusConfig,
  processing: { label: 'Em processamento', tone: 'accent' },
  sent_to_erp: { label: 'Enviado ERP', tone: 'accent' },
} as const satisfies Record<string, StateLook>;
export type PedidoStatus = keyof typeof pedidoStatusConfig;

/** What became of the order in the ERP, by the ERP's own numbers. */
export const erpSituacaoConfig = {
  261: { label: 'Cancelado', tone: 'danger' },
  270: { label: 'Cadastrado', tone: 'info' },
  271: { label: 'Comprometido', tone: 'warning' },
  272: { label: 'Faturado', tone: 'success' },
  273: { label: 'Embarcado', tone: 'teal' },
} as const satisfies Record<number, StateLook>;
export type ErpSituacao = keyof typeof erpSituacaoConfig;

export type DisplayState = StateLook & { key: PedidoStatus | ErpSituacao };

type Known = Pick<PedidoListRow, 'status' | 'situacao_codigo' | 'enviado_erp_em'>;

/** The one state that tells most: the ERP's word comes before ours. */
export function displayStateOf({ status, situacao_codigo, enviado_erp_em }: Known): DisplayState {
  if (situacao_codigo && Object.hasOwn(erpSituacaoConfig, situacao_codigo)) {
    const key = Number(situacao_codigo) as ErpSituacao;
    return { key, ...erpSituacaoConfig[key] };
  }
  const wanted = enviado_erp_em ? 'sent_to_erp' : status;
  const key = Object.hasOwn(pedidoStatusConfig, wanted) ? (wanted as PedidoStatus) : 'pending';
  return { key, ...pedidoStatusConfig[key] };
}

/** "Hoje, 09:05", "Ontem, 17:40", then "25/12, 14:05". */
export function formatOrderDateLabel(timestamp: string, now = rightNow()): string {
  const date = toDate(timestamp);
  if (!date) return '';
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  const day = dayKeyOf(date);
  if (day === dayKeyOf(now)) return `Hoje, ${formatTime(date)}`;
  if (day === dayKeyOf(yesterday)) return `Ontem, ${formatTime(date)}`;
  return `${formatDayMonth(date)}, ${formatTime(date)}`;
}
