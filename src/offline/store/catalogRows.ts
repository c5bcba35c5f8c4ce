import { unwrap } from 'idb';
import {
  type CatalogBlockReason,
  catalogBlockReason,
  isCatalogReadyForCurrentScope,
  readCatalogReadiness,
} from './catalogReadiness';
import { type CatalogEntry, openOfflineDb } from './database';
import { getOfflineScope } from './offlineContext';

/**
 * The catalog on the device: every table's rows lie in one store under "<table>:<row id>", so a table is one
 * range of keys. While a download runs, its rows wait packed in a few large records under "__staging__<table>":
 * hundreds of thousands of single records are written once, when they replace the live ones.
 */
export type CatalogRow = { id: string | number };

const STAGING = '__staging__';
const ROWS_PER_BLOCK = 1_000;

const isStaging = (table: string) => table.startsWith(STAGING);
const stagingOf = (table: string) => `${STAGING}${table}`;

const rowsStartingWith = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`);
// ";" follows ":" in the order of keys, so this range ends right after the table's last row.
const rowsOf = (table: string) => IDBKeyRange.bound(`${table}:`, `${table};`, false, true);

const isReadable = (table: string) => isStaging(table) || isCatalogReadyForCurrentScope();

const liveEntry = (table: string, row: CatalogRow, updatedAt: number): CatalogEntry => {
  const rowId = String(row.id);
  return { _pk: `${table}:${rowId}`, table, rowId, data: row, updatedAt };
};

async function readStaged(table: string): Promise<CatalogRow[]> {
  const db = await openOfflineDb();
  const blocks = await db.getAll('catalogs', rowsOf(table));
  return blocks.flatMap((block) => block.data as CatalogRow[]);
}

/** In the order of the row ids. Empty while the catalog on the device isn't complete for the current user. */
export async function readCatalogTable<T = unknown>(table: string): Promise<T[]> {
  if (isStaging(table)) return (await readStaged(table)) as T[];
  if (!isReadable(table)) return [];
  const db = await openOfflineDb();
  return (await db.getAll('catalogs', rowsOf(table))).map((entry) => entry.data as T);
}

/** For made ids such as `precos_produto`'s "<price table>:<product>": one price table without the others. */
export async function readCatalogRowsStartingWith<T = unknown>(
  table: string,
  idPrefix: string,
): Promise<T[]> {
  if (!isReadable(table)) return [];
  const db = await openOfflineDb();
  const entries = await db.getAll('catalogs', rowsStartingWith(`${table}:${idPrefix}`));
  return entries.map((entry) => entry.data as T);
}

export async function readCatalogRow<T = unknown>(table: string, rowId: string): Promise<T | undefined> {
  if (isStaging(table))
    return (await readStaged(table)).find((row) => String(row.id) === rowId) as T | undefined;
  return (await readCatalogRows<T>(table, [rowId]))[0];
}

/** The rows that exist, in the order asked for. */
export async function readCatalogRows<T = unknown>(table: string, rowIds: readonly string[]): Promise<T[]> {
  if (!isReadable(table)) return [];
  const db = await openOfflineDb();
  const { store } = db.transaction('catalogs');
  const entries = await Promise.all(rowIds.map((rowId) => store.get(`${table}:${rowId}`)));
  return entries.flatMap((entry) => (entry ? [entry.data as T] : []));
}

/** Counts what is stored, readable or not. */
export async function countCatalogRows(table: string): Promise<number> {
  if (isStaging(table)) return (await readStaged(table)).length;
  const db = await openOfflineDb();
  return db.count('catalogs', rowsOf(table));
}

/** Adds and replaces single rows of a live table, as after an online read. */
export async function upsertCatalogRows(table: string, rows: readonly CatalogRow[]): Promise<void> {
  if (rows.length === 0) return;
  const db = await openOfflineDb();
  const updatedAt = Date.now();
  const transaction = db.transaction('catalogs', 'readwrite');
  const store = unwrap(transaction.store);
  for (const row of rows) store.put(liveEntry(table, row, updatedAt));
  await transaction.done;
}

/** Replaces the table's rows that wait for the commit. */
export async function writeCatalogStaging(table: string, rows: readonly CatalogRow[]): Promise<void> {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  const sorted = [...byId].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, row]) => row);
  const name = stagingOf(table);
  const updatedAt = Date.now();
  const db = await openOfflineDb();
  const transaction = db.transaction('catalogs', 'readwrite', { durability: 'relaxed' });
  const store = unwrap(transaction.store);
  store.delete(rowsOf(name));
  for (let from = 0; from < sorted.length; from += ROWS_PER_BLOCK) {
    const rowId = String(from / ROWS_PER_BLOCK).padStart(6, '0');
    const data = sorted.slice(from, from + ROWS_PER_BLOCK);
    store.put({ _pk: `${name}:${rowId}`, table: name, rowId, data, updatedAt });
  }
  await transaction.done;
}

/**
 * Replaces the live rows of all these tables at once, or of none: prices of one download never meet the
 * products of another, wherever the app is closed.
 */
export async function commitCatalogStaging(tables: readonly string[]): Promise<void> {
  if (tables.length === 0) return;
  const db = await openOfflineDb();
  // Strict: the readiness stamp that follows lies in another storage and must not outlive these rows.
  const transaction = db.transaction('catalogs', 'readwrite', { durability: 'strict' });
  try {
    const store = unwrap(transaction.store);
    for (const table of tables) {
      store.delete(rowsOf(table));
      const staged = rowsOf(stagingOf(table));
      for (const key of await transaction.store.getAllKeys(staged)) {
        const block = await transaction.store.get(key);
        for (const row of (block?.data ?? []) as CatalogRow[])
          store.put(liveEntry(table, row, block!.updatedAt));
      }
      store.delete(staged);
    }
    await transaction.done;
  } catch (error) {
    try {
      transaction.abort();
    } catch {
      // Already aborted by the failure itself.
    }
    await discardCatalogStaging(tables).catch(() => {});
    throw error;
  }
}

export async function discardCatalogStaging(tables: readonly string[]): Promise<void> {
  if (tables.length === 0) return;
  const db = await openOfflineDb();
  const transaction = db.transaction('catalogs', 'readwrite');
  const store = unwrap(transaction.store);
  for (const table of tables) store.delete(rowsOf(stagingOf(table)));
  await transaction.done;
}

export async function diagnoseCatalogTable(
  table: string,
): Promise<{ reason: CatalogBlockReason | null; rows: number }> {
  const { userId, tenantId } = getOfflineScope();
  return { reason: catalogBlockReason(userId, tenantId), rows: await countCatalogRows(table) };
}

let diagnosticLogged = false;

/** One line a run, for support to see why a device has no catalog. */
export async function logCatalogDiagnosticOnce(tag: string): Promise<void> {
  if (diagnosticLogged) return;
  diagnosticLogged = true;
  try {
    const scope = getOfflineScope();
    const readiness = readCatalogReadiness();
    const [clientes, clientes_vendedores] = await Promise.all([
      countCatalogRows('clientes'),
      countCatalogRows('clientes_vendedores'),
    ]);
    console.info('[offline] diagnóstico da carga', {
      context: tag,
      contexto: scope,
      carga: readiness && {
        userId: readiness.userId,
        tenantId: readiness.tenantId,
        criticalOk: readiness.criticalOk,
      },
      bloqueio: catalogBlockReason(scope.userId, scope.tenantId),
      linhas: { clientes, clientes_vendedores },
    });
  } catch (error) {
    console.warn('[offline] falha ao gerar diagnóstico da carga', error);
  }
}
