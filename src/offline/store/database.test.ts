/*
 * Checks that a device at an earlier database version reaches the present layout without losing
 * unsent work, and that the shared connection survives trouble. The upgrade test takes the layout
 * of a newly created database as its reference, then builds an old one by replaying `STEPS`, fills
 * it from `WAITING` and opens it through the real module. The other two tests cover a newer
 * version opened elsewhere and an open that gets no answer.
 */
import { type IDBPDatabase, openDB } from 'idb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freshDevice } from '../testing/freshDevice';
import type { OfflineDb } from './database';

const NAME = 'vendas-offline-db';

beforeEach(() => {
  freshDevice();
  // Giving way to another version and running into the time limit both log a warning, which would
  // clutter the output here.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  // Also needed when the timeout test fails halfway, as its fake clock would otherwise stay on for
  // later tests.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** What each version added, written out as the devices in the field got it. */
const STEPS: ((
  db: IDBPDatabase,
  store: (name: string) => { createIndex: (n: string, f: string) => unknown },
) => void)[] = [
  (db) => {
    db.createObjectStore('queryCache', { keyPath: 'key' });
    const queue = db.createObjectStore('mutationQueue', { keyPath: 'id', autoIncrement: true });
    queue.createIndex('by-timestamp', 'timestamp');
  },
  (db) => {
    for (const name of ['clientes', 'produtos', 'pedidos', 'roteiros'])
      db.createObjectStore(name, { keyPath: 'id' });
    db.createObjectStore('syncMeta', { keyPath: 'key' });
  },
  (db) => {
    const checks = db.createObjectStore('stockChecks', { keyPath: 'id' });
    checks.createIndex('by-cliente', 'cliente_id');
    checks.createIndex('by-synced', 'synced');
  },
  (db) => {
    const visits = db.createObjectStore('tradeVisitas', { keyPath: 'id' });
    visits.createIndex('by-cliente', 'cliente_id');
    visits.createIndex('by-enviado', 'enviado');
    db.createObjectStore('tradeFotosPendentes', { keyPath: 'id' });
  },
  (db) => {
    db.createObjectStore('catalogs', { keyPath: '_pk' }).createIndex('by-table', 'table');
    const outbox = db.createObjectStore('pedidoOutbox', { keyPath: 'id' });
    outbox.createIndex('by-status', 'status');
    outbox.createIndex('by-createdAt', 'createdAt');
  },
  (_db, store) => store('pedidoOutbox').createIndex('by-idempotencyKey', 'idempotencyKey'),
  (_db, store) => store('mutationQueue').createIndex('by-status', 'status'),
];

/**
 * One unsent entry for each store that holds work of the device's own. The keys must fit the
 * `keyPath` of the store, and the `p1` order carries an `idempotencyKey` so that it can be looked
 * up by index after the upgrade.
 */
const WAITING: Record<string, Record<string, unknown>> = {
  mutationQueue: { id: 7, type: 'insert', table: 'clientes', data: { nome: 'Novo' }, timestamp: 3 },
  stockChecks: { id: 's1', cliente_id: 'c1', quantidade_estoque: 4, synced: false },
  tradeVisitas: { id: 'v1', cliente_id: 'c1', enviado: false, itens: [{ sequencia: 1 }] },
  tradeFotosPendentes: { id: 'v1|g|1|foto1_url', visita_local_id: 'v1', mime: 'image/jpeg' },
  pedidoOutbox: {
    id: 'p1',
    status: 'pending',
    createdAt: 9,
    idempotencyKey: 'k1',
    itens: [{ quantidade: 2 }],
  },
};

/**
 * Position in `STEPS` stands for the version: version 5 runs the first five steps in a single
 * upgrade. The steps get the upgrade's own transaction, because the last two add an index to a
 * store that already exists, which IndexedDB allows only there.
 */
async function installVersion(version: number) {
  const db = await openDB(NAME, version, {
    upgrade(db, _from, _to, transaction) {
      for (const step of STEPS.slice(0, version)) step(db, (name) => transaction.objectStore(name));
    },
  });
  for (const [store, entry] of Object.entries(WAITING)) {
    // Stores that came later are skipped: at version 2 only `mutationQueue` gets its entry.
    if (db.objectStoreNames.contains(store)) await db.put(store, entry);
  }
  // Left open, this old connection would hold up the upgrade that the test is about.
  db.close();
}

/**
 * IndexedDB lists store and index names in sorted order, so two databases compare equal even if
 * their stores were created in a different sequence.
 */
const layoutOf = (db: OfflineDb) =>
  [...db.objectStoreNames].map((name) => {
    const { keyPath, autoIncrement, indexNames } = db.transaction(name).store;
    return [name, keyPath, autoIncrement, [...indexNames]];
  });

test.each([1, 2, 3, 4, 5, 6, 7])(
  'a device at version %i gets the layout of today and keeps all that waits',
  async (version) => {
    const { openOfflineDb } = await import('./database');
    const today = layoutOf(await openOfflineDb());
    freshDevice();
    await installVersion(version);

    const db = await (await import('./database')).openOfflineDb();
    expect(layoutOf(db)).toEqual(today);
    for (const [store, entry] of Object.entries(WAITING)) {
      // The version in which each store first appeared. Coming from version 3, `mutationQueue` and
      // `stockChecks` must still hold their entry, while the other three stores are new and empty.
      const isOlder = {
        mutationQueue: 1,
        stockChecks: 3,
        tradeVisitas: 4,
        tradeFotosPendentes: 4,
        pedidoOutbox: 5,
      }[store]!;
      expect(await db.getAll(store as 'pedidoOutbox')).toEqual(version >= isOlder ? [entry] : []);
    }
    if (version >= 5) {
      // This index arrived with version 6, so for a device at version 5 it is built over an order
      // already stored, and must find it.
      expect(await db.getFromIndex('pedidoOutbox', 'by-idempotencyKey', 'k1')).toMatchObject({ id: 'p1' });
    }
  },
);

test('the connection gives way to a newer version in another tab', async () => {
  const { openOfflineDb } = await import('./database');
  await openOfflineDb();
  // Asking for version 8 makes the open version 7 connection close itself through `blocking`; if
  // it stayed open, this line would wait without end.
  const newer = await openDB(NAME, 8);
  expect(newer.version).toBe(8);
  // The shared promise was dropped along with the connection, so this is a new attempt, and
  // IndexedDB refuses to open version 7 where 8 exists.
  await expect(openOfflineDb()).rejects.toThrow();
  newer.close();
});

test('an open that never answers ends after 10 s, and the next call tries again', async () => {
  const { openOfflineDb } = await import('./database');
  const real = indexedDB;
  vi.useFakeTimers();
  vi.stubGlobal('indexedDB', {
    // A genuine request object that never fires an event: idb turns only real `IDBRequest`
    // instances into promises.
    open: () => new (IDBOpenDBRequest as unknown as new () => IDBOpenDBRequest)(),
  });
  // Not awaited yet, since the fake clock has to move before the rejection can come.
  const failure = expect(openOfflineDb()).rejects.toThrow('Timeout ao abrir IndexedDB');
  await vi.advanceTimersByTimeAsync(10_000);
  await failure;
  vi.useRealTimers();
  // Put back by hand, because `restoreAllMocks` doesn't undo a stubbed global.
  vi.stubGlobal('indexedDB', real);
  expect((await openOfflineDb()).version).toBe(7);
});
