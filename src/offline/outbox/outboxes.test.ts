/*
 * Runs the order outbox and the queue of other writes against a shop's backend, from a simulated
 * device whose network faults are set per test. A typical test queues work, sets trouble, flushes
 * or replays, then checks both what the device keeps and what the database holds. The tests share
 * one shop, one database and one set of loaded modules, so the two main stores, the faults and the
 * session are reset before each test, while rows in the backend stay. Time moves by hand: pauses
 * between attempts pass when a test advances the clock.
 */
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { passTime, runIn, setHasLocks, setTrouble, startDevice } from '../faults/device';
import { BACKEND_URL, openShop, SESSION_KEY, type Seller, type Shop } from '../faults/shop';
import { unknownAt } from '../rules/storedRecords';

let shop: Shop;
/**
 * Types alone are taken here. The modules themselves load in `beforeAll`, once the device stands.
 */
let orders: typeof import('./orderOutbox') & typeof import('./orderStore');
let writes: typeof import('./mutationQueue');
let context: typeof import('../store/offlineContext');
let database: typeof import('../store/database');

const tab = { isClosed: false };
const onDevice = <T>(work: () => Promise<T>) => runIn(tab, work);

/**
 * Sets both halves of being signed in: the session that requests are sent with and the context
 * that names the company. Calling it for another seller replaces the session, which is how a
 * change of user is played.
 */
async function signIn(seller: Seller) {
  localStorage.setItem(SESSION_KEY, await shop.signIn(seller));
  context.saveOfflineContext(seller.id, { tenantId: shop.tenant.id });
}

/** A small order; `pedido` overrides what the backend is to receive. */
function buildOrder(pedido: Record<string, unknown> = {}, visitId: string | null = null) {
  // The same key goes into the entry and into `pedido`, so the device and the backend recognise
  // the same order. A second call makes a different order, since both ids are new.
  const idempotencyKey = crypto.randomUUID();
  return {
    id: crypto.randomUUID(),
    idempotencyKey,
    userId: shop.sellers[0].id,
    tenantId: shop.tenant.id,
    roteiroUpdate: visitId ? { id: visitId, latitude: -23.5, longitude: null } : null,
    pedido: { idempotency_key: idempotencyKey, cliente_id: shop.ids.cliente, valor_total: 10, ...pedido },
    itens: [{ produto_id: shop.ids.produto, quantidade: 1, preco_unitario: 10, valor_total: 10 }],
  };
}

/**
 * Gives undefined once the entry has left the device, which the test of discarding relies on.
 */
const stored = async (id: string) => (await orders.listAllOutboxOrders()).find((entry) => entry.id === id);

beforeAll(async () => {
  // Many tests provoke failures on purpose, and their log lines would bury a real one.
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  shop = await openShop();
  // The order matters: the device needs the shop's fetch and key, and the modules under test are
  // imported after it so that they load into a device that is already set up.
  startDevice(shop.backend.fetch, BACKEND_URL, shop.backend.context.anonKey);
  orders = { ...(await import('./orderOutbox')), ...(await import('./orderStore')) };
  writes = await import('./mutationQueue');
  context = await import('../store/offlineContext');
  database = await import('../store/database');
  await database.openOfflineDb();
});

beforeEach(async () => {
  // A test may end with faults it never used up; left in place, they would hit the first requests
  // of the next one.
  setTrouble({ network: [], kills: [] });
  const db = await database.openOfflineDb();
  // The backend keeps its rows between tests, so tests make new visits and customers instead of
  // counting on empty tables.
  await Promise.all([db.clear('pedidoOutbox'), db.clear('mutationQueue')]);
  // Brings back the first seller and the company after tests that switch user, end the session or
  // clear the context.
  await signIn(shop.sellers[0]);
});

afterAll(() => passTime(shop.db.close()));

/**
 * Inserts straight into the database, as if the office had planned the visit, so nothing about it
 * waits on the device.
 */
async function planVisit(): Promise<string> {
  const { rows } = await shop.db.query<{ id: string }>(
    `insert into roteiros_visita (tenant_id, vendedor_id, cliente_id, data_programada)
     values ($1, $2, $3, current_date) returning id`,
    [shop.tenant.id, shop.sellers[0].id, shop.ids.cliente],
  );
  return rows[0]!.id;
}
const statusOfVisit = async (id: string) =>
  (await shop.db.query<{ status: string }>('select status from roteiros_visita where id = $1', [id])).rows[0]
    ?.status;

test('an order taken on a visit closes it when it arrives', async () => {
  const visitId = await planVisit();
  const order = buildOrder({}, visitId);
  expect(await onDevice(() => orders.enqueueOrder(order))).toBe('created');
  // The id is checked as well as the key: the same order again is caught by its id, and the same
  // key under a new id by the key.
  expect(await onDevice(() => orders.enqueueOrder(order))).toBe('duplicate-id');
  expect(await onDevice(() => orders.enqueueOrder({ ...order, id: crypto.randomUUID() }))).toBe(
    'duplicate-key',
  );

  // Three calls to enqueue left one entry, hence one order sent.
  expect(await onDevice(orders.flushOrderOutbox)).toEqual({ sent: 1, failed: 0, errors: [] });
  expect(await stored(order.id)).toMatchObject({
    status: 'sent',
    lastError: null,
    remoteId: expect.any(String),
  });
  expect(await statusOfVisit(visitId)).toBe('realizada');
});

// The two times lie a minute either side of the moment after the order closed the visit. With -1
// the justification is older than the closing and must lose, so the visit stays `realizada`; with
// 1 it is newer and wins.
test.each([
  { when: 'earlier', minutes: -1, status: 'realizada' },
  { when: 'later', minutes: 1, status: 'nao_realizada' },
])('a visit that was made, and justified $when on another device, is $status', async (justified) => {
  const id = await planVisit();
  await onDevice(() => orders.enqueueOrder(buildOrder({}, id)));
  await onDevice(orders.flushOrderOutbox);
  const data_visita = new Date(Date.now() + justified.minutes * 60_000).toISOString();
  const data = { id, status: 'nao_realizada', data_visita };
  await onDevice(() => writes.enqueueMutation({ type: 'update', table: 'roteiros_visita', data }));
  // Counts as synced in both cases: a change that loses to a newer one is settled, not refused.
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 1 });
  expect(await statusOfVisit(id)).toBe(justified.status);
});

test('a lost answer ends the flush, and the next attempt finds the order there already', async () => {
  const visitId = await planVisit();
  const first = buildOrder({}, visitId);
  const second = buildOrder();
  await onDevice(() => orders.enqueueOrder(first));
  // Gives the second order a later moment than the first, so that it is clear which one the flush
  // takes first.
  vi.advanceTimersByTime(1);
  await onDevice(() => orders.enqueueOrder(second));

  setTrouble({ network: ['slow-answer'], kills: [] });
  // The second order isn't counted at all: after a timeout the flush stops instead of letting each
  // waiting order run into the same silent line.
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 0, failed: 1 });
  const failed = await stored(first.id);
  expect(failed).toMatchObject({
    status: 'error',
    retries: 1,
    lastError: 'Tempo limite de rede excedido (20000ms)',
  });
  // The request used 20,000 ms before it timed out, and a pause of 10,000 ms follows, the step by
  // which other tests move the clock before a second attempt.
  expect(failed!.nextAttemptAt! - failed!.lastTryAt!).toBe(30_000);
  // No `lastTryAt` and still `pending`: the second order was never claimed.
  expect(await stored(second.id)).toMatchObject({ status: 'pending', lastTryAt: null });

  // The clock hasn't moved since the failure, so a retry by hand doesn't wait for `nextAttemptAt`.
  // The order had arrived the first time; the retry must recognise it, store its remote id and
  // still see the visit closed.
  expect(await onDevice(() => orders.retryOutboxOrder(first.id))).toEqual({ ok: true });
  expect(await stored(first.id)).toMatchObject({ status: 'sent', remoteId: expect.any(String) });
  expect(await statusOfVisit(visitId)).toBe('realizada');
});

/** How many orders are laid over an answer that the server gave at that moment. */
const laidOver = async (moment: number) => unknownAt(await orders.listAllOutboxOrders(), moment).length;

/** A read between two deeds. */
function readAt(): number {
  // Moves on 2,000 ms and answers with the middle of that gap, so the moment lies a full second
  // after the deed before it and a second before the next. No comparison then hangs on two equal
  // timestamps.
  vi.advanceTimersByTime(2_000);
  return Date.now() - 1_000;
}

// `cut-after` loses the answer of a request that arrived; `cut-before` stops it from arriving. In
// the first case a further request finds the order, so a later read already holds it: 0. In the
// second that look is cut too, so the order counts as 1 until the retry finds it, then 0. In the
// third the order arrives only with the retry, so the read in between never held it: 1 both times.
test.each([
  { name: 'its answer is lost', network: ['cut-after'], whileFailed: 0, onceSent: 0 },
  {
    name: 'the line goes with its answer',
    network: ['cut-after', 'cut-before'],
    whileFailed: 1,
    onceSent: 0,
  },
  { name: 'it never left', network: ['cut-before'], whileFailed: 1, onceSent: 1 },
] as const)('an order counts once in what is read after an attempt: $name', async (attempt) => {
  const order = buildOrder();
  await onDevice(() => orders.enqueueOrder(order));
  const before = readAt();
  setTrouble({ network: [...attempt.network], kills: [] });
  await onDevice(orders.flushOrderOutbox);
  const between = readAt();
  // The read before the attempt can't hold the order, so it is laid over there whatever became of
  // the request.
  expect([await laidOver(before), await laidOver(between)]).toEqual([1, attempt.whileFailed]);

  expect(await onDevice(() => orders.retryOutboxOrder(order.id))).toEqual({ ok: true });
  const after = readAt();
  // All three reads are judged again with what is known now. The last one came after the order was
  // sent and needs nothing laid over it.
  expect(await Promise.all([before, between, after].map(laidOver))).toEqual([1, attempt.onceSent, 0]);
});

test('an order that fails before the download of the catalog is tried again after its short pause', async () => {
  const { runSyncCycle } = await import('../sync/scheduler');
  setHasLocks(true);
  // Registered before anything can fail, so the other tests get the device back without locks even
  // if this one breaks off.
  onTestFinished(() => setHasLocks(false));
  const order = buildOrder();
  await onDevice(() => orders.enqueueOrder(order));
  setTrouble({ network: ['late-arrival'], kills: [] });
  const after = (ms: number) => new Promise((done) => setTimeout(done, ms));
  const atLast = await onDevice(async () => {
    // Neither call is awaited: the sync cycle has to start at 1,500 ms, while the first send is
    // still open. The 45,000 ms leave room for the 20,000 ms limit and a short pause of 10,000 ms,
    // but not for a much longer wait behind the catalog.
    void orders.sendOrdersFirst();
    void after(1_500).then(() => runSyncCycle('voltou online'));
    await after(45_000);
    return stored(order.id);
  });
  expect(atLast).toMatchObject({ status: 'sent' });
});

test('a visit that could not be closed with its order is closed later', async () => {
  const visitId = await planVisit();
  const order = buildOrder({}, visitId);
  await onDevice(() => orders.enqueueOrder(order));
  // The first request, the order, goes through, and the second, which closes the visit, is cut.
  // The order still counts as sent, and the closing moves to the queue of writes, where the replay
  // below finds it.
  setTrouble({ network: ['none', 'cut-before'], kills: [] });
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 1 });
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 1 });
  expect(await statusOfVisit(visitId)).toBe('realizada');
});

test('an order goes out after the customer made without signal, and never without it', async () => {
  const cliente = { id: crypto.randomUUID(), tenant_id: shop.tenant.id, codigo: 'N3', razao_social: 'Novo' };
  const order = buildOrder({ cliente_id: cliente.id });
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: 'clientes', data: cliente }));
  await onDevice(() => orders.enqueueOrder(order));
  // The fault hits the customer's insert, which goes first. The order is then held back without
  // being tried, so it shows no failure and its `retries` stay at 0.
  setTrouble({ network: ['server-down'], kills: [] });
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 0, failed: 0 });
  expect(await stored(order.id)).toMatchObject({ status: 'pending', retries: 0 });
  // Lets the pause of the failed insert run out. The flush of orders then sends the customer by
  // itself; no replay is called here.
  vi.advanceTimersByTime(10_000);
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 1 });
});

test('an order on its way or arrived can no longer be discarded', async () => {
  const order = buildOrder();
  await onDevice(() => orders.enqueueOrder(order));
  // Puts the order in the state of one being sent, without a request, to show that a claim alone
  // blocks discarding.
  await orders.claimOutboxOrder(order.id);
  await expect(onDevice(() => orders.discardUnsentOrder(order.id))).rejects.toThrow('sendo enviado');
  // Gives the claim up by hand; otherwise the flush below would take the order for one still on
  // its way.
  await orders.updateOutboxOrder(order.id, { status: 'pending' });
  await onDevice(orders.flushOrderOutbox);
  await expect(onDevice(() => orders.discardUnsentOrder(order.id))).rejects.toThrow('já foi enviado');
  const unanswered = buildOrder();
  await onDevice(() => orders.enqueueOrder(unanswered));
  // The order arrived but its answer was lost. Discarding must not remove it, and the entry ends
  // as `sent`.
  setTrouble({ network: ['cut-after'], kills: [] });
  await onDevice(orders.flushOrderOutbox);
  await expect(onDevice(() => orders.discardUnsentOrder(unanswered.id))).rejects.toThrow('já foi enviado');
  expect(await stored(unanswered.id)).toMatchObject({ status: 'sent' });
  const other = buildOrder();
  await onDevice(() => orders.enqueueOrder(other));
  await onDevice(() => orders.discardUnsentOrder(other.id));
  expect(await stored(other.id)).toBeUndefined();
});

// `network` holds the faults of the attempt, `look` the one met while discarding. An order never
// tried can't have arrived, so even a cut line leaves no doubt. One that went unanswered stays in
// doubt when the look is cut too. In the last case the look gets through and shows that the order
// isn't there.
test.each([
  { name: 'was never tried', network: null, look: 'cut-before', isInDoubt: false },
  { name: 'went unanswered', network: ['cut-after', 'cut-before'], look: 'cut-before', isInDoubt: true },
  { name: 'is seen not to be there', network: ['cut-before'], look: 'none', isInDoubt: false },
] as const)(
  'a discarded order that $name may have arrived: $isInDoubt',
  async ({ network, look, isInDoubt }) => {
    const order = buildOrder();
    await onDevice(() => orders.enqueueOrder(order));
    if (network) {
      setTrouble({ network: [...network], kills: [] });
      await onDevice(orders.flushOrderOutbox);
    }
    setTrouble({ network: [look], kills: [] });
    expect(await onDevice(() => orders.discardUnsentOrder(order.id))).toEqual({ isInDoubt });
  },
);

test('a clock set back by a day holds no order back', async () => {
  const [failed, cutOff] = [buildOrder(), buildOrder()];
  for (const order of [failed, cutOff]) await onDevice(() => orders.enqueueOrder(order));
  // A clock that was a day ahead leaves such times behind. Taken literally, they would hold the
  // failed order until tomorrow and keep the broken-off one claimed as long.
  const tomorrow = Date.now() + 86_400_000;
  await orders.updateOutboxOrder(failed.id, { status: 'error', nextAttemptAt: tomorrow });
  await orders.updateOutboxOrder(cutOff.id, { status: 'syncing', lastTryAt: tomorrow });
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 2 });
});

test('an order that the backend refuses waits for the user and holds no other back', async () => {
  // Not a well-formed id, so no later attempt could succeed: the order goes to `dead` with no next
  // attempt, while the one behind it is sent in the same flush.
  const refused = buildOrder({ cliente_id: 'sem-cadastro' });
  await onDevice(() => orders.enqueueOrder(refused));
  await onDevice(() => orders.enqueueOrder(buildOrder()));
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 1, failed: 1 });
  expect(await stored(refused.id)).toMatchObject({
    status: 'dead',
    retries: 1,
    nextAttemptAt: null,
    lastError: 'Dado inválido no pedido (identificador). Suporte precisa corrigir.',
  });
  // The sent order is older than this read, and the refused one no longer counts as a sale.
  expect(await laidOver(readAt())).toBe(0);
});

test('an order whose customer is gone is told once and is no sale, though it is tried again', async () => {
  const { notice } = await import('@/shared/notices');
  const told = vi.spyOn(notice, 'error');
  // A well-formed id that no customer has. Unlike a malformed one it may still come to exist, so
  // the order stays in `error` and is tried again.
  const order = buildOrder({ cliente_id: crypto.randomUUID() });
  await onDevice(() => orders.enqueueOrder(order));
  for (const retries of [1, 2]) {
    await onDevice(orders.flushOrderOutbox);
    expect(await stored(order.id)).toMatchObject({ status: 'error', retries });
    // Moment 0 lies before any order was taken, so one that counted as a sale would show up here.
    expect(await laidOver(0)).toBe(0);
    vi.advanceTimersByTime(10_000);
  }
  // Two failed attempts, one notice: the expected list has a single call, and a second would make
  // the lengths differ.
  expect(told.mock.calls).toMatchObject([
    [
      '1 pedido não foi aceito pelo servidor',
      { description: expect.stringMatching(/^[^.]+\. Veja em Pedidos/) },
    ],
  ]);
  told.mockRestore();
});

test('an order without a company is refused, not kept where nobody sees it', async () => {
  // Without the stored context and with `tenantId` null, the company can be found in neither
  // place.
  context.clearOfflineContext(shop.sellers[0].id);
  await expect(onDevice(() => orders.enqueueOrder({ ...buildOrder(), tenantId: null }))).rejects.toThrow(
    'Empresa',
  );
  expect(await orders.listAllOutboxOrders()).toEqual([]);
});

test("another user's orders and writes wait untouched until that user is back", async () => {
  const [ana, rui] = shop.sellers;
  const order = buildOrder();
  const row = { cliente_id: shop.ids.cliente, data_programada: '2026-03-10', observacoes: 'da Ana' };
  await onDevice(() => orders.enqueueOrder(order));
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: 'roteiros_visita', data: row }));

  await signIn(rui);
  // Hidden, not deleted: the entries stay in the shared stores and go out below once their owner
  // has signed in again.
  expect(await onDevice(orders.listUnsentOutboxOrders)).toEqual([]);
  expect(await onDevice(writes.countQueuedMutations)).toBe(0);
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 0, failed: 0 });
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 0, dead: 0 });

  await signIn(ana);
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 1 });
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 1 });
});

test('a session that has ended leaves everything waiting instead of having it refused', async () => {
  const order = buildOrder();
  await onDevice(() => orders.enqueueOrder(order));
  // Sending without a session would have the backend refuse good orders. The attempt isn't made,
  // so the order stays `pending` and its `retries` at 0.
  localStorage.removeItem(SESSION_KEY);
  expect(await onDevice(orders.flushOrderOutbox)).toMatchObject({ sent: 0, failed: 0 });
  expect(await onDevice(() => orders.retryOutboxOrder(order.id))).toEqual({
    ok: false,
    error: 'Sessão expirada. Faça login novamente para enviar.',
  });
  expect(await stored(order.id)).toMatchObject({ status: 'pending', retries: 0 });
});

test('a refused write is told, stays visible, and can be sent again', async () => {
  const { listenToNotices } = await import('@/shared/notices');
  const told: string[] = [];
  const stop = listenToNotices((event) => event.type === 'kind' && told.push(event.text));
  // This customer exists neither in the backend nor in the queue, so waiting can't help and the
  // insert is refused at the first replay.
  const row = { cliente_id: crypto.randomUUID(), data_programada: '2026-03-10' };
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: 'roteiros_visita', data: row }));
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 0, dead: 1 });
  expect(told.at(-1)).toBe('1 alteração não foi aceita pelo servidor');
  // A refused write no longer counts as waiting; it is listed separately until someone revives it.
  expect(await onDevice(writes.countQueuedMutations)).toBe(0);

  const [refused] = await onDevice(writes.listRefusedMutations);
  expect(refused?.lastError).toContain('foreign key');
  // Removes the cause of the refusal, so the same write succeeds once it is revived.
  await shop.db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social) values ($1, $2, '2', 'Novo')`,
    [row.cliente_id, shop.tenant.id],
  );
  await onDevice(writes.reviveRefusedMutations);
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 1 });
  stop();
});

const buildReading = (fields: object) => ({
  id: crypto.randomUUID(),
  tenant_id: shop.tenant.id,
  cliente_id: shop.ids.cliente,
  produto_id: shop.ids.produto,
  quantidade_estoque: 3,
  data_registro: new Date().toISOString(),
  synced: false,
  ...fields,
});

test('a reading of a shelf that the backend refuses stands among the refused writes', async () => {
  const shelves = await import('./stockChecks');
  const reading = buildReading({ produto_id: crypto.randomUUID() });
  await onDevice(() => shelves.saveStockCheck(reading));
  // A refused reading counts under `failed` and `refused` alike. It then moves to the list of
  // refused writes and is no longer counted as unsynced, so it isn't reported twice.
  expect(await onDevice(shelves.flushStockChecks)).toEqual({ sent: 0, failed: 1, refused: 1 });
  expect(await onDevice(writes.listRefusedMutations)).toMatchObject([{ data: { id: reading.id } }]);
  expect(await onDevice(shelves.countUnsyncedStockChecks)).toBe(0);
});

test('a reading of a shelf arrives before the one that corrects it', async () => {
  const shelves = await import('./stockChecks');
  // The device keeps them by their ids: the correction stands first there.
  const [first, second] = [crypto.randomUUID(), crypto.randomUUID()].sort();
  // The typed reading has the greater id but the earlier time, by five seconds. Sent by id, the
  // correction of 80 would arrive first and the mistaken 7 would stand as the latest.
  const typed = { id: second, quantidade_estoque: 7, data_registro: '2026-03-10T12:00:00.000Z' };
  const corrected = { id: first, quantidade_estoque: 80, data_registro: '2026-03-10T12:00:05.000Z' };
  for (const fields of [typed, corrected]) await onDevice(() => shelves.saveStockCheck(buildReading(fields)));
  expect(await onDevice(shelves.flushStockChecks)).toMatchObject({ sent: 2 });
  // Both may get the same moment here, so their places tell which came first.
  const { rows } = await shop.db.query(
    'select quantidade_estoque::float as count from stock_checks order by ctid',
  );
  // The query has no filter, so a reading that another test left in the backend would break this.
  expect(rows).toEqual([{ count: 7 }, { count: 80 }]);
});

test('a trade visit keeps what another device or window has added to it, and its end', async () => {
  const trade = await import('./tradeVisits');
  const id = crypto.randomUUID();
  const shelves = {
    here: crypto.randomUUID(),
    elsewhere: crypto.randomUUID(),
    otherWindow: crypto.randomUUID(),
    takenOut: crypto.randomUUID(),
  };
  const block = { id: crypto.randomUUID(), foto1_url: 'a.jpg' };
  // Each call saves the whole visit with the given shelves and flushes it. `lidos` names what this
  // form had read before, so a shelf listed there but absent from `rows` was taken out by the
  // user; one in neither is unknown to the form and must stay.
  const save = (...rows: string[]) =>
    onDevice(async () => {
      await trade.saveTradeVisitLocally({
        id,
        tenantId: shop.tenant.id,
        promotorId: shop.sellers[0].id,
        clienteId: shop.ids.cliente,
        dataVisita: '2026-03-10',
        visita: { checkin_hora: '08:00' },
        itens: [{ ...block, observacao: 'Nota', alterados: ['observacao'] }],
        rupturas: rows.map((row) => ({ id: row, produto_id: shop.ids.produto })),
        lidos: [shelves.takenOut],
      });
      return trade.flushTradeVisits();
    });
  expect(await save(shelves.takenOut)).toMatchObject({ sent: 1, failed: 0 });
  expect(await save(shelves.takenOut, shelves.otherWindow)).toMatchObject({ sent: 1, failed: 0 });
  // These three writes stand for another device: a new shelf, the end of the visit and a second
  // photo, none of which the next save mentions.
  await shop.db.query(
    'insert into trade_visita_rupturas (id, tenant_id, visita_id, produto_id) values ($1, $2, $3, $4)',
    [shelves.elsewhere, shop.tenant.id, id, shop.ids.produto],
  );
  await shop.db.query("update visitas set checkout_hora = '09:00' where id = $1", [id]);
  await shop.db.query("update trade_visita_itens set foto2_url = 'b.jpg' where id = $1", [block.id]);

  // `takenOut` is in `lidos` and now missing, so it goes. `otherWindow` and `elsewhere` are not in
  // `lidos`, so they survive beside `here`.
  expect(await save(shelves.here)).toMatchObject({ sent: 1, failed: 0 });
  const { rows } = await shop.db.query(
    `select v.checkout_hora, array_agg(r.id order by r.id) as shelves
     from visitas v join trade_visita_rupturas r on r.visita_id = v.id where v.id = $1 group by v.id`,
    [id],
  );
  const { takenOut: _, ...kept } = shelves;
  // Sorting the ids as text matches the database's order, since these are lowercase and of one
  // length. The checkout stays because the save carries just the check-in.
  expect(rows).toEqual([{ checkout_hora: '09:00', shelves: Object.values(kept).sort() }]);
  const blocks = await shop.db.query(
    'select foto1_url, foto2_url, observacao from trade_visita_itens where visita_id = $1',
    [id],
  );
  // `alterados` names the note alone, so the later save must not empty the photo added elsewhere.
  expect(blocks.rows).toEqual([{ foto1_url: 'a.jpg', foto2_url: 'b.jpg', observacao: 'Nota' }]);
});

test('what a closed app left half sent, and what failed, has a time for its next attempt', async () => {
  const { nextAttemptAt } = await import('./nextAttempt');
  expect(await nextAttemptAt()).toBeNull();
  const order = buildOrder();
  await onDevice(() => orders.enqueueOrder(order));
  // A fresh order can go at once and needs no appointed time.
  expect(await nextAttemptAt()).toBeNull();
  await orders.claimOutboxOrder(order.id);
  // A claim lapses after two minutes, in case the app closed in the middle of sending.
  expect(await nextAttemptAt()).toBe(Date.now() + 2 * 60_000);
  await orders.updateOutboxOrder(order.id, { status: 'error', nextAttemptAt: Date.now() + 10_000 });
  expect(await nextAttemptAt()).toBe(Date.now() + 10_000);
});

test('on a full device the saved copies of reads make room for an order', async () => {
  // Taken before the spies go in, so that they can still call the real methods.
  const { add, clear } = IDBObjectStore.prototype;
  let isFull = true;
  const clearing = vi.spyOn(IDBObjectStore.prototype, 'clear').mockImplementation(function (
    this: IDBObjectStore,
  ) {
    if (this.name === 'queryCache') isFull = false;
    return clear.call(this);
  });
  const adding = vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementation(function (
    this: IDBObjectStore,
    ...row
  ) {
    // Adding fails until the saved reads are cleared. The outbox therefore has to catch the error,
    // clear `queryCache` and add the order again.
    if (isFull) throw new DOMException('', 'QuotaExceededError');
    return add.apply(this, row);
  });

  const order = buildOrder();
  expect(await onDevice(() => orders.enqueueOrder(order))).toBe('created');
  expect(await stored(order.id)).toMatchObject({ status: 'pending' });

  // With the real `clear` back, clearing no longer frees anything, so this order must fail aloud
  // instead of seeming saved.
  clearing.mockRestore();
  isFull = true;
  await expect(onDevice(() => orders.enqueueOrder(buildOrder()))).rejects.toThrow('cheio');
  adding.mockRestore();
});

const visits = 'roteiros_visita';
const visitRow = (fields: Record<string, unknown> = {}) => ({
  id: crypto.randomUUID(),
  cliente_id: shop.ids.cliente,
  data_programada: '2026-03-10',
  ...fields,
});

test('a change goes out after its row, also when the clock was set back between them', async () => {
  const row = visitRow();
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: visits, data: row }));
  const now = Date.now();
  // The change now carries a time one hour before that of its row. Sorted by time alone it would
  // go first and find no row to change.
  vi.setSystemTime(now - 3_600_000);
  const data = { id: row.id, status: 'cancelada' };
  await onDevice(() => writes.enqueueMutation({ type: 'update', table: visits, data }));
  vi.setSystemTime(now);
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 2 });
  expect(await statusOfVisit(row.id)).toBe('cancelada');
});

test('a row is not refused for another one that still waits on the device', async () => {
  const cliente = { id: crypto.randomUUID(), tenant_id: shop.tenant.id, codigo: 'N1', razao_social: 'Novo' };
  const row = visitRow({ cliente_id: cliente.id });
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: 'clientes', data: cliente }));
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: visits, data: row }));
  setTrouble({ network: ['server-down'], kills: [] });
  // The visit counts as failed, not dead: the customer it points to is still waiting in the queue,
  // so its missing reference is expected to heal.
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 2, dead: 0 });
  vi.advanceTimersByTime(10_000);
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 2 });
});

test('changes wait for a refused row, and a refused change undoes no newer one', async () => {
  const row = visitRow({ cliente_id: crypto.randomUUID() });
  const change = (fields: object) =>
    onDevice(() =>
      writes.enqueueMutation({ type: 'update', table: visits, data: { id: row.id, ...fields } }),
    );
  await onDevice(() => writes.enqueueMutation({ type: 'insert', table: visits, data: row }));
  await change({ status: 'cancelada' });
  // The change isn't counted anywhere: it waits for its row without being tried, and the second
  // replay has nothing to do.
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 0, dead: 1 });
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 0, dead: 0 });
  await shop.db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social) values ($1, $2, 'N2', 'Novo')`,
    [row.cliente_id, shop.tenant.id],
  );
  await onDevice(writes.reviveRefusedMutations);
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 2 });
  expect(await statusOfVisit(row.id)).toBe('cancelada');

  // Refused for its malformed id, this change keeps its old status `programada`. The newer change
  // below sets the same columns.
  await change({ status: 'programada', cliente_id: 'sem-cadastro' });
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ dead: 1 });
  await change({ status: 'realizada', cliente_id: shop.ids.cliente });
  expect(await onDevice(writes.replayMutationQueue)).toMatchObject({ synced: 1 });
  // The revived change is older than what has been written since. It must leave the queue without
  // putting `programada` back over `realizada`.
  await onDevice(writes.reviveRefusedMutations);
  await onDevice(writes.replayMutationQueue);
  expect(await onDevice(writes.listRefusedMutations)).toEqual([]);
  expect(await statusOfVisit(row.id)).toBe('realizada');
});

test('an order is saved at once without signal, also when the session must be renewed', async () => {
  const session = JSON.parse(localStorage.getItem(SESSION_KEY)!);
  // An expiry long past forces a renewal before any request, and the line is cut for up to twenty
  // tries.
  localStorage.setItem(SESSION_KEY, JSON.stringify({ ...session, expires_at: 1 }));
  setTrouble({ network: Array(20).fill('cut-before'), kills: [] });
  const before = Date.now();
  expect(await onDevice(() => orders.enqueueOrder(buildOrder()))).toBe('created');
  expect(await onDevice(orders.countPendingOutboxOrders)).toBe(1);
  // A wait for the renewal, its time limit or a pause between tries would move this clock far
  // beyond 100 ms.
  expect(Date.now() - before).toBeLessThan(100);
});

test('a change to a visit that the office deleted is refused and shown, not counted as sent', async () => {
  const id = await planVisit();
  await onDevice(() =>
    writes.enqueueMutation({ type: 'update', table: 'roteiros_visita', data: { id, status: 'realizada' } }),
  );
  // The update now matches no row, which the backend doesn't report as an error; the replay must
  // notice that nothing was changed.
  await shop.db.query('delete from roteiros_visita where id = $1', [id]);
  expect(await onDevice(writes.replayMutationQueue)).toEqual({ synced: 0, failed: 0, dead: 1 });
  expect(await onDevice(writes.listRefusedMutations)).toMatchObject([{ data: { id } }]);
});
