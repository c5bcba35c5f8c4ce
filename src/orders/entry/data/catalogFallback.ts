import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import {
  isCatalogReadyForCurrentScope,
  isInCatalog,
  noteTableRenewed,
} from '@/offline/store/catalogReadiness';
import { type CatalogRow, readCatalogTable, upsertCatalogRows } from '@/offline/store/catalogRows';
import { runWhenIdle } from '@/shared/runWhenIdle';

/** A line is priced once, so the server speaks first; but the customer is waiting. */
export const PRICE_PATIENCE_MS = 2_000;

/** Where a price table has no row for a product, these two make its price. */
const PRICED = ['produtos', 'tabelas_preco'];

/**
 * The device's catalog answers at once, unless prices hang on the rows, and the backend's take its place when they come.
 * They refresh the catalog, too.
 */
export function fetchWithCatalogFallback<Row extends CatalogRow>(
  table: string,
  fetchOnline: () => PromiseLike<Row[]>,
): Promise<Row[]> {
  const fetchAndRefresh = async () => {
    const rows = await fetchOnline();
    const answeredAt = Date.now();
    // The order form must not wait for thousands of rows to be written.
    runWhenIdle(() => {
      // A refresh that fails leaves the catalog as it was downloaded.
      refreshCatalog(table, rows, answeredAt).catch((error) =>
        console.warn(`[pedido] catálogo de ${table}:`, error),
      );
    });
    return rows;
  };
  const patience = PRICED.includes(table) ? PRICE_PATIENCE_MS : 0;
  return fetchOrReadSaved(fetchAndRefresh, () => readSavedTable<Row>(table), undefined, patience);
}

export const NOT_ON_DEVICE = 'Sem conexão e sem dados em cache';

/** The downloaded rows; fails where the device never got to know them. */
export async function readSavedTable<Row>(table: string): Promise<Row[]> {
  const saved = await readCatalogTable<Row>(table);
  if (saved.length === 0 && !isInCatalog(table)) throw new Error(NOT_ON_DEVICE);
  return saved;
}

/** Columns that this read did not ask for keep their stored values. */
async function refreshCatalog(table: string, rows: readonly CatalogRow[], answeredAt: number) {
  if (!isCatalogReadyForCurrentScope()) return;
  const saved = new Map((await readCatalogTable<CatalogRow>(table)).map((row) => [String(row.id), row]));
  const merged = rows.map((row) => ({ ...saved.get(String(row.id)), ...row }));
  const changed = merged.filter(
    (row) => JSON.stringify(row) !== JSON.stringify(saved.get(String(row.id)) ?? null),
  );
  await upsertCatalogRows(table, changed);
  // The stock in these rows is already without the orders that arrived before them.
  noteTableRenewed(table, answeredAt);
}
