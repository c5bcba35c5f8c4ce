import type { Cliente } from './customer';

export type CreditState = 'ok' | 'warning' | 'blocked';
export type ClienteStatusKey = CreditState | 'inativo' | 'boleto_aberto';

type Credit = Pick<Cliente, 'status' | 'limite_credito' | 'saldo_devedor'>;

/** From this share of the limit on, the next order may go over it. */
const WARNING_PERCENT = 80;

/** A limit of 0 means that none is set. Rows kept on the device carry no debt and count as in order. */
export function clienteCreditState({ status, limite_credito, saldo_devedor }: Credit): CreditState {
  if (status === 'bloqueado') return 'blocked';
  const limit = limite_credito ?? 0;
  if (limit === 0) return 'ok';
  return ((saldo_devedor ?? 0) / limit) * 100 >= WARNING_PERCENT ? 'warning' : 'ok';
}

/** The one state that a card shows: what stops an order comes before what only needs care. */
export function clienteStatusKey(cliente: Credit, hasBoletoVencido: boolean): ClienteStatusKey {
  if (cliente.status === 'inativo') return 'inativo';
  const credit = clienteCreditState(cliente);
  return hasBoletoVencido && credit !== 'blocked' ? 'boleto_aberto' : credit;
}

export const clienteStatusStyles = {
  ok: { label: 'Crédito OK', tone: 'success' },
  warning: { label: 'Atenção', tone: 'warning' },
  blocked: { label: 'Bloqueado', tone: 'danger' },
  inativo: { label: 'Inativo', tone: 'danger' },
  boleto_aberto: { label: 'Boleto em Aberto', tone: 'warning' },
} as const satisfies Record<ClienteStatusKey, { label: string; tone: string }>;

export const mayBuy = (key: ClienteStatusKey) => key !== 'inativo' && key !== 'blocked';
