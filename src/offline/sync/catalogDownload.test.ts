/*
 * Drives the real download on a simulated device against a shop with its own database, and checks
 * the rows, the readiness record and the reports that each load leaves. The tests share one device
 * and one shop, and run in order: later ones build on the catalog, the session and the customers
 * that earlier ones left, so a test that adds customers or queued entries which would disturb
 * others removes them again. Modules are imported only after `startDevice`, so that what they do
 * while loading already meets the simulated device.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { passTime, runIn, setHasLocks, setTrouble, startDevice } from '../faults/device';
import { BACKEND_URL, openShop, SESSION_KEY, type Shop } from '../faults/shop';

let shop: Shop;
let download: typeof import('./catalogDownload');
let readiness: typeof import('../store/catalogReadiness');
let catalog: typeof import('../store/catalogRows');

const onDevice = <T>(work: () => Promise<T>) => runIn({ isClosed: false }, work);
/**
 * Loads as the first seller; a null `vendedorId` stands for a user who sees every customer. The
 * clock moves first because a report finished at or after the moment of asking is taken over:
 * without the extra second, a load could hand back the previous report instead of downloading.
 */
const load = (vendedorId: string | null = null) => {
  vi.advanceTimersByTime(1_000);
  return onDevice(() =>
    download.startCatalogDownload({
      userId: shop.sellers[0].id,
      tenantId: shop.tenant.id,
      vendedorId: vendedorId === null ? null : asVendedorId(vendedorId),
      podeVerTodos: vendedorId === null,
    }),
  );
};

const reports = async () =>
  (
    await shop.db.query<{ status: string }>('select status from offline_sync_reports order by started_at')
  ).rows.map((row) => row.status);

/** A table that cannot be read for a while. */
async function without(table: string, work: () => Promise<void>) {
  // The single hidden name allows one table at a time, so calls can't be nested. The table gets
  // its name back even when an expectation inside `work` fails, and the tests that follow find it
  // again.
  await shop.db.exec(`alter table ${table} rename to hidden_table`);
  await work().finally(() => shop.db.exec(`alter table hidden_table rename to ${table}`));
}

beforeAll(async () => {
  for (const level of ['info', 'warn', 'error', 'table'] as const) vi.spyOn(console, level).mockReturnValue();
  shop = await openShop();
  startDevice(shop.backend.fetch, BACKEND_URL, shop.backend.context.anonKey);
  download = await import('./catalogDownload');
  readiness = await import('../store/catalogReadiness');
  catalog = await import('../store/catalogRows');
  await (await import('../store/database')).openOfflineDb();
  setTrouble({ network: [], kills: [] });
  localStorage.setItem(SESSION_KEY, await shop.signIn(shop.sellers[0]));
  const { saveOfflineContext } = await import('../store/offlineContext');
  saveOfflineContext(shop.sellers[0].id, { tenantId: shop.tenant.id });
});

afterAll(() => passTime(shop.db.close()));

test('a complete load can be read offline, and an incomplete one leaves it in place', async () => {
  const first = await load();
  expect(first.steps.filter((step) => !step.ok)).toEqual([]);
  // A failed step leaves a record too, so the number shows that none was left out, while the line
  // above shows that none failed.
  expect(first.steps).toHaveLength(31);
  expect(await catalog.readCatalogTable('produtos')).toMatchObject([{ nome: 'Café' }]);
  expect(download.readLastSyncReport()).toEqual(first);

  // Both tables change, but only `produtos` will fail. If rows of the incomplete load leaked
  // through, the new customer name would give them away.
  await shop.db.exec(
    `update produtos set nome = 'Café novo'; update clientes set razao_social = 'Mercado novo'`,
  );
  const stamp = readiness.readCatalogReadiness();
  // `produtos` is critical, so its failure discards what all the other steps had staged, the
  // customers included.
  await without('produtos', async () => {
    const second = await load();
    expect(second.steps.find((step) => step.step === 'produtos')).toMatchObject({ ok: false });
  });
  expect(readiness.readCatalogReadiness()).toEqual(stamp);
  expect(await catalog.readCatalogTable('clientes')).toMatchObject([{ razao_social: 'Mercado' }]);

  vi.advanceTimersByTime(1_000);
  // This table isn't critical: the load is committed without it, and the step is merely listed as
  // failed.
  await without('flex_settings', async () => void (await load()));
  // The failed table keeps the time of its earlier answer, while the tables that did answer move
  // on.
  expect(readiness.tableAnsweredAt('flex_settings')).toBeLessThanOrEqual(first.finishedAt);
  expect(readiness.tableAnsweredAt('produtos')).toBeGreaterThan(first.finishedAt);
  expect(readiness.readCatalogReadiness()?.failedSteps).toEqual(['flex_settings']);
  expect(await catalog.readCatalogTable('clientes')).toMatchObject([{ razao_social: 'Mercado novo' }]);
  // `partial` covers both the discarded load and the committed one with a gap, so the status alone
  // doesn't tell whether the catalog was replaced.
  expect(await reports()).toEqual(['success', 'partial', 'partial']);
});

test('a load asks only for what changed, and learns what was deleted, left the portfolio or was changed here', async () => {
  const seller = crypto.randomUUID();
  const rui = shop.sellers[1].id;
  await shop.db.query(
    `insert into vendedores (id, tenant_id, user_id, codigo, nome) values ($1, $2, $3, 'S1', 'Rui')`,
    [seller, shop.tenant.id, rui],
  );
  // The first byte rises with `n`, from 00 to c3 (39 × 5 = 195), so the ids are spread out and
  // already in order whatever their random rest is.
  const ids = Array.from(
    { length: 40 },
    (_, n) => `${(n * 5).toString(16).padStart(2, '0')}${crypto.randomUUID().slice(2)}`,
  );
  await shop.db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social)
     select id, $2, 'S' || n, 'Loja ' || n from unnest($1::uuid[]) with ordinality t (id, n)`,
    [ids, shop.tenant.id],
  );
  await shop.db.query(
    'insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) select $2, id, $3 from unnest($1::uuid[]) id',
    [ids, shop.tenant.id, seller],
  );
  const names = async () =>
    new Map(
      (await catalog.readCatalogTable<{ id: string; razao_social: string }>('clientes')).map((row) => [
        row.id,
        row.razao_social,
      ]),
    );
  const asked = vi.spyOn(globalThis, 'fetch');
  // The question mark ends the table's name, so that requests for `clientes_vendedores` don't
  // count as requests for `clientes`.
  const requestsFor = (table: string) =>
    asked.mock.calls
      .map(([input]) => decodeURIComponent(String(input instanceof Request ? input.url : input)))
      .filter((url) => url.includes(`/rest/v1/${table}?`));

  await load(seller);
  expect([...(await names()).keys()].sort()).toEqual([...ids].sort());
  // Forgets the requests of the first, full load. The counts from here on belong to the later
  // loads alone.
  asked.mockClear();
  await load(seller);
  expect(requestsFor('clientes')).toEqual([]);
  expect(requestsFor('produtos')).toEqual([]);
  expect(await names()).toHaveProperty('size', 40);

  // SQL numbers the ids from 1 and the array from 0: `passedOn`, at index 2, is 'Loja 3', and
  // `changedHere`, at index 4, is 'Loja 5'.
  const [renamed, deleted, passedOn, closed, changedHere] = ids as [string, string, string, string, string];
  await shop.db.query(`update clientes set razao_social = 'Outro nome' where id = $1`, [renamed]);
  await shop.db.query('delete from clientes where id = $1', [deleted]);
  await shop.db.query('update clientes_vendedores set ativo = false where cliente_id = $1', [passedOn]);
  await shop.db.query(`update clientes set status = 'inativo' where id = $1`, [closed]);
  // Changes only the device's copy. The backend's row is as old as before, so a load that went by
  // the age of rows alone would leave 'Recusado' in place.
  await onDevice(() =>
    catalog.upsertCatalogRows('clientes', [{ id: changedHere, razao_social: 'Recusado' } as { id: string }]),
  );
  await load(seller);
  const left = await names();
  // 40 less the deleted one, the one whose link was switched off and the inactive one.
  expect(left.size).toBe(37);
  expect(left.get(renamed)).toBe('Outro nome');
  expect(left.get(changedHere)).toBe('Loja 5');
  for (const id of [deleted, passedOn, closed]) expect(left.has(id)).toBe(false);
  expect(requestsFor('clientes')).toHaveLength(1);

  // Taken back into the portfolio, its own row is as old as before.
  await shop.db.query('update clientes_vendedores set ativo = true where cliente_id = $1', [passedOn]);
  await load(seller);
  expect((await names()).get(passedOn)).toBe('Loja 3');
  asked.mockRestore();
  // Later tests expect a list with exactly one customer, which these forty would spoil.
  await shop.db.query('delete from clientes where id = any ($1)', [ids]);
});

test('without the price table of bonus lines the last complete load stays', async () => {
  const stamp = readiness.readCatalogReadiness();
  // The price table for bonus lines can't be looked up without this table. The error surfaces in
  // `precos_produto`, and the whole load is then not committed.
  await without('empresa_configuracoes', async () => {
    expect((await load()).steps.find(({ step }) => step === 'precos_produto')).toMatchObject({ ok: false });
  });
  expect(readiness.readCatalogReadiness()).toEqual(stamp);
});

test('who sees every customer gets them as they stand now, without a new load', async () => {
  const { fetchCustomersOnDevice } = await import('./catalogTables');
  await load();
  await shop.db.exec(`update clientes set razao_social = 'Mercado de agora' where codigo = '1'`);
  expect(await onDevice(() => fetchCustomersOnDevice())).toMatchObject([
    { razao_social: 'Mercado de agora' },
  ]);
  // The fetch hands out the fresh rows without storing them: the catalog still holds the name from
  // the load.
  expect(await catalog.readCatalogTable('clientes')).not.toMatchObject([
    { razao_social: 'Mercado de agora' },
  ]);
});

test('two windows that load at once leave one whole catalog', async () => {
  setHasLocks(true);
  vi.advanceTimersByTime(1_000);
  const before = (await reports()).length;
  const first = download;
  // A fresh copy of the modules has a `running` of its own, as a second window would, so only the
  // lock and the shared storage connect the two. Later dynamic imports also get fresh copies,
  // while `download`, `readiness` and `catalog` remain the first ones.
  vi.resetModules();
  const second = await import('./catalogDownload');
  await (await import('../store/database')).openOfflineDb();
  const params = {
    userId: shop.sellers[0].id,
    tenantId: shop.tenant.id,
    vendedorId: null,
    podeVerTodos: true,
  };
  await onDevice(() => Promise.all([first, second].map((window) => window.startCatalogDownload(params))));
  expect(await catalog.readCatalogTable('produtos')).toHaveLength(1);
  // One report for two calls: the window that waited took over the other's result instead of
  // loading again.
  expect(await reports()).toHaveLength(before + 1);
});

test('a load whose user leaves meanwhile changes nothing, and the next user gets a load of his own', async () => {
  const stamp = readiness.readCatalogReadiness();
  const paramsOf = (userId: string) => ({
    userId,
    tenantId: shop.tenant.id,
    vendedorId: null,
    podeVerTodos: true,
  });
  const [ana, rui] = shop.sellers;
  vi.advanceTimersByTime(1_000);
  await onDevice(async () => {
    const left = download.startCatalogDownload(paramsOf(ana.id));
    // The expectation is attached before the session goes, so that the rejection finds a handler
    // whenever it comes.
    const failure = expect(left).rejects.toThrow('Sua sessão terminou');
    localStorage.removeItem(SESSION_KEY);
    await failure;
  });
  expect(readiness.readCatalogReadiness()).toEqual(stamp);

  const sessions = [await shop.signIn(ana), await shop.signIn(rui)] as const;
  localStorage.setItem(SESSION_KEY, sessions[0]);
  await onDevice(async () => {
    const left = download.startCatalogDownload(paramsOf(ana.id)).catch(() => {});
    // The session changes hands while the first load is under way. That load rejects, and the
    // second, having another owner, waits for its end instead of sharing it.
    localStorage.setItem(SESSION_KEY, sessions[1]);
    await download.startCatalogDownload(paramsOf(rui.id));
    await left;
  });
  expect(readiness.readCatalogReadiness()?.userId).toBe(rui.id);
  // Hands the device back to the first seller with a catalog of her own, which the tests below
  // start from.
  localStorage.setItem(SESSION_KEY, sessions[0]);
  await load();
});

test('a customer that still waits to be sent stays on the device', async () => {
  const { enqueueMutation } = await import('../outbox/mutationQueue');
  const row = { id: crypto.randomUUID(), codigo: 'N1', razao_social: 'Novo na porta' };
  const link = { id: crypto.randomUUID(), cliente_id: row.id, vendedor_id: crypto.randomUUID() };
  await enqueueMutation({ type: 'insert', table: 'clientes', data: row });
  await enqueueMutation({ type: 'insert', table: 'clientes_vendedores', data: link });
  await catalog.upsertCatalogRows('clientes', [row]);
  await load();
  expect(await catalog.readCatalogRow('clientes', row.id)).toEqual(row);
  // The queued link has no `ativo`; the load adds it when it puts the link back.
  expect(await catalog.readCatalogRow('clientes_vendedores', link.id)).toMatchObject({ ativo: true });
  // Left in the queue, this customer would be put back by the next load too, and the portfolio
  // test below would find two customers.
  await (await (await import('../store/database')).openOfflineDb()).clear('mutationQueue');
});

test("a salesperson's device holds the own portfolio and no other customer", async () => {
  const seller = crypto.randomUUID();
  await shop.db.query(
    `insert into vendedores (id, tenant_id, user_id, codigo, nome) values ($1, $2, $3, '7', 'Ana')`,
    [seller, shop.tenant.id, shop.sellers[0].id],
  );
  // Belongs to the same tenant but has no link to the seller, so only the portfolio can keep it
  // off the device.
  await shop.db.query(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '99', 'De outra pessoa')`,
    [shop.tenant.id],
  );
  await shop.db.query(
    `insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values ($1, $2, $3)`,
    [shop.tenant.id, shop.ids.cliente, seller],
  );
  const report = await load(seller);
  expect(report.steps.filter((step) => !step.ok)).toEqual([]);
  const customers = await catalog.readCatalogTable<Record<string, unknown>>('clientes');
  expect(customers.map((customer) => customer.codigo)).toEqual(['1']);
  // Links have a table of their own; a customer must not be stored with link rows nested in it.
  expect(customers[0]).not.toHaveProperty('clientes_vendedores');
});

test('the tax rates of many products arrive whole, though the backend answers with a thousand rows at most', async () => {
  await shop.db.query(
    `insert into produtos (tenant_id, codigo, nome) select $1, n, 'Vinho ' || n from generate_series(100, 149) n`,
    [shop.tenant.id],
  );
  await shop.db.query(
    `insert into impostos_produto (tenant_id, produto_codigo, uf)
     select $1, n, 'U' || uf from generate_series(100, 149) n, generate_series(1, 27) uf`,
    [shop.tenant.id],
  );
  await load();
  // 50 products with 27 rates each make 1350 rows, more than one answer holds, so the count fits
  // only if the load goes on after the first thousand.
  expect(await catalog.countCatalogRows('impostos_produto')).toBe(50 * 27);
});

test('a visit that the office has taken out of the plan is gone from the device, past ones stay', async () => {
  const { refreshComplementaryCaches } = await import('./complementarySync');
  const { readCachedRows, saveCachedRows } = await import('../store/cachedRows');
  const { addDays, todayKey } = await import('@/shared/dates');
  const past = { id: 'ontem', data_programada: addDays(todayKey(), -1) };
  // The backend knows neither of these two visits. Only the date sets them apart: yesterday's has
  // to stay, today's has to go.
  await onDevice(() => saveCachedRows('roteiros', [past, { id: 'desmarcada', data_programada: todayKey() }]));
  await shop.db.query(
    'insert into roteiros_visita (tenant_id, vendedor_id, cliente_id, data_programada) values ($1, $2, $3, $4)',
    [shop.tenant.id, shop.sellers[0].id, shop.ids.cliente, todayKey()],
  );
  await onDevice(() => refreshComplementaryCaches(true));
  const visits = await onDevice(() => readCachedRows<typeof past>('roteiros'));
  // Yesterday's visit and the one just inserted.
  expect(visits).toHaveLength(2);
  expect(visits).toContainEqual(past);
  expect(visits.map(({ id }) => id)).not.toContain('desmarcada');
});

test('the device tells how many orders it keeps for a day without signal', async () => {
  const { keepAtHand, refreshComplementaryCaches } = await import('./complementarySync');
  const { readCounts } = await import('./offlineStatus');
  // The registered function supplies the number, and the refresh has to run before the count can
  // show it.
  keepAtHand('pedidos', async () => 12);
  await onDevice(() => refreshComplementaryCaches(true));
  expect((await onDevice(readCounts)).offlineCounts.pedidos).toBe(12);
});
