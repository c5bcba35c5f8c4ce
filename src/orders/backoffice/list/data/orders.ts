import { useCallback } from 'react';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { hasRole } from '@/access/data/roles';
import {
  fetchSellerReader,
  fetchSellerScope,
  type SellerReader,
  type SellerScope,
  useSellerReader,
} from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { savedResults } from '@/offline/queries/queryClient';
import { findCopy, keepCopy } from '@/offline/queries/savedCopies';
import { netValueOf, type OrderOutboxEntry, takenAt } from '@/offline/rules/storedRecords';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { queryCacheEra } from '@/offline/store/queryCache';
import { chunksOf, fetchWithin } from '@/shared/chunks';
import { addDays, dateOfDay, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import { withArrivedOrders } from '../rules/arrivedOrders';
import { matchesFilters, type PedidosFilters } from '../rules/orderFilters';
import {
  type CatalogCustomer,
  isPedidoListRow,
  type PedidoListRow,
  type StoredListOrder,
  toPedidoListRow,
  withCustomerNames,
} from '../rules/orderRow';

/** One read gives at most so many orders, the newest ones. */
export const PEDIDOS_LIST_LIMIT = 500;
const ORDERS_PER_COUNT = 80;
const FRESH_MS = 5 * 60_000;

const LIST_COLUMNS =
  'id, numero, cliente_id, data_pedido, created_at, updated_at, valor_total, valor_st, valor_ipi, valor_bonificacao, status, motivo_cancelamento, data_cancelamento, cancelado_por, latitude, longitude, vendedor_id, origem, enviado_erp_em, envio_erp_desde, numero_pedido_erp, observacoes, situacao_codigo, requer_aprovacao_preco, aprovado_por, operacao:operacoes!pedidos_operacao_id_fkey(descricao), vendedor:vendedores!pedidos_vendedor_id_fkey(nome), cliente:clientes!pedidos_cliente_id_fkey(codigo, razao_social, nome_fantasia, endereco, numero, bairro, cidade, uf, latitude, longitude)';

/** Pieces by order. The orders of a chunk that fails are left out: their cards then show no count. */
async function countPieces(orderIds: readonly string[]): Promise<Map<string, number>> {
  const counts = new Map<string, number>();
  for (const ids of chunksOf(orderIds, ORDERS_PER_COUNT)) {
    try {
      const lines = await fetchAllPages((from, to) =>
        supabase
          .from('itens_pedido')
          .select('pedido_id, quantidade')
          .in('pedido_id', ids)
          .order('id')
          .range(from, to),
      );
      for (const id of ids) counts.set(id, 0);
      for (const { pedido_id, quantidade } of lines) {
        counts.set(pedido_id, counts.get(pedido_id)! + toNumber(quantidade));
      }
    } catch (error) {
      console.warn('[pedidos] Quantidades não lidas:', error);
    }
  }
  return counts;
}

async function toListRows(orders: readonly StoredListOrder[]): Promise<PedidoListRow[]> {
  const counts = await countPieces(orders.map(({ id }) => id));
  return orders.map((order) => toPedidoListRow(order, counts.get(order.id) ?? null));
}

/** Whose orders a user follows. Without a salesperson record no filter is set: row security alone decides. */
const fetchOrderScope = async (reader: SellerReader): Promise<SellerScope> =>
  reader.me ? fetchSellerScope(reader) : null;

export async function fetchPedidos(reader: SellerReader, filters: PedidosFilters): Promise<PedidoListRow[]> {
  const { dateFrom, dateTo, type = 'all', statuses = [], clienteId, situacoes = [] } = filters;
  const scope = await fetchOrderScope(reader);
  const found = await fetchWithin(scope, async (sellers) => {
    let orders = supabase.from('pedidos').select(LIST_COLUMNS);
    if (sellers) orders = orders.in('vendedor_id', sellers);
    if (dateFrom) orders = orders.gte('data_pedido', dateFrom);
    if (dateTo) orders = orders.lt('data_pedido', dateTo);
    if (clienteId) orders = orders.eq('cliente_id', clienteId);
    if (type === 'b2b') orders = orders.eq('origem', 'b2b');
    // A plain "not equal" would also drop the orders without an origin.
    if (type === 'vendedor') orders = orders.or('origem.is.null,origem.neq.b2b');
    if (statuses.length > 0) orders = orders.in('status', [...statuses]);
    if (situacoes.length > 0) orders = orders.in('situacao_codigo', [...situacoes]);
    return dataOrThrow(
      await orders
        .order('data_pedido', { ascending: false })
        .order('id')
        .range(0, PEDIDOS_LIST_LIMIT - 1),
    );
  });
  const newest = found.sort((a, b) => Date.parse(b.data_pedido) - Date.parse(a.data_pedido));
  return toListRows(newest.slice(0, PEDIDOS_LIST_LIMIT));
}

export async function enrichOrderRowsFromCatalog(rows: readonly PedidoListRow[]): Promise<PedidoListRow[]> {
  const isComplete = rows.every((row) => row.cliente_nome);
  return withCustomerNames(rows, isComplete ? [] : await readCatalogTable<CatalogCustomer>('clientes'));
}

const isSavedList = (saved: unknown): saved is PedidoListRow[] =>
  Array.isArray(saved) && saved.every(isPedidoListRow);

const DAYS_AT_HAND = 60;
const atHandKey = (userId: string | undefined) => ['pedidos-recentes', userId];

/** The orders of the last weeks, so that the list is there without a network whether or not it was opened before. */
export async function keepRecentOrders(userId: LoginId): Promise<number> {
  const era = queryCacheEra();
  const reader = await fetchSellerReader(userId, await hasRole(userId, 'admin'));
  const dateFrom = dateOfDay(addDays(todayKey(), -DAYS_AT_HAND)).toISOString();
  const orders = await fetchPedidos(reader, { dateFrom });
  await keepCopy(atHandKey(userId), orders, era);
  return orders.length;
}

type SavedList = { data: PedidoListRow[]; at: number };

/** All lists of the same reader that lie on the device; of each order the newest row. */
async function readSavedPedidos(
  lists: readonly SavedList[],
  filters: PedidosFilters,
): Promise<PedidoListRow[]> {
  const oldestFirst = lists.toSorted((a, b) => a.at - b.at);
  const byId = new Map(oldestFirst.flatMap(({ data }) => data.map((row) => [row.id, row] as const)));
  const newest = [...byId.values()].sort((a, b) => Date.parse(b.data_pedido) - Date.parse(a.data_pedido));
  return enrichOrderRowsFromCatalog(newest.filter((row) => matchesFilters(row, filters)));
}

const sortedText = (values: readonly (string | number)[] = []) => [...values].sort().join(',');

/** The orders that the user follows, newest first. */
export function usePedidosList(filters: PedidosFilters) {
  const { isKnown, reader, key, orFailure } = useSellerReader();
  const { isSimulating } = useEffectiveUser();
  const { dateFrom = null, dateTo = null, type = 'all', statuses, clienteId = null, situacoes } = filters;
  const queryKey = [
    'pedidos',
    ...key,
    dateFrom,
    dateTo,
    type,
    sortedText(statuses),
    clienteId,
    sortedText(situacoes),
  ];
  const filtersKey = JSON.stringify(filters);
  const query = useQuery({
    queryKey,
    reads: ['clientes', 'hierarquia_comercial', 'itens_pedido', 'pedidos', 'operacoes', 'vendedores'],
    enabled: isKnown,
    staleTime: FRESH_MS,
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchPedidos(reader, filters),
        async (tellAge) => {
          // They are the signed-in user's own: nobody sees them as those of the one who is simulated.
          const atHand = isSimulating ? undefined : await findCopy<PedidoListRow[]>(atHandKey(key[0]));
          const [own] = savedResults<PedidoListRow[]>(queryKey, { exact: true });
          const lists = [...savedResults<PedidoListRow[]>(['pedidos', ...key]), ...(atHand ? [atHand] : [])];
          const usable = lists.filter(({ data }) => isSavedList(data));
          if (usable.length === 0) throw new Error('Sem conexão e sem dados em cache');
          // The other lists may hold a single customer's orders.
          tellAge(Math.max(own?.at ?? 0, atHand?.at ?? 0) || usable[0]!.at);
          return readSavedPedidos(usable, filters);
        },
      ),
  });
  const lay = useCallback(
    (rows: PedidoListRow[], orders: readonly OwnOrder[]) =>
      withArrivedOrders(rows, orders, JSON.parse(filtersKey)),
    [filtersKey],
  );
  return orFailure(useWithOwnOrders(query, lay, !isSimulating));
}

/** The row as it stands now; until it is read, the one that the list showed. */
export function usePedidoRow(shown: PedidoListRow | null) {
  const { data } = useQuery({
    queryKey: ['pedidos', 'linha', shown?.id],
    reads: ['pedidos', 'operacoes', 'vendedores', 'clientes'],
    enabled: shown !== null,
    staleTime: 0,
    // Kept, it would come back older than the list that it is opened from.
    gcTime: 0,
    placeholderData: shown ?? undefined,
    queryFn: async (): Promise<PedidoListRow | null> => {
      const order = dataOrThrow(
        await supabase.from('pedidos').select(LIST_COLUMNS).eq('id', shown!.id).maybeSingle(),
      ) as StoredListOrder | null;
      return order && toPedidoListRow(order, shown!.itens_count);
    },
  });
  return data ?? shown;
}

const fetchVendasHoje = async ({ me }: SellerReader) =>
  toNumber(
    dataOrThrow(
      await supabase.rpc('get_vendas_desde', {
        p_inicio: dateOfDay(todayKey()).toISOString(),
        p_equipe_de: me?.id,
      }),
    ),
  );

/** Drafts, too, as the backend's sum. */
const withTakenToday = (value: number, orders: readonly OrderOutboxEntry[]) =>
  orders
    .filter((order) => takenAt(order) >= dateOfDay(todayKey()))
    .reduce((sum, order) => sum + netValueOf(order), value);

/** The value sold today by those whose orders the user follows. */
export function useVendasHoje() {
  const { isKnown, reader, key, orFailure } = useSellerReader();
  const { isSimulating } = useEffectiveUser();
  // With its day: after midnight, and offline the next morning, yesterday's sales are not today's.
  const queryKey = ['pedidos-today-total', ...key, todayKey()];
  const query = useQuery({
    queryKey,
    reads: ['get_vendas_desde'],
    enabled: isKnown,
    staleTime: FRESH_MS,
    queryFn: () => fetchVendasHoje(reader),
  });
  return orFailure(useWithOwnOrders(query, withTakenToday, !isSimulating));
}
