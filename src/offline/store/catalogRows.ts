import { type IDBPObjectStore, unwrap } from 'idb';
import {
  type CatalogBlockReason,
  catalogBlockReason,
  isCatalogReadyForCurrentScope,
  readCatalogReadiness,
} from './catalogReadiness';
import { type CatalogEntry, type OfflineDbSchema, openOfflineDb } from './database';
import { getOfflineScope } from './offlineContext';

/**
 * The catalog on the device: every table's rows lie in one store under "<table>:<row id>", so a table is one
 * range of keys. While a download runs, its rows wait packed in a few large records under "__staging__<table>":
 * hundreds of thousands of single records are written once, when they replace the live ones.
 */
export type CatalogRow = { id: string | number };

type CatalogStore = IDBPObjectStore<OfflineDbSchema, ['catalogs'], 'catalogs', 'readwrite'>;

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

/** One transaction that leaves everything as it was when any step of `work` fails. */
async function changeCatalogs(
  durability: IDBTransactionDurability,
  work: (store: IDBObjectStore, catalogs: CatalogStore) => Promise<void> | void,
): Promise<void> {
  const db = await openOfflineDb();
  const transaction = db.transaction('catalogs', 'readwrite', { durability });
  // Waited for below, unless `work` fails first: then its own error is the one to tell.
  transaction.done.catch(() => {});
  try {
    await work(unwrap(transaction.store), transaction.store);
  } catch (error) {
    try {
      transaction.abort();
    } catch {
      // Already aborted by the failure itself.
    }
    throw error;
  }
  await transaction.done;
}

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
  const updatedAt = Date.now();
  await changeCatalogs('relaxed', (store) => {
    for (const row of rows) store.put(liveEntry(table, row, updatedAt));
  });
}

/** Replaces the table's rows that wait for the commit. */
export async function writeCatalogStaging(table: string, rows: readonly CatalogRow[]): Promise<void> {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  const sorted = [...byId].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, row]) => row);
  const name = stagingOf(table);
  const updatedAt = Date.now();
  await changeCatalogs('relaxed', (store) => {
    store.delete(rowsOf(name));
    for (let from = 0; from < sorted.length; from += ROWS_PER_BLOCK) {
      const data = sorted.slice(from, from + ROWS_PER_BLOCK);
      // Named after its first row, so that a block's key tells which live rows it replaces.
      const rowId = String(data[0]!.id);
      store.put({ _pk: `${name}:${rowId}`, table: name, rowId, data, updatedAt });
    }
  });
}

/**
 * Replaces the live rows of all these tables at once, or of none: prices of one download never meet the
 * products of another, wherever the app is closed.
 */
export async function commitCatalogStaging(tables: readonly string[]): Promise<void> {
  if (tables.length === 0) return;
  try {
    // Strict: the readiness stamp that follows lies in another storage and must not outlive these rows.
    await changeCatalogs('strict', async (store, catalogs) => {
      for (const table of tables) await replaceLiveRows(store, catalogs, table);
    });
  } catch (error) {
    await discardCatalogStaging(tables).catch(() => {});
    throw error;
  }
}

/**
 * Block by block, and only what changed: nearly all prices are the same as yesterday, reading them is many
 * times faster than writing them, and no screen can read the catalog meanwhile.
 */
async function replaceLiveRows(store: IDBObjectStore, catalogs: CatalogStore, table: string) {
  const staged = rowsOf(stagingOf(table));
  const blockKeys = await catalogs.getAllKeys(staged);
  if (blockKeys.length === 0) store.delete(rowsOf(table));
  const liveKeyOf = (blockKey: string) => blockKey.slice(STAGING.length);
  for (const [index, blockKey] of blockKeys.entries()) {
    const nextKey = blockKeys[index + 1];
    const from = index === 0 ? `${table}:` : liveKeyOf(blockKey);
    const to = nextKey === undefined ? `${table};` : liveKeyOf(nextKey);
    const [block, liveRows] = await Promise.all([
      catalogs.get(blockKey),
      catalogs.getAll(IDBKeyRange.bound(from, to, false, true)),
    ]);
    const live = new Map(liveRows.map((entry) => [entry._pk, entry.data]));
    for (const row of block!.data as CatalogRow[]) {
      const entry = liveEntry(table, row, block!.updatedAt);
      const isUnchanged = live.size > 0 && JSON.stringify(live.get(entry._pk)) === JSON.stringify(row);
      if (!isUnchanged) store.put(entry);
      live.delete(entry._pk);
    }
    for (const removedKey of live.keys()) store.delete(removedKey);
  }
  store.delete(staged);
}

export async function discardCatalogStaging(tables: readonly string[]): Promise<void> {
  if (tables.length === 0) return;
  await changeCatalogs('relaxed', (store) => {
    for (const table of tables) store.delete(rowsOf(stagingOf(table)));
  });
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
