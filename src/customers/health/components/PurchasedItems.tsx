/*
 * Shows the items of an order as a table, and offers the status pill and money format that go with
 * it. Callers may rename the price column and the text for a missing product, so the table isn't
 * tied to one screen. Missing prices, units and products each have a fallback, so an incomplete
 * item still gets its row.
 */
import { DataTable } from '@/kit/lists/DataTable';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatNumber } from '@/shared/numbers';

/**
 * Keyed by the stored status. One that isn't listed shows its raw text in a neutral tone, so a new
 * status still appears.
 */
const statusLooks: Record<string, { label: string; tone: string }> = {
  draft: { label: 'Rascunho', tone: 'neutral' },
  pending: { label: 'Pendente', tone: 'warning' },
  approved: { label: 'Aprovado', tone: 'info' },
  processing: { label: 'Processando', tone: 'purple' },
  shipped: { label: 'Enviado', tone: 'info' },
  delivered: { label: 'Entregue', tone: 'success' },
  cancelled: { label: 'Cancelado', tone: 'danger' },
  pending_approval: { label: 'Em aprovação', tone: 'neutral' },
  sent_to_erp: { label: 'Enviado ERP', tone: 'neutral' },
  // The ERP's answers.
  sent: { label: 'Enviado', tone: 'neutral' },
  confirmed: { label: 'Confirmado', tone: 'neutral' },
  invoiced: { label: 'Faturado', tone: 'neutral' },
  completed: { label: 'Concluído', tone: 'neutral' },
};

export const OrderStatusPill = ({ status }: { status: string }) => (
  <StatusPill size="sm" {...(statusLooks[status] ?? { label: status, tone: 'neutral' })} />
);

/** Unit prices may have a third decimal. */
export const purchaseMoney = (value: number | null) => `R$\u00a0${formatNumber(value ?? 0, 3, 2)}`;

type Item = {
  id: string;
  quantidade: number;
  /**
   * Null counts as zero, both in the price column and in the computed total.
   */
  preco_unitario: number | null;
  valor_total: number | null;
  is_bonificado?: boolean;
  produto: { codigo: string | null; nome: string } | null;
  unidade: { codigo: string } | null;
};
type Props = {
  items: readonly Item[];
  priceTitle?: string;
  /** Stands for a product that is gone. */
  missing?: string;
};

/** What was in an order. */
export const PurchasedItems = ({
  items,
  priceTitle = 'Preço Un.',
  missing = 'Produto não encontrado',
}: Props) => (
  <DataTable
    label="Itens do pedido"
    rows={items}
    rowKey={({ id }) => id}
    columns={[
      {
        key: 'produto',
        title: 'Produto',
        // The code in brackets is left out when the product has none.
        cell: ({ produto }) =>
          produto ? `${produto.nome}${produto.codigo ? ` (${produto.codigo})` : ''}` : missing,
      },
      {
        key: 'qtd',
        title: 'Qtd',
        align: 'right',
        // `join` writes a missing unit as an empty string, so "undefined" doesn't reach the
        // screen.
        cell: ({ quantidade, unidade }) => [formatNumber(quantidade, 3), unidade?.codigo].join(' '),
      },
      {
        key: 'preco',
        title: priceTitle,
        align: 'right',
        cell: ({ preco_unitario }) => purchaseMoney(preco_unitario),
      },
      {
        key: 'total',
        title: 'Total',
        align: 'right',
        // The bonus mark wins over any amount. Otherwise a stored total counts, and null or 0
        // falls back to quantity times price: 3 at 2.50 gives 7.50.
        cell: (item) =>
          item.is_bonificado
            ? 'Bonificado'
            : purchaseMoney(item.valor_total || item.quantidade * (item.preco_unitario ?? 0)),
      },
    ]}
  />
);
