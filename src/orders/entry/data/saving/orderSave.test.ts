/*
 * Saves and changes orders against a test backend, with an IndexedDB in memory for the outbox, and
 * checks what ends up stored, queued or refused. One company with a seller, a customer and a
 * product is set up once, and the tests share it; orders, FLEX movements and queued orders are
 * cleared after each test. An input comes from order(), its key from memoryFor or editMemoryFor,
 * and save() hands both to createOrder. Network trouble is made by replacing the global fetch, so
 * a test that does this has to put the old one back before the next one runs.
 */
import { asVendedorId, newId } from '@/shared/ids';
import 'fake-indexeddb/auto';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { setConnectionOverride } from '@/offline/connection/monitor';
import { deleteOutboxOrder, flushOrderOutbox } from '@/offline/outbox/orderOutbox';
import { listAllOutboxOrders } from '@/offline/outbox/orderStore';
import { saveOfflineContext } from '@/offline/store/offlineContext';
import { MemoryStorage } from '@/offline/testing/freshDevice';
import { listenToNotices } from '@/shared/notices';
import { openForm } from '../../rules/fixture';
import { type CreateOrderInput, orderInput } from '../../rules/saving/orderInput';
import { editMemoryFor, memoryFor, type SaveMemory } from '../../rules/saving/saveMemory';
import { fetchOrderPaid } from '../flexBudget';
import { createOrder } from './createOrder';
import { isChangedMeanwhile, readVersion, updateOrder } from './updateOrder';

vi.stubGlobal('localStorage', new MemoryStorage());

let company: Awaited<ReturnType<typeof openTestBackend>>;
let userId: string;
const ids = {
  cliente: crypto.randomUUID(),
  vendedor: crypto.randomUUID(),
  produto: crypto.randomUUID(),
  visita: crypto.randomUUID(),
};
/**
 * Collects the text of each notice for the whole run. The listener keeps hold of this very array,
 * so it is emptied in place before a test and not replaced.
 */
const told: string[] = [];
listenToNotices((event) => event.type === 'kind' && told.push(event.text));

beforeAll(async () => {
  company = await openTestBackend();
  userId = await company.addMember('ana@exemplo.com.br');
  const { db, tenantId } = company;
  // The seller goes in before the customer, whose row names him, and the row that links the two
  // comes last.
  await db.query(
    `insert into vendedores (id, tenant_id, codigo, nome, user_id) values ($1, $2, '1', 'Ana', $3)`,
    [ids.vendedor, tenantId, userId],
  );
  await db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social, vendedor_id, uf) values ($1, $2, '1', 'Bar', $3, 'SP')`,
    [ids.cliente, tenantId, ids.vendedor],
  );
  await db.query(`insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values ($1, $2, $3)`, [
    tenantId,
    ids.cliente,
    ids.vendedor,
  ]);
  await db.query(
    `insert into produtos (id, tenant_id, codigo, nome, preco_base) values ($1, $2, 'A', 'Café', 10)`,
    [ids.produto, tenantId],
  );
  // Signing in needs the member added above; from here on the shared client acts as Ana.
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com.br', password: company.password });
  saveOfflineContext(userId, { tenantId });
});
afterAll(() => company.close());
beforeEach(() => {
  told.length = 0;
});
afterEach(async () => {
  // What still waits would be sent to a backend that is closed by then.
  for (const { id } of await listAllOutboxOrders()) await deleteOutboxOrder(id);
  // A movement can name an order, so the movements are deleted before the orders.
  await company.db.query('delete from flex_transaction');
  await company.db.query('delete from pedidos');
});

/** An order as the form hands it over, for rows that the backend knows. */
function order(changes: Partial<CreateOrderInput> = {}, discount = 0): CreateOrderInput {
  // The form is filled with the fixture's product, three units of it, and only the finished input
  // gets the ids of the seeded rows. The changes are spread last and win over everything set here.
  const form = openForm();
  form.add('a', 3);
  form.send({ type: 'discountEntered', lineId: form.line('a').id, percent: discount });
  const input = orderInput(form.draft);
  return {
    ...input,
    items: input.items.map((line) => ({ ...line, productId: ids.produto })),
    clientId: ids.cliente,
    vendedorIdOverride: asVendedorId(ids.vendedor),
    paymentConditionId: '',
    paymentMethodId: '',
    priceTableId: '',
    filialId: undefined,
    operacaoId: undefined,
    ...changes,
  };
}

const save = (input: CreateOrderInput, memory: SaveMemory, isOnline = true) =>
  createOrder(input, { userId, tenantId: company.tenantId, isOnline, memory });
/**
 * Oldest first, so that a test can tell the orders apart by their place.
 */
const stored = async () =>
  (await company.db.query<Record<string, unknown>>('select * from pedidos order by created_at')).rows;

/** The backend does what it is asked, and its answer never arrives. */
function loseAnswers(procedure: string): () => void {
  // The fetch of the moment is kept for two uses: the replacement sends every request through it,
  // and the returned function puts it back. The answer is awaited before the error is thrown, so
  // the backend has finished its work by then. The TypeError is what a browser's fetch throws when
  // the network fails.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await fetch(...request);
    if (String(request[0]).includes(procedure)) throw new TypeError('Failed to fetch');
    return answer;
  });
  return () => void vi.stubGlobal('fetch', fetch);
}

test('an order whose answer was lost is sent again and stays one order', async () => {
  const input = order();
  const memory = memoryFor(null, input);
  const restore = loseAnswers('create_pedido');
  // The backend has stored the order, yet the caller sees a network error and puts the order in
  // the queue under its local id.
  const queued = await save(input, memory);
  restore();

  expect(queued).toMatchObject({ id: memory.localId, isLocal: true });
  expect(told).toEqual(['Sem conexão estável — pedido salvo na fila']);
  expect(await stored()).toHaveLength(1);
  // The queue sends the order a second time and counts it as sent, while the number of rows stays
  // at one: the repeated key is recognised.
  expect(await flushOrderOutbox()).toMatchObject({ sent: 1, failed: 0 });
  expect(await stored()).toHaveLength(1);
  // Unchanged input keeps its key, and a new save under a key already used is refused.
  await expect(save(input, memoryFor(memory, input))).rejects.toThrow('idempotency');
});

test('a save that still waits is queued as soon as the monitor says offline', async () => {
  const { fetch } = globalThis;
  const asked = new Promise<void>((resolve) => {
    vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => {
      if (!String(request[0]).includes('create_pedido')) return fetch(...request);
      resolve();
      // This promise settles only when the request is aborted. If going offline did not abort it,
      // the save would hang and the test would time out.
      return new Promise((_, reject) => {
        request[1]?.signal?.addEventListener('abort', () => reject(new TypeError('aborted')));
      });
    });
  });
  const input = order();
  const saving = save(input, memoryFor(null, input));
  // The monitor may switch only once the request is under way; earlier, the order could be queued
  // without ever having been sent.
  await asked;
  setConnectionOverride('offline');
  expect(await saving).toMatchObject({ isLocal: true, vendedor_id: ids.vendedor });
  setConnectionOverride('online');
  vi.stubGlobal('fetch', fetch);
});

test('without a network the order waits once, however often it is saved', async () => {
  const input = order({ roteiroId: ids.visita });
  const memory = memoryFor(null, input);
  await save(input, memory, false);
  await save(input, memoryFor(memory, input), false);
  const waiting = (await listAllOutboxOrders()).filter(({ id }) => id === memory.localId);
  expect(waiting).toMatchObject([
    { idempotencyKey: memory.key, roteiroUpdate: { id: ids.visita, latitude: null } },
  ]);
  // Changed content gets a new key, otherwise the backend would take the changed order for a
  // repeat of the first.
  expect(memoryFor(memory, { ...input, totalValue: 1 }).key).not.toBe(memory.key);
});

test('an order for a customer registered without a network stays with whoever takes it', async () => {
  const vendedor = { id: asVendedorId(ids.vendedor), nome: 'Ana', codigo: '1', cargo: null, ativo: true };
  saveOfflineContext(userId, { vendedor });
  // The backend has no such customer and the form names no seller, so the seller can only come
  // from the saved context.
  const input = order({ clientId: crypto.randomUUID(), vendedorIdOverride: undefined });
  const queued = await save(input, memoryFor(null, input), false);
  expect(queued.vendedor_id).toBe(ids.vendedor);
});

test('the month has to carry what an order spends, also when it is changed later', async () => {
  await company.db.query(
    `insert into flex_settings (tenant_id, flex_enabled, flex_margin_percent, flex_exclude_items_with_commercial_policy)
     values ($1, true, 5, false)`,
    [company.tenantId],
  );
  const cheap = order({}, 10);
  // An order that the budget cannot carry is not refused: it is stored as a draft, with FLEX among
  // its reasons for waiting.
  const short = { status: 'draft', motivos_espera: [expect.stringContaining('FLEX')] };
  expect(await save(cheap, memoryFor(null, cheap))).toMatchObject(short);

  // Half a real of use for each of three units: 95 % is still free.
  const fair = order({}, 5);
  // At 5 % off, the price of 9.50 is just what the margin leaves free, so nothing is spent. At 10
  // % the price is 9.00, which spends 3 × 0.50 = 1.50, and the budget is still empty.
  const placed = await save(fair, memoryFor(null, fair));
  expect(placed.status).toBe('pending');
  expect(await updateOrder({ ...order({}, 10), orderId: placed.id }, { key: newId() })).toMatchObject(short);
  expect((await stored()).map(({ status }) => status)).toEqual(['draft', 'draft']);

  // Credits 2.00 to the customer without naming an order. The two drafts must hold none of it, or
  // the 1.50 of the next order would not fit.
  await company.db.query(`select process_flex_transaction($1, $2, null, null, 'ADJUSTMENT', 0, 0, 0, 0, 2)`, [
    company.tenantId,
    ids.cliente,
  ]);
  const carried = await save(cheap, memoryFor(null, cheap));
  // The two reais hold one such order; changed, it may spend its own share again.
  expect(carried.status).toBe('pending');
  expect(await fetchOrderPaid(carried.id, asVendedorId(ids.vendedor))).toEqual({
    givenBack: 1.5,
    paidEarlier: 0,
    paidEarlierBeyond: 0,
  });
  // The clean-up after each test leaves the settings alone, so FLEX is switched off here for the
  // tests that follow.
  await company.db.query('delete from flex_settings');
});

test('an order that somebody saved since it was opened is not replaced unasked, nor is his own work taken for it', async () => {
  const input = order();
  const { id } = await save(input, memoryFor(null, input));
  // Every edit up to the refused one carries this version, although the order has moved on since.
  const version = await readVersion(id);
  const edit = { ...input, orderId: id, version };
  const first = editMemoryFor(null, { ...edit, purchaseOrder: 'OC-7' });
  const restore = loseAnswers('update_pedido');
  // A change whose answer is lost is not queued like a new order; the caller gets the error and
  // has to repeat it.
  await expect(updateOrder({ ...edit, purchaseOrder: 'OC-7' }, first)).rejects.toThrow();
  restore();
  // The same once more, and then changed further.
  await updateOrder({ ...edit, purchaseOrder: 'OC-7' }, first);
  const more = { ...edit, purchaseOrder: 'OC-8' };
  // The version is out of date by now, but the memory carries on from the first edit, so the
  // backend sees that the save in between was the user's own.
  await updateOrder(more, editMemoryFor(first, more));

  // The same old version under an unrelated key counts as somebody else's edit and is refused, and
  // OC-8 stays.
  const refused = await updateOrder(edit, { key: newId() }).catch((error: unknown) => error);
  expect(isChangedMeanwhile(refused)).toBe(true);
  expect((await stored())[0]!.ordem_compra).toBe('OC-8');
  await updateOrder({ ...edit, version: await readVersion(id) }, { key: newId() });
  expect((await stored())[0]!.ordem_compra).toBeNull();
});

test('a look-up that never answers holds the order back for a few seconds only', async () => {
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) =>
    String(request[0]).includes('get_vendedor_responsavel') ? new Promise(() => {}) : fetch(...request),
  );
  // Set before the save starts, so that the look-up's time limit runs on the fake clock. Only
  // these two functions are faked; the backend needs the rest to be real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const input = order();
  const saving = save(input, memoryFor(null, input));
  // Five seconds go well past the 2.5 that a look-up may take. The save then goes on with the
  // seller whom the form names.
  await vi.advanceTimersByTimeAsync(5_000);
  vi.useRealTimers();
  expect((await saving).vendedor_id).toBe(ids.vendedor);
  vi.stubGlobal('fetch', fetch);
});

test('a failed look-up leaves the order with its salesperson', async () => {
  // The look-up fails at once here instead of running out of time; both ways end in the same
  // fallback.
  const restore = loseAnswers('get_vendedor_responsavel');
  const input = order();
  const placed = await save(input, memoryFor(null, input));
  restore();
  expect(placed.vendedor_id).toBe(ids.vendedor);
});
