/*
 * Runs the catalog store on a fresh device for each test and checks what remains stored after
 * upserts, staged downloads, commits and failures. The modules are imported inside each test,
 * after the device was reset, and their exports merged into one object. Live tables read as empty
 * until makeReadable has set both the current user and a matching readiness stamp.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { freshDevice } from '../testing/freshDevice';

beforeEach(() => {
  freshDevice();
});
afterEach(() => {
  vi.restoreAllMocks();
});

const open = async () => ({
  ...(await import('./catalogRows')),
  ...(await import('./catalogReadiness')),
  ...(await import('./offlineContext')),
  ...(await import('./database')),
});
type House = Awaited<ReturnType<typeof open>>;

/**
 * The current user is ana in either case; userId only says for whom the catalog was stamped, so
 * another name makes it unreadable.
 */
function makeReadable({ patchOfflineContext, writeCatalogReadiness }: House, userId = 'ana') {
  patchOfflineContext('ana', { tenant: { tenant: { id: 't1' } as never, tenantRole: null } });
  writeCatalogReadiness({
    userId,
    tenantId: 't1',
    scope: 'todos',
    completedAt: 1,
    criticalOk: true,
    counts: {},
    failedSteps: [],
  });
}

/**
 * `to` is exclusive: rows(0, 3) gives p00000 to p00002. The padding makes the text order of the
 * ids, by which the store sorts, the same as their numeric order.
 */
const rows = (from: number, to: number, price = 1) =>
  Array.from({ length: to - from }, (_, n) => ({ id: `p${String(from + n).padStart(5, '0')}`, price }));

test('a catalog of another user is counted but not read', async () => {
  const house = await open();
  await house.upsertCatalogRows('produtos', rows(0, 3));
  await house.upsertCatalogRows('produtos', []);
  // No readiness stamp exists yet, so the three stored rows stay hidden.
  expect(await house.readCatalogTable('produtos')).toEqual([]);
  makeReadable(house, 'bia');
  expect(await house.readCatalogRow('produtos', 'p00001')).toBeUndefined();
  expect(await house.diagnoseCatalogTable('produtos')).toEqual({ reason: 'usuario-diferente', rows: 3 });
  makeReadable(house);
  expect(await house.readCatalogTable('produtos')).toEqual(rows(0, 3));
  expect(await house.readCatalogRow('produtos', 'p00001')).toEqual({ id: 'p00001', price: 1 });
});

test.each([
  ['first download', [], rows(0, 2500)],
  ['nothing changed', rows(0, 2500), rows(0, 2500)],
  ['some new prices', rows(0, 2500), [...rows(0, 1200), ...rows(1200, 1300, 2), ...rows(1300, 2500)]],
  ['rows gone at both ends and between', rows(0, 2500), [...rows(5, 999), ...rows(1001, 2300)]],
  ['rows added around', rows(1000, 1100), rows(0, 2500)],
  ['other rows altogether', rows(0, 1500), rows(7000, 8500)],
  ['an empty table', rows(0, 1500), []],
])('a commit leaves exactly what was downloaded: %s', async (_name, before, after) => {
  const house = await open();
  makeReadable(house);
  await house.upsertCatalogRows('precos', before);
  // This name begins with the other table's name. Its count of 2 after the commit shows that the
  // key range of precos doesn't reach into it.
  await house.upsertCatalogRows('precos2', rows(0, 2));
  // Rows come in any order from parallel reads.
  await house.writeCatalogStaging('precos', rows(0, 40));
  // Must drop the forty rows staged just before, or the case of an empty table would still find
  // them.
  await house.writeCatalogStaging('precos', [...after].reverse());
  expect(await house.readCatalogTable('__staging__precos')).toEqual(after);
  expect(await house.readCatalogTable('precos')).toEqual(before);

  await house.commitCatalogStaging(['precos']);
  expect(await house.readCatalogTable('precos')).toEqual(after);
  expect(await house.countCatalogRows('__staging__precos')).toBe(0);
  expect(await house.countCatalogRows('precos2')).toBe(2);
  // From here on, a count that reads rows fails the test: it has to come from the counter that
  // commits and upserts keep.
  const reading = vi.spyOn(IDBObjectStore.prototype, 'getAll');
  expect(await house.countCatalogRows('precos')).toBe(after.length);
  await house.upsertCatalogRows('precos', rows(1200, 1202));
  // The two added rows may already be among the downloaded ones, so ids are counted once: 2500
  // rows stay 2500, while an empty table grows to 2.
  const merged = new Set([...after, ...rows(1200, 1202)].map(({ id }) => id));
  expect(await house.countCatalogRows('precos')).toBe(merged.size);
  expect(reading).not.toHaveBeenCalled();
});

test('a commit that fails halfway changes no table and leaves nothing staged', async () => {
  const house = await open();
  makeReadable(house);
  await house.upsertCatalogRows('produtos', rows(0, 5));
  await house.writeCatalogStaging('produtos', rows(10, 20));
  await house.writeCatalogStaging('clientes', rows(0, 5));
  // The real put still serves produtos, so the failure strikes at the second table, when the first
  // has already been replaced within the same transaction.
  const put = IDBObjectStore.prototype.put;
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, entry) {
    if (entry._pk.startsWith('clientes:')) throw new DOMException('Full', 'QuotaExceededError');
    return put.call(this, entry);
  });

  await expect(house.commitCatalogStaging(['produtos', 'clientes'])).rejects.toThrow();
  expect(await house.readCatalogTable('produtos')).toEqual(rows(0, 5));
  // The abort brings the staged rows back; a second transaction then discards them.
  expect(await house.readCatalogTable('__staging__produtos')).toEqual([]);
});

test.each(['in blocks', 'a record for each, as earlier versions did'])(
  'single rows are changed and added anywhere in a table stored %s',
  async (layout) => {
    const house = await open();
    makeReadable(house);
    const before = rows(100, 700);
    if (layout === 'in blocks') await house.upsertCatalogRows('produtos', before);
    else {
      const db = await house.openOfflineDb();
      for (const data of before) {
        // Here data is a single row instead of an array, and each row has a key of its own.
        const entry = { _pk: `produtos:${data.id}`, table: 'produtos', rowId: data.id, data, updatedAt: 1 };
        await db.put('catalogs', entry);
      }
    }
    // In the layout with blocks of 200, the blocks begin at p00100, p00300 and p00500. Rows 690 to
    // 1199 overfill the last one, which splits into four; 50 to 99 lie before the first and form a
    // new block; 100 and 300 replace the first row of theirs.
    await house.upsertCatalogRows('produtos', [
      ...rows(690, 1200, 2),
      ...rows(50, 101, 2),
      ...rows(300, 301, 2),
    ]);
    const after = [
      ...rows(50, 101, 2),
      ...rows(101, 300),
      ...rows(300, 301, 2),
      ...rows(301, 690),
      ...rows(690, 1200, 2),
    ];
    expect(await house.readCatalogTable('produtos')).toEqual(after);
    expect(await house.countCatalogRows('produtos')).toBe(after.length);
    // p00049 comes before every block and is left out; the others keep the order asked for, not
    // that of their ids.
    const single = await house.readCatalogRows('produtos', ['p01199', 'p00049', 'p00300']);
    expect(single).toEqual([...rows(1199, 1200, 2), ...rows(300, 301, 2)]);
  },
);

test('the prices of one price table are read without the others', async () => {
  const house = await open();
  makeReadable(house);
  const prices = ['t1:a', 't1:b', 't10:a', 't2:a'].map((id) => ({ id }));
  await house.upsertCatalogRows('precos_produto', prices);
  // "0" sorts before ":", so the only block begins with t10:a and the t1: rows lie in its middle.
  // They are found only because the read also takes the last block that starts before the prefix.
  expect(await house.readCatalogRowsStartingWith('precos_produto', 't1:')).toEqual(prices.slice(0, 2));
  expect(await house.readCatalogRowsStartingWith('precos_produto', 't10:')).toEqual([prices[2]]);
  expect(await house.readCatalogRowsStartingWith('precos_produto', 't0:')).toEqual([]);
  expect(await house.readCatalogRows('precos_produto', ['t2:a', 'missing', 't1:a'])).toEqual([
    prices[3],
    prices[0],
  ]);
});
