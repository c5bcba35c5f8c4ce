/*
 * Flattens a backend order and its related records into one plain row, with defaults filled in, so
 * that whoever shows it need not deal with joins or null amounts. Fresh orders go through
 * toPedidoListRow, which derives the approval flag and the B2B flag on the way. Rows read back
 * from the device take another path: isPedidoListRow checks their shape, and withCustomerNames
 * fills in a missing customer name from the catalog. Rows are built anew instead of being changed
 * in place.
 */
import { addressOf } from '@/customers/rules/addressOf';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';

type Customer = {
  codigo: string | null;
  razao_social: string | null;
  nome_fantasia: string | null;
  endereco: string | null;
  numero: string | null;
  bairro: string | null;
  cidade: string | null;
  uf: string | null;
  latitude: number | null;
  longitude: number | null;
};

/** An order with what it points to, as the backend answers it. */
export type StoredListOrder = {
  id: string;
  numero: string;
  cliente_id: string | null;
  data_pedido: string;
  created_at: string;
  updated_at?: string;
  valor_total: number | null;
  valor_st: number | null;
  valor_ipi: number | null;
  valor_bonificacao: number | null;
  status: string | null;
  motivo_cancelamento: string | null;
  data_cancelamento: string | null;
  cancelado_por: string | null;
  latitude: number | null;
  longitude: number | null;
  vendedor_id: VendedorId | null;
  origem: string | null;
  enviado_erp_em: string | null;
  envio_erp_desde?: string | null;
  numero_pedido_erp: string | null;
  observacoes: string | null;
  /**
   * Outranks `status` in displayStateOf when it is one of the codes listed in erpSituacaoConfig.
   */
  situacao_codigo: number | null;
  /**
   * Read together with `aprovado_por` to work out `aguarda_aprovacao`; neither of the two reaches
   * the row itself.
   */
  requer_aprovacao_preco: boolean | null;
  aprovado_por: string | null;
  cliente: Customer | null;
  /**
   * The relation may come as one object or as a list, so it is read through firstOf.
   */
  operacao: { descricao: string | null } | { descricao: string | null }[] | null;
  vendedor: { nome: string | null } | { nome: string | null }[] | null;
};

/** One order as the list, its card and its detail show it. */
export type PedidoListRow = {
  id: string;
  numero: string;
  cliente_id: string | null;
  /**
   * May be empty in saved rows; withCustomerNames takes an empty name as missing.
   */
  cliente_nome: string;
  cliente_codigo: string | null;
  cliente_endereco: string | null;
  cliente_cidade: string | null;
  cliente_uf: string | null;
  cliente_latitude: number | null;
  cliente_longitude: number | null;
  data_pedido: string;
  created_at: string;
  /** Missing in rows that an earlier version has kept. */
  updated_at?: string;
  valor_total: number;
  valor_st: number;
  valor_ipi: number;
  valor_bonificacao: number;
  /**
   * Plain text, not PedidoStatus: a value such as 'pending_approval' may stand here, and
   * displayStateOf then falls back to the look of 'pending'.
   */
  status: string;
  /** Pieces over all lines; null when they could not be read. */
  itens_count: number | null;
  motivo_cancelamento: string | null;
  data_cancelamento: string | null;
  cancelado_por: string | null;
  latitude: number | null;
  longitude: number | null;
  is_b2b: boolean;
  origem: string | null;
  enviado_erp_em: string | null;
  envio_erp_desde?: string | null;
  numero_pedido_erp: string | null;
  operacao_descricao: string | null;
  vendedor_nome: string | null;
  observacoes: string | null;
  situacao_codigo: number | null;
  /** Its prices wait for a leader or an administrator. */
  aguarda_aprovacao: boolean;
};

/**
 * Brings both shapes of a relation down to one record: [{ descricao: 'VENDA' }] gives its first
 * entry, a single object gives itself, and an empty list gives null instead of undefined.
 */
const firstOf = <T>(related: T | T[] | null): T | null =>
  Array.isArray(related) ? (related[0] ?? null) : related;

type PriceApproval = {
  status: string | null;
  requer_aprovacao_preco: boolean | null;
  aprovado_por: string | null;
};

/**
 * 'pending_approval' is enough by itself. A 'pending' order waits only while the flag is exactly
 * true and nobody has approved, so a null flag or a filled `aprovado_por` gives false, as does any
 * other status.
 */
const awaitsPriceApproval = ({ status, requer_aprovacao_preco, aprovado_por }: PriceApproval) =>
  status === 'pending_approval' ||
  (status === 'pending' && requer_aprovacao_preco === true && aprovado_por === null);

/**
 * The count comes from the caller because the stored order carries no lines. It passes through
 * untouched, so null stays distinct from 0.
 */
export function toPedidoListRow(order: StoredListOrder, itensCount: number | null): PedidoListRow {
  // Takes out the nested records and the fields the row must not carry. TypeScript does not report
  // surplus properties that arrive through a spread, so whatever stays in `stored` ends up in the
  // row.
  const { cliente, operacao, vendedor, requer_aprovacao_preco, aprovado_por, vendedor_id, ...stored } = order;
  // The spread must come first, since the fields after it replace raw values of the same name. A
  // coordinate of 0 counts as no position: latitude 0 with longitude -47 becomes null and -47. A
  // missing status becomes 'pending'.
  return {
    ...stored,
    cliente_nome: customerNameOf(cliente),
    cliente_codigo: cliente?.codigo ?? null,
    cliente_endereco: cliente && addressOf(cliente),
    cliente_cidade: cliente?.cidade ?? null,
    cliente_uf: cliente?.uf ?? null,
    cliente_latitude: toNumber(cliente?.latitude) || null,
    cliente_longitude: toNumber(cliente?.longitude) || null,
    valor_total: toNumber(order.valor_total),
    valor_st: toNumber(order.valor_st),
    valor_ipi: toNumber(order.valor_ipi),
    valor_bonificacao: toNumber(order.valor_bonificacao),
    status: order.status || 'pending',
    itens_count: itensCount,
    latitude: toNumber(order.latitude) || null,
    longitude: toNumber(order.longitude) || null,
    is_b2b: order.origem === 'b2b',
    operacao_descricao: firstOf(operacao)?.descricao ?? null,
    vendedor_nome: firstOf(vendedor)?.nome ?? null,
    aguarda_aprovacao: awaitsPriceApproval({ status: order.status, requer_aprovacao_preco, aprovado_por }),
  };
}

/** Lists kept on the device may come from an earlier version of the app. */
export function isPedidoListRow(value: unknown): value is PedidoListRow {
  // The cast only allows the fields to be read. `typeof null` is 'object' too, hence the separate
  // null check. Just `id` and `numero` are proved, so other fields of an accepted row may still be
  // absent.
  const row = value as Partial<PedidoListRow> | null;
  return (
    typeof row === 'object' && row !== null && typeof row.id === 'string' && typeof row.numero === 'string'
  );
}

export type CatalogCustomer = {
  id: string;
  /**
   * A number or a text, so it is turned into text before it is compared or put into a row.
   */
  codigo?: string | number | null;
  nome_fantasia?: string | null;
  razao_social?: string | null;
  cidade?: string | null;
  uf?: string | null;
};

/** Names the customers of saved rows that came without one. */
export function withCustomerNames(
  rows: readonly PedidoListRow[],
  customers: readonly CatalogCustomer[],
): PedidoListRow[] {
  // Both sides of the lookup go through String, so the number 1042 in the catalog meets '1042' in
  // a row. When a key occurs twice, the later customer wins.
  const byId = new Map(customers.map((customer) => [String(customer.id), customer]));
  const byCode = new Map(customers.map((customer) => [String(customer.codigo), customer]));
  return rows.map((row) => {
    // A row that has its name keeps all its values, but is copied so that the result shares no row
    // object with the input.
    if (row.cliente_nome) return { ...row };
    // The id decides first; the code helps only when the catalog does not hold that id.
    const customer = byId.get(String(row.cliente_id)) ?? byCode.get(String(row.cliente_codigo));
    // What the row already has wins, and only empty fields are filled. Address and coordinates
    // stay as saved, because the catalog type has none.
    return {
      ...row,
      cliente_nome: customerNameOf(customer),
      cliente_codigo: row.cliente_codigo || (customer?.codigo ? String(customer.codigo) : null),
      cliente_cidade: row.cliente_cidade || customer?.cidade || null,
      cliente_uf: row.cliente_uf || customer?.uf || null,
    };
  });
}
