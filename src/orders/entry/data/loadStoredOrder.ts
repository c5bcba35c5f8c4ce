import type { QueryClient } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchInChunks } from '@/shared/chunks';
import type { StoredParts } from '../rules/events';
import type { OrderProduct } from '../rules/market';
import type { StoredLine } from '../rules/opening/storedOrder';
import { orderDetailsQuery, orderItemsQuery } from './storedOrder';
import { fetchComboItems, fetchCombosByCodigo, fetchProductUnits } from './storedParts';

/** The order as it stands now; the last copy only where nothing can be asked. */
async function readOrder(queryClient: QueryClient, orderId: string) {
  const details = orderDetailsQuery(orderId);
  const items = orderItemsQuery(orderId);
  const saved = [
    queryClient.getQueryData(details.queryKey),
    queryClient.getQueryData(items.queryKey),
  ] as const;
  if (isOfflineNow() && saved[0] && saved[1]) return [saved[0], saved[1]] as const;
  return Promise.all([
    queryClient.fetchQuery({ ...details, staleTime: 0 }),
    queryClient.fetchQuery({ ...items, staleTime: 0 }),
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

export async function loadStoredOrder(queryClient: QueryClient, orderId: string) {
  const [order, lines] = await readOrder(queryClient, orderId);
  if (!order) throw new Error('Pedido não encontrado');
  const [units, combos] = await Promise.all([
    orNothing(fetchProductUnits(present(lines.map((line) => line.produto_id))), 'unidades do produto'),
    readCombos(lines),
  ]);
  return { order, lines, parts: { units, ...combos } };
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
