/*
 * Times how long one generated catalog takes to write through bare IndexedDB, Dexie, RxDB and the
 * app's own offline store. `timeCatalogWrite` builds the rows once, before any clock starts, and
 * hands the same objects to each way. The three ways for comparison open a database with a random
 * name and remove it afterwards, both outside the measured time. The app's own database is shared
 * by the rounds and therefore emptied in each.
 */
import Dexie from 'dexie';
import { createRxDatabase } from 'rxdb/plugins/core';
import { getRxStorageDexie } from 'rxdb/plugins/storage-dexie';
import { commitCatalogStaging, writeCatalogStaging } from '@/offline/store/catalogRows';
import { openOfflineDb } from '@/offline/store/database';

type Row = { id: string; [column: string]: unknown };
/**
 * Rows at a share of 1. The prices are 20 price tables times 10,000 products.
 */
const TABLES = { produtos: 10_000, clientes: 5_000, precos_produto: 200_000 };
const ROUNDS = 2;

type Catalog = Record<string, Row[]>;

async function msFor(work: () => Promise<unknown>): Promise<number> {
  const startedAt = performance.now();
  await work();
  return performance.now() - startedAt;
}

/**
 * `kind` must be a single digit to keep the usual 36 characters. `uuid(1, 255)` ends in
 * `0000000000ff`, so ids of one kind sort by their number.
 */
const uuid = (kind: number, n: number) => `${kind}0000000-0000-4000-8000-${n.toString(16).padStart(12, '0')}`;

/**
 * Mixes the kinds of values by column: `coluna_1` holds the number n, `coluna_3` null and
 * `coluna_6` a text.
 */
const wideRow = (kind: number, n: number, columns: number): Row => ({
  id: uuid(kind, n),
  codigo: String(n),
  nome: `Registro de exemplo número ${n}`,
  ativo: true,
  created_at: '2026-01-01T00:00:00-03:00',
  ...Object.fromEntries(
    Array.from({ length: columns }, (_, i) => [`coluna_${i}`, i % 3 ? n * i : i % 2 ? null : `texto ${n}`]),
  ),
});

function buildCatalog(share: number): Catalog {
  return {
    produtos: Array.from({ length: TABLES.produtos * share }, (_, n) => wideRow(1, n, 35)),
    clientes: Array.from({ length: TABLES.clientes * share }, (_, n) => wideRow(2, n, 35)),
    precos_produto: Array.from({ length: TABLES.precos_produto * share }, (_, n) => {
      // Goes through all products of one price table before the next: row 25,000 belongs to table
      // 2 and product 5,000. No pair comes twice, so the joined id can serve as the key.
      const tabela_preco_id = uuid(3, Math.floor(n / TABLES.produtos));
      const produto_id = uuid(1, n % TABLES.produtos);
      const id = `${tabela_preco_id}:${produto_id}`;
      return {
        id,
        produto_id,
        tabela_preco_id,
        preco: n / 7,
        margem: 10,
        tolerancia_abaixo: 5,
        tolerancia_acima: 5,
      };
    }),
  };
}

/** Every request issued before waiting, into a store for each table: no code around IndexedDB could be simpler. */
async function bareWrite(catalog: Catalog): Promise<number> {
  const name = `bare-${crypto.randomUUID()}`;
  const opening = indexedDB.open(name, 1);
  // Stores can only be created during an upgrade, and the new name makes sure that one takes
  // place.
  opening.onupgradeneeded = () => {
    for (const table of Object.keys(catalog)) opening.result.createObjectStore(table, { keyPath: 'id' });
  };
  await new Promise((resolve) => {
    opening.onsuccess = resolve;
  });
  const db = opening.result;
  const took = await msFor(async () => {
    for (const [table, rows] of Object.entries(catalog)) {
      // One transaction for each table, settled by its end and not by single puts: a put that
      // fails aborts it and rejects with its error.
      await new Promise<void>((resolve, reject) => {
        const transaction = db.transaction(table, 'readwrite');
        const store = transaction.objectStore(table);
        for (const row of rows) store.put(row);
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
      });
    }
  });
  // An open connection would hold up the deletion.
  db.close();
  indexedDB.deleteDatabase(name);
  return took;
}

async function dexieWrite(catalog: Catalog): Promise<number> {
  const db = new Dexie(`dexie-${crypto.randomUUID()}`);
  // Names only the primary key, so Dexie keeps no further index, just like the bare stores.
  db.version(1).stores(Object.fromEntries(Object.keys(catalog).map((table) => [table, 'id'])));
  await db.open();
  const took = await msFor(async () => {
    for (const [table, rows] of Object.entries(catalog)) await db.table(table).bulkPut(rows);
  });
  await db.delete();
  return took;
}

async function rxdbWrite(catalog: Catalog): Promise<number> {
  const db = await createRxDatabase({
    name: `rxdb-${crypto.randomUUID()}`,
    storage: getRxStorageDexie(),
    multiInstance: false,
  });
  // Describes the key alone. The longest id, that of a price, has 36 + 1 + 36 = 73 characters and
  // fits into the 100.
  const schema = {
    version: 0,
    primaryKey: 'id',
    type: 'object',
    properties: { id: { type: 'string', maxLength: 100 } },
  } as const;
  const collections = await db.addCollections(
    Object.fromEntries(Object.keys(catalog).map((table) => [table, { schema }])),
  );
  const took = await msFor(async () => {
    for (const [table, rows] of Object.entries(catalog)) {
      // `bulkInsert` reports refused rows in its result instead of throwing. Unchecked, a catalog
      // written in part would pass as a quick one.
      const { error } = await collections[table]!.bulkInsert(rows);
      if (error.length > 0) throw new Error(`${error.length} rows refused`);
    }
  });
  await db.remove();
  return took;
}

/**
 * Stages every table before one commit for all of them, and counts both steps.
 */
const catalogWrite = (catalog: Catalog) =>
  msFor(async () => {
    for (const [table, rows] of Object.entries(catalog)) await writeCatalogStaging(table, rows);
    await commitCatalogStaging(Object.keys(catalog));
  });

/** Other work on the machine only ever adds time. */
const quickest = (values: number[]) => Math.min(...values);

/** `share` of the full number of rows. */
export async function timeCatalogWrite(share: number) {
  const catalog = buildCatalog(share);
  const db = await openOfflineDb();
  const rounds: { bare: number; dexie: number; first: number; again: number; read: number }[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const bare = await bareWrite(catalog);
    const first = await catalogWrite(catalog);
    // The same rows once more, now over a catalog that is already committed.
    const again = await catalogWrite(catalog);
    // `;` is the character right after `:`, so the range holds the keys that begin with
    // `produtos:`.
    const read = await msFor(() => db.getAll('catalogs', IDBKeyRange.bound('produtos:', 'produtos;')));
    // Without this the next round's `first` would also write over existing rows.
    await db.clear('catalogs');
    rounds.push({ bare, dexie: await dexieWrite(catalog), first, again, read });
  }
  return {
    bareMs: quickest(rounds.map((round) => round.bare)),
    dexieMs: quickest(rounds.map((round) => round.dexie)),
    // Once: it takes several times as long as all others together.
    rxdbMs: await rxdbWrite(catalog),
    catalogMs: quickest(rounds.map((round) => round.first)),
    againMs: quickest(rounds.map((round) => round.again)),
    readMs: quickest(rounds.map((round) => round.read)),
  };
}
