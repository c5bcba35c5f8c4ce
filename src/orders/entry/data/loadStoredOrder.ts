/*
 * Gathers what the form needs to open a stored order. The header and lines come first, since the
 * later reads take their ids from them; units, combos, flex costs and portal offers then load side
 * by side. A missing header or a failed read of header or lines stops the opening, whereas a
 * failed side read is logged and replaced by an empty list or `null`. Products of a copied order
 * are fetched separately, once the form's list is known.
 */
import type { QueryClient } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import type { PortalOffers } from '@/catalog/discounts/rules/portalDiscounts';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchInChunks } from '@/shared/chunks';
import { groupBy } from '@/shared/groupBy';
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
  // Offline the cached header is used if there is one; otherwise the fetch is still tried. Online
  // `known` is false, and the stale time of 0 keeps a cached answer from passing for the present
  // order.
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

/**
 * Drops nulls and empty strings, and names each id once however many lines share it.
 */
const present = (values: readonly (string | null)[]) => [
  ...new Set(values.filter((value): value is string => !!value)),
];

async function readCombos(lines: readonly StoredLine[]): Promise<Pick<StoredParts, 'combos' | 'comboItems'>> {
  // A code counts only on a line that also has a combo id. The items must wait for the combos,
  // because they are looked up by the ids found there; if the combos fail, the items are asked for
  // with an empty list.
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

/** Without them the form shows full prices, and the backend takes the discount off all the same. */
async function readPortalOffers(orderId: string): Promise<PortalOffers> {
  // Wrapped in an async function so that an error thrown by `dataOrThrow` rejects the promise that
  // `orNothing` awaits, instead of escaping it.
  const read = async () =>
    dataOrThrow(await supabase.rpc('descontos_portal_pedido', { p_pedido_id: orderId }));
  const offers = await orNothing(read(), 'descontos do portal');
  // Volume offers are grouped by their first product, as one policy holds all bands of a product:
  // two rows for p1 with 5 and 8 percent become a single policy with two `faixas`. Fixed and group
  // offers become combos below.
  const bands = groupBy(
    offers.filter(({ tipo }) => tipo === 'volume'),
    ({ produtos }) => produtos[0]!,
  );
  return {
    combos: offers.flatMap(({ id, tipo, produtos, percentual, quantidade_minima }) =>
      tipo === 'fixo' || tipo === 'grupo'
        ? { id, codigo: '', nome: '', tipo, produtos, desconto_percentual: percentual, quantidade_minima }
        : [],
    ),
    policies: [...bands].map(([produto_id, own]) => ({
      id: produto_id,
      nome: '',
      cliente_id: null,
      produto_id,
      grupo_id: null,
      faixas: own.map((band) => ({ ...band, percentual_desconto: band.percentual })),
    })),
  };
}

export async function loadStoredOrder(queryClient: QueryClient, orderId: string) {
  const [order, lines] = await readOrder(queryClient, orderId);
  if (!order) throw new Error('Pedido não encontrado');
  // None of these depends on another, so they run together. Portal offers are read only for an
  // order whose origin is `b2b`; for others they stay `undefined`.
  const [units, combos, flexCosts, portalOffers] = await Promise.all([
    orNothing(fetchProductUnits(present(lines.map((line) => line.produto_id))), 'unidades do produto'),
    readCombos(lines),
    readFlexCosts(orderId),
    order.origem === 'b2b' ? readPortalOffers(orderId) : undefined,
  ]);
  return { order, lines, parts: { units, ...combos, flexCosts, portalOffers } };
}

/** Products of a copied order that the form's list no longer holds. */
export async function fetchOtherProducts(
  lines: readonly StoredLine[],
  known: ReadonlyMap<string, OrderProduct>,
): Promise<OrderProduct[]> {
  // With lines for p1, p1 and p2 and p1 already known, only p2 is asked for. Offline the result is
  // empty, not an error.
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
