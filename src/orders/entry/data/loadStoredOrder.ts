import type { QueryClient } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchInChunks } from '@/shared/chunks';
import { toNumber } from '@/shared/toNumber';
import type { StoredParts } from '../rules/events';
import type { OrderProduct } from '../rules/market';
import type { StoredLine } from '../rules/opening/storedOrder';
import { orderDetailsQuery, orderItemsQuery, readSavedItems } from './storedOrder';
import { fetchComboItems, fetchCombosByCodigo, fetchProductUnits } from './storedParts';

/** The order as it stands now; the last copy only where nothing can be asked. */
async function readOrder(queryClient: QueryClient, orderId: string) {
  const details = orderDetailsQuery(orderId);
  const items = orderItemsQuery(orderId);
  const isOffline = isOfflineNow();
  const known = isOffline && queryClient.getQueryData(details.queryKey);
  return Promise.all([
    known || queryClient.fetchQuery({ ...details, staleTime: 0 }),
    isOffline ? readSavedItems(orderId) : queryClient.fetchQuery({ ...items, staleTime: 0 }),
  ]);
}

/** The lines come without what can't be read: they can still be changed and sold. */
async function orNothing<T>(read: Promise<T[]>, what: string): Promise<T[]> {
  try {
    return await read;
  } catch (error) {
    console.warn(`[OrderFormDialog] Falha ao carregar ${what}:`, error);
    return [];
  }
}

const present = (values: readonly (string | null)[]) => [
  ...new Set(values.filter((value): value is string => !!value)),
];

async function readCombos(lines: readonly StoredLine[]): Promise<Pick<StoredParts, 'combos' | 'comboItems'>> {
  const codes = present(lines.map((line) => line.combo_id && line.combo_codigo));
  const combos = await orNothing(fetchCombosByCodigo(codes), 'combos');
  const comboItems = await orNothing(fetchComboItems(combos.map(({ id }) => id)), 'itens do combo');
  return { combos, comboItems };
}

/** Without them the form works out anew what the stored lines cost. */
async function readFlexCosts(orderId: string): Promise<StoredParts['flexCosts']> {
  try {
    const costs = dataOrThrow(await supabase.rpc('flex_custos_pedido', { p_pedido_id: orderId }));
    return Object.fromEntries(costs.map(({ item_pedido_id, custo }) => [item_pedido_id, toNumber(custo)]));
  } catch (error) {
    console.warn('[OrderFormDialog] Falha ao carregar o FLEX do pedido:', error);
    return null;
  }
}

export async function loadStoredOrder(queryClient: QueryClient, orderId: string) {
  const [order, lines] = await readOrder(queryClient, orderId);
  if (!order) throw new Error('Pedido não encontrado');
  const [units, combos, flexCosts] = await Promise.all([
    orNothing(fetchProductUnits(present(lines.map((line) => line.produto_id))), 'unidades do produto'),
    readCombos(lines),
    readFlexCosts(orderId),
  ]);
  return { order, lines, parts: { units, ...combos, flexCosts } };
}

/** Products of a copied order that the form's list no longer holds. */
export async function fetchOtherProducts(
  lines: readonly StoredLine[],
  known: ReadonlyMap<string, OrderProduct>,
): Promise<OrderProduct[]> {
  const missing = present(lines.map((line) => line.produto_id)).filter((id) => !known.has(id));
  if (missing.length === 0 || isOfflineNow()) return [];
  return fetchInChunks(missing, async (ids) =>
    dataOrThrow(
      await supabase
        .from('produtos')
        .select('id, codigo, nome, ativo, preco_base, unidade, grupo_id, desconto_maximo, estoque_disponivel')
        .in('id', ids),
    ),
  );
}
