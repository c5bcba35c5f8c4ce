import { type IDBPObjectStore, unwrap } from 'idb';
import { type CatalogMarks, sliceOf } from '../rules/catalogSlices';
import {
  type CatalogBlockReason,
  catalogBlockReason,
  isCatalogReadyForCurrentScope,
  readCatalogReadiness,
} from './catalogReadiness';
import { type CatalogEntry, type OfflineDbSchema, openOfflineDb } from './database';
import { getOfflineScope } from './offlineContext';

/**
 * The catalog on the device. The rows of a table lie packed in blocks, in the order of their ids, and each block
 * is filed under "<table>:<id of its first row>": a device writes a thousand blocks many times faster than
 * hundreds of thousands of records. While a download runs, its rows wait under "__staging__<table>".
 */
export type CatalogRow = { id: string | number };

type CatalogStore = IDBPObjectStore<OfflineDbSchema, ['catalogs'], 'catalogs', 'readwrite'>;

const STAGING = '__staging__';
/** Reading a single row costs reading its block, so these stay small. */
const ROWS_PER_BLOCK = 200;

const isStaging = (table: string) => table.startsWith(STAGING);
const stagingOf = (table: string) => `${STAGING}${table}`;

// ";" follows ":" in the order of keys, so this range ends right after the table's last row.
const blocksOf = (table: string) => IDBKeyRange.bound(`${table}:`, `${table};`, false, true);

/** The number of a live table's rows, written together with them. */
const COUNTER = '__linhas__';
const counterOf = (table: string) => `${COUNTER}${table}`;

const putCount = (store: IDBObjectStore, table: string, data: number) =>
  store.put({ _pk: counterOf(table), table: COUNTER, rowId: table, data, updatedAt: Date.now() });

/** What the backend said of a live table when its rows were read, written together with them. */
const MARKS = '__marcas__';
const marksOf = (table: string) => `${MARKS}${table}`;

const putMarks = (store: IDBObjectStore, table: string, data: CatalogMarks) =>
  store.put({ _pk: marksOf(table), table: MARKS, rowId: table, data, updatedAt: Date.now() });

const isReadable = (table: string) => isStaging(table) || isCatalogReadyForCurrentScope();

/** Devices that loaded their catalog with an earlier version hold a record for each row. */
const rowsIn = (block: CatalogEntry | undefined) =>
  block ? ((Array.isArray(block.data) ? block.data : [block.data]) as CatalogRow[]) : [];

/** The last row of an id counts; the device compares keys as JavaScript compares texts. */
function sortedById(rows: readonly CatalogRow[]): CatalogRow[] {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  return [...byId].sort(([a], [b]) => (a < b ? -1 : 1)).map(([, row]) => row);
}

function putBlocks(store: IDBObjectStore, table: string, sorted: readonly CatalogRow[], updatedAt: number) {
  for (let from = 0; from < sorted.length; from += ROWS_PER_BLOCK) {
    const data = sorted.slice(from, from + ROWS_PER_BLOCK);
    const rowId = String(data[0]!.id);
    store.put({ _pk: `${table}:${rowId}`, table, rowId, data, updatedAt });
  }
}

/** The row with this key, if there is one, lies in the block with the last key that isn't beyond it. */
function blockKeyFor(key: string, blockKeys: readonly string[]): string | undefined {
  let low = 0;
  let high = blockKeys.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (blockKeys[middle]! <= key) low = middle + 1;
    else high = middle;
  }
  return blockKeys[low - 1];
}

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

async function readStoredRows(table: string): Promise<CatalogRow[]> {
  const db = await openOfflineDb();
  return (await db.getAll('catalogs', blocksOf(table))).flatMap(rowsIn);
}

/** In the order of the row ids. Empty while the catalog on the device isn't complete for the current user. */
export async function readCatalogTable<T = unknown>(table: string): Promise<T[]> {
  return isReadable(table) ? ((await readStoredRows(table)) as T[]) : [];
}

/** For made ids such as `precos_produto`'s "<price table>:<product>": one price table without the others. */
export async function readCatalogRowsStartingWith<T = unknown>(
  table: string,
  idPrefix: string,
): Promise<T[]> {
  if (!isReadable(table)) return [];
  const start = `${table}:${idPrefix}`;
  const db = await openOfflineDb();
  const { store } = db.transaction('catalogs');
  // The first of these rows may lie in the middle of a block that begins with others.
  const before = await store.openKeyCursor(IDBKeyRange.bound(`${table}:`, start), 'prev');
  const blocks = await store.getAll(IDBKeyRange.bound(before?.key ?? start, `${start}\uffff`));
  return blocks.flatMap(rowsIn).filter((row) => String(row.id).startsWith(idPrefix)) as T[];
}

export async function readCatalogRow<T = unknown>(table: string, rowId: string): Promise<T | undefined> {
  return (await readCatalogRows<T>(table, [rowId]))[0];
}

/** The rows that exist, in the order asked for. */
export async function readCatalogRows<T = unknown>(table: string, rowIds: readonly string[]): Promise<T[]> {
  if (!isReadable(table) || rowIds.length === 0) return [];
  const db = await openOfflineDb();
  const { store } = db.transaction('catalogs');
  const blockKeys = await store.getAllKeys(blocksOf(table));
  const wanted = new Set(rowIds.map((rowId) => blockKeyFor(`${table}:${rowId}`, blockKeys)));
  const blocks = await Promise.all([...wanted].map((key) => (key ? store.get(key) : undefined)));
  const byId = new Map(blocks.flatMap(rowsIn).map((row) => [String(row.id), row]));
  return rowIds.flatMap((rowId) => (byId.has(rowId) ? [byId.get(rowId) as T] : []));
}

/** Counts what is stored, readable or not, without reading it. */
export async function countCatalogRows(table: string): Promise<number> {
  const counter = await (await openOfflineDb()).get('catalogs', counterOf(table));
  // Catalogs of earlier versions have none until their next download.
  return (counter?.data as number | undefined) ?? (await readStoredRows(table)).length;
}

/** The live rows with what the backend said of them; null if they were chosen for somebody or something else. */
export async function readMarkedRows<T>(
  table: string,
  scope: string,
): Promise<{ rows: T[]; marks: CatalogMarks } | null> {
  const { store } = (await openOfflineDb()).transaction('catalogs');
  const marks = (await store.get(marksOf(table)))?.data as CatalogMarks | undefined;
  if (marks?.scope !== scope) return null;
  return { rows: (await store.getAll(blocksOf(table))).flatMap(rowsIn) as T[], marks };
}

/** Adds and replaces single rows of a live table, as after an online read. The next download reads them again. */
export async function upsertCatalogRows(table: string, rows: readonly CatalogRow[]): Promise<void> {
  if (rows.length === 0) return;
  const updatedAt = Date.now();
  await changeCatalogs('relaxed', async (store, catalogs) => {
    const blockKeys = await catalogs.getAllKeys(blocksOf(table));
    const byBlock = new Map<string | undefined, CatalogRow[]>();
    for (const row of rows) {
      const key = blockKeyFor(`${table}:${row.id}`, blockKeys);
      const sameBlock = byBlock.get(key);
      if (sameBlock) sameBlock.push(row);
      else byBlock.set(key, [row]);
    }
    const counter = await catalogs.get(counterOf(table));
    let count = counter ? Number(counter.data) : 0;
    for (const [key, added] of byBlock) {
      const present = key ? rowsIn(await catalogs.get(key)) : [];
      const together = sortedById([...present, ...added]);
      // The first row stays the first, so this replaces the block, and what no longer fits follows in new ones.
      putBlocks(store, table, together, updatedAt);
      count += together.length - present.length;
    }
    if (counter || blockKeys.length === 0) putCount(store, table, count);
    const marks = (await catalogs.get(marksOf(table)))?.data as CatalogMarks | undefined;
    if (!marks) return;
    for (const row of rows) marks.slices[sliceOf((row as Record<string, unknown>)[marks.column])] = null;
    putMarks(store, table, marks);
  });
}

/** Replaces the table's rows that wait for the commit. */
export async function writeCatalogStaging(table: string, rows: readonly CatalogRow[]): Promise<void> {
  const name = stagingOf(table);
  const sorted = sortedById(rows);
  await changeCatalogs('relaxed', (store) => {
    store.delete(blocksOf(name));
    putBlocks(store, name, sorted, Date.now());
  });
}

/**
 * Replaces the live rows of all these tables at once, or of none: prices of one download never meet the
 * products of another, wherever the app is closed.
 */
export async function commitCatalogStaging(
  tables: readonly string[],
  marks: ReadonlyMap<string, CatalogMarks> = new Map(),
): Promise<void> {
  if (tables.length === 0) return;
  try {
    // Strict: the readiness stamp that follows lies in another storage and must not outlive these rows.
    await changeCatalogs('strict', async (store, catalogs) => {
      for (const table of tables) {
        await replaceLiveRows(store, catalogs, table);
        const ofTable = marks.get(table);
        if (ofTable) putMarks(store, table, ofTable);
        else store.delete(marksOf(table));
      }
    });
  } catch (error) {
    await discardCatalogStaging(tables).catch(() => {});
    throw error;
  }
}

/** Block by block, so that a large table is never in memory as a whole. */
async function replaceLiveRows(store: IDBObjectStore, catalogs: CatalogStore, table: string) {
  const staged = blocksOf(stagingOf(table));
  store.delete(blocksOf(table));
  let count = 0;
  for (const stagedKey of await catalogs.getAllKeys(staged)) {
    const block = (await catalogs.get(stagedKey))!;
    count += rowsIn(block).length;
    store.put({ ...block, _pk: `${table}:${block.rowId}`, table });
  }
  store.delete(staged);
  putCount(store, table, count);
}

export async function discardCatalogStaging(tables: readonly string[]): Promise<void> {
  if (tables.length === 0) return;
  await changeCatalogs('relaxed', (store) => {
    for (const table of tables) store.delete(blocksOf(stagingOf(table)));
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
