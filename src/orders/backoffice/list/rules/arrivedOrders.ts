import { netValueOf, type OrderOutboxEntry, takenAt } from '@/offline/rules/storedRecords';
import { toNumber } from '@/shared/toNumber';
import { matchesFilters, type PedidosFilters } from './orderFilters';
import { type PedidoListRow, type StoredListOrder, toPedidoListRow } from './orderRow';

type Named = { cliente: object | null };

/** What the list shows of an order that this device has sent; the next answer of the backend brings the rest. */
function rowOf(order: OrderOutboxEntry & Named): PedidoListRow {
  const { pedido, itens, arrived, remoteId } = order;
  const moment = takenAt(order).toISOString();
  const total = toNumber(pedido.valor_total);
  return toPedidoListRow(
    {
      valor_st: null,
      valor_ipi: null,
      motivo_cancelamento: null,
      data_cancelamento: null,
      cancelado_por: null,
      enviado_erp_em: null,
      numero_pedido_erp: null,
      situacao_codigo: null,
      aprovado_por: null,
      operacao: null,
      vendedor: null,
      created_at: moment,
      origem: 'afv',
      ...(pedido as Partial<StoredListOrder>),
      cliente: order.cliente,
      id: remoteId!,
      numero: arrived?.numero ?? order.numeroLocal,
      data_pedido: moment,
      valor_total: total,
      valor_bonificacao: total - netValueOf(order),
      status: arrived?.status ?? String(pedido.status),
    } as StoredListOrder,
    itens.reduce((pieces, { quantidade }) => pieces + toNumber(quantidade as number), 0),
  );
}

/** Orders that have arrived since the list was read. Those that still wait stand in a card of their own. */
export function withArrivedOrders(
  rows: PedidoListRow[],
  orders: readonly (OrderOutboxEntry & Named)[],
  filters: PedidosFilters,
): PedidoListRow[] {
  const isListed = new Set(rows.map(({ id }) => id));
  const arrived = orders
    .filter(({ status, remoteId }) => status === 'sent' && remoteId && !isListed.has(remoteId))
    .map(rowOf)
    .filter((row) => matchesFilters(row, filters));
  return arrived.length === 0 ? rows : [...arrived.reverse(), ...rows];
}
