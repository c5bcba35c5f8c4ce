/*
 * Gathers the product units and combos that order lines refer to, from the backend or from the
 * device's catalog. The list reads skip all work for an empty request and leave the choice of
 * source to `fetchOrReadSaved`. `fetchUnitsToAdd` makes that choice itself, by racing the backend
 * against a short wait. It shares two pieces of module state between calls: the device's units
 * grouped by product, and the current patience.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { fetchInChunks } from '@/shared/chunks';
import { groupBy } from '@/shared/groupBy';
import { toNumber } from '@/shared/toNumber';
import type { ProductUnit } from '../rules/market';

/** Parts of which stored order lines are built again. */
export type StoredUnit = ProductUnit & { produto_id: string };

type SavedUnit = Omit<StoredUnit, 'unidade'> & { ativo?: boolean | null };
type Unit = NonNullable<ProductUnit['unidade']>;

/**
 * Gives saved rows the same shape as `readUnits`, joining the unit by hand. Without `productIds`
 * the units of all products are returned. Ids are turned into strings on both sides, since a Set
 * or Map would not match 7 with "7".
 */
async function readSavedUnits(productIds?: readonly string[]): Promise<StoredUnit[]> {
  const [rows, units] = await Promise.all([
    readCatalogTable<SavedUnit>('produtos_unidades'),
    readCatalogTable<Unit>('unidades_medida'),
  ]);
  const asked = productIds && new Set(productIds);
  const unitOf = new Map(units.map((unit) => [String(unit.id), unit]));
  // Only an explicit false drops a row; a missing or null `ativo` keeps it.
  return rows
    .filter((row) => row.ativo !== false && (!asked || asked.has(String(row.produto_id))))
    .map((row) => {
      const unit = unitOf.get(String(row.unidade_id));
      return {
        id: row.id,
        produto_id: String(row.produto_id),
        unidade_id: String(row.unidade_id),
        fator_conversao: row.fator_conversao ?? null,
        preco: row.preco ?? null,
        unidade_padrao: row.unidade_padrao ?? null,
        unidade: unit
          ? { id: String(unit.id), codigo: unit.codigo, descricao: unit.descricao ?? null }
          : null,
      };
    });
}

/**
 * The `unidade:` alias nests the unit under the name that `StoredUnit` expects. One failed chunk
 * throws, so that a partial list is not taken for a full one.
 */
const readUnits = (productIds: readonly string[]): Promise<StoredUnit[]> =>
  fetchInChunks(
    productIds,
    async (ids) =>
      dataOrThrow(
        await supabase
          .from('produtos_unidades')
          .select(
            'id, produto_id, unidade_id, fator_conversao, preco, unidade_padrao, unidade:unidades_medida(id, codigo, descricao)',
          )
          .in('produto_id', ids)
          .eq('ativo', true)
          .order('id'),
      ),
    3,
  );

/** The units in which these products are sold. */
export const fetchProductUnits = async (productIds: readonly string[]): Promise<StoredUnit[]> =>
  productIds.length === 0
    ? []
    : fetchOrReadSaved(
        () => readUnits(productIds),
        () => readSavedUnits(productIds),
      );

/** A salesperson adds a line every few seconds; the device's units must not be read from its database each time. */
const SAVED_UNITS_LAST_MS = 5 * 60_000;
/**
 * Holds the promise, not its result, so that products added at the same time share one read of the
 * device.
 */
let savedUnits: { readAt: number; byProduct: Promise<Map<string, StoredUnit[]>> } | null = null;

/**
 * Never rejects: a failed read gives an empty list, and `fetchUnitsToAdd` relies on that.
 */
async function savedUnitsOf(productId: string): Promise<StoredUnit[]> {
  // The age counts from the start of the read: at 300,000 ms the map is still used, at 300,001 ms
  // it is read again.
  if (!savedUnits || Date.now() - savedUnits.readAt > SAVED_UNITS_LAST_MS) {
    const byProduct = readSavedUnits().then((units) => groupBy(units, (unit) => unit.produto_id));
    savedUnits = { readAt: Date.now(), byProduct };
  }
  // While this call waits, another may have put a newer read in `savedUnits`. The identity checks
  // below clear the shared value only if it is still the one awaited here.
  const reading = savedUnits;
  try {
    const byProduct = await reading.byProduct;
    // Nothing downloaded yet: another try may find it.
    if (byProduct.size === 0 && savedUnits === reading) savedUnits = null;
    return byProduct.get(productId) ?? [];
  } catch {
    // A rejected promise left in place would answer every call with nothing until it expired.
    if (savedUnits === reading) savedUnits = null;
    return [];
  }
}

const LONGEST_UNITS_WAIT_MS = 3_000;
/** What the device knows must do after that: the customer is waiting. */
const PATIENCE_MS = 600;
/** Once the line has proved slow, no further product waits for it until an answer comes in time again. */
let patienceMs = PATIENCE_MS;

/** For a product that is being added. Without any answer it is sold in its own unit. */
export async function fetchUnitsToAdd(productId: string): Promise<StoredUnit[]> {
  // Offline, the request and the wait are both skipped, and `patienceMs` stays as it was.
  if (isOfflineNow()) return savedUnitsOf(productId);
  const askedAt = performance.now();
  // A failure turns into the device's units, so this promise can be left behind after the race
  // without an unhandled rejection. It still runs to its end then and updates `patienceMs` for the
  // next product.
  const fresh = withNetworkTimeout(readUnits([productId]), LONGEST_UNITS_WAIT_MS)
    .catch((error) => {
      console.warn('[OrderFormDialog] Falha ao carregar unidades do produto:', error);
      return savedUnitsOf(productId);
    })
    .finally(() => {
      // An answer after 900 ms sets the patience to 0, so the next product turns to the device
      // almost at once. If its own request ends after 400 ms, the patience is 600 again.
      patienceMs = performance.now() - askedAt < PATIENCE_MS ? PATIENCE_MS : 0;
    });
  // Null marks that time ran out. An empty list from the backend is truthy and so counts as an
  // answer: the product has no units.
  const patience = new Promise<null>((resolve) => setTimeout(resolve, patienceMs, null));
  const inTime = await Promise.race([fresh, patience]);
  if (inTime) return inTime;
  const saved = await savedUnitsOf(productId);
  // An empty list from the device may only mean that nothing was downloaded, so here the request
  // is waited for after all.
  return saved.length > 0 ? saved : fresh;
}

type SavedCombo = {
  id: string;
  codigo: string;
  combos_itens?: { produto_id: string; quantidade: number }[] | null;
};

/**
 * Reads the whole saved table and filters it in memory; both combo fallbacks below use it.
 */
const readSavedCombos = (isAsked: (combo: SavedCombo) => boolean) =>
  readCatalogTable<SavedCombo>('combos').then((saved) => saved.filter(isAsked));

type ComboName = { id: string; codigo: string };

export const fetchCombosByCodigo = async (codes: readonly string[]): Promise<ComboName[]> =>
  codes.length === 0
    ? []
    : fetchOrReadSaved<ComboName[]>(
        () =>
          fetchInChunks(codes, async (part) =>
            dataOrThrow(await supabase.from('combos').select('id,codigo').in('codigo', part)),
          ),
        async () => {
          const combos = await readSavedCombos(({ codigo }) => codes.includes(String(codigo)));
          return combos.map(({ id, codigo }) => ({ id: String(id), codigo: String(codigo) }));
        },
      );

type ComboPart = { combo_id: string; produto_id: string; quantidade: number };

/**
 * The device keeps the parts inside their combo. They are flattened into rows like those of
 * `combos_itens`, and a combo without parts adds none.
 */
async function readSavedComboItems(comboIds: readonly string[]): Promise<ComboPart[]> {
  const combos = await readSavedCombos(({ id }) => comboIds.includes(String(id)));
  return combos.flatMap(({ id, combos_itens }) =>
    (combos_itens ?? []).map((item) => ({
      combo_id: String(id),
      produto_id: String(item.produto_id),
      quantidade: toNumber(item.quantidade),
    })),
  );
}

export const fetchComboItems = async (comboIds: readonly string[]): Promise<ComboPart[]> =>
  comboIds.length === 0
    ? []
    : fetchOrReadSaved<ComboPart[]>(
        () =>
          fetchInChunks(comboIds, async (part) =>
            dataOrThrow(
              await supabase
                .from('combos_itens')
                .select('combo_id, produto_id, quantidade')
                .in('combo_id', part),
            ),
          ),
        () => readSavedComboItems(comboIds),
      );
