import { roundToCents } from '@/shared/money';

type Status = { shop: string; shopper: string; tone: 'neutral' | 'info' | 'success' | 'danger' };

/** The states of an order and of each of its parts, as the shop and as its customers call them. */
const statuses = {
  pendente: { shop: 'Pendente', shopper: 'Pendente', tone: 'neutral' },
  confirmado: { shop: 'Confirmado', shopper: 'Confirmado', tone: 'info' },
  preparando: { shop: 'Preparando', shopper: 'Em preparo', tone: 'info' },
  saiu_entrega: { shop: 'Saiu p/ Entrega', shopper: 'Saiu para entrega', tone: 'info' },
  entregue: { shop: 'Entregue', shopper: 'Entregue', tone: 'success' },
  cancelado: { shop: 'Cancelado', shopper: 'Cancelado', tone: 'danger' },
} satisfies Record<string, Status>;

export type OrderStatus = keyof typeof statuses;

/** The usual course of an order; it may be called off at any point of it. */
export const vitrineOrderFlow = ['pendente', 'confirmado', 'preparando', 'saiu_entrega', 'entregue'] as const;

/** What is missing or unknown has not been looked at yet. */
export const orderStatus = (stored: string | null | undefined): OrderStatus =>
  stored && Object.hasOwn(statuses, stored) ? (stored as OrderStatus) : 'pendente';

export const orderStatusLook = (stored: string | null | undefined): Status => statuses[orderStatus(stored)];

export const orderOrigins = {
  distribuidor: { label: 'Distribuidor', tone: 'info' },
  varejista: { label: 'Loja', tone: 'success' },
} as const;

export const isSplitOrder = (order: { tem_split: boolean | null; vitrine_subpedidos: readonly unknown[] }) =>
  !!order.tem_split && order.vitrine_subpedidos.length > 0;

type Amounts = { subtotal: number; taxa_entrega: number; total: number };

/** What stands between the goods and the total. Free delivery has lowered the fee, and is no discount besides. */
export const orderCharges = ({ subtotal, taxa_entrega, total }: Amounts) => ({
  fee: taxa_entrega,
  discount: roundToCents(subtotal + taxa_entrega - total),
});

export const paymentChoices = [
  { value: 'pix', label: 'PIX' },
  { value: 'dinheiro', label: 'Dinheiro' },
  { value: 'cartao_credito', label: 'Crédito' },
  { value: 'cartao_debito', label: 'Débito' },
] as const;

/** Cash is always welcome. */
export const acceptedPayments = ({
  aceita_pix,
  aceita_cartao,
}: {
  aceita_pix: boolean | null;
  aceita_cartao: boolean | null;
}) =>
  paymentChoices.filter(({ value }) =>
    value === 'pix' ? aceita_pix !== false : value === 'dinheiro' || !!aceita_cartao,
  );

export const paymentLabel = (stored: string) =>
  paymentChoices.find(({ value }) => value === stored)?.label ?? stored;
