/*
 * Tests how orders are sent to an ERP, by the timed run and by hand, on a test backend with a real
 * database. `fetch` is replaced so that calls to the ERP's address are answered by the state in
 * `erp`, while the others reach the backend. A typical test takes an order, sets a mishap for one
 * of its pieces, sends, and compares the order's status, the log and what `erp` received and
 * holds. Company, customer, product and logins are shared; orders, logs and the ERP's state are
 * cleared before each test. Settings are not, so a test that depends on them calls `setUp` itself.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { importBackup } from '@/admin/backup/data/importBackup';
import { readBackup } from '@/admin/backup/rules/backupFile';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { backendUrl } from '@/backend/env';
import { openTestBackend } from '@/backend/testBackend';
import type { Update } from '@/backend/types';
import { fetchExportableOrders } from '@/orders/backoffice/erp/data/exportableOrders';
import { rowsAs } from '../server/database';
import { openImport } from './shared/importRecords';

let company: Awaited<ReturnType<typeof openTestBackend>>;
let clienteId: string;
let produtoId: string;
let sellerLogin: string;
const rows = async (sql: string, values: unknown[] = []) =>
  (await company.db.query<Record<string, unknown>>(sql, values)).rows;

/**
 * An order travels as a header followed by one piece for each line. Only lines have a `sequencia`,
 * counted from 1.
 */
type Piece = { id: string; sequencia?: number; produto?: string; preco?: number; totalpedido?: number };
/** Happens once, in place of the ERP's usual work; `take` stores the piece. */
type Mishap = (take: () => void) => Response | Promise<Response>;

/** What the ERP was sent, and what it holds. It refuses ids that it knows. */
const erp = {
  url: `${backendUrl}/functions/v1/erp`,
  status: 200,
  received: [] as string[],
  held: [] as Piece[],
  /** By the line's number; the header is 0. */
  mishaps: new Map<number, Mishap>(),
};
const answerWith = (status: number, body = '{}') => new Response(body, { status });

beforeAll(async () => {
  company = await openTestBackend();
  // Kept before the stub takes its place, or the stub would call itself for the backend's
  // requests.
  const backendFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    // The ERP's address lies under the backend's own, so the whole prefix has to be compared, not
    // just the host.
    if (!String(input).startsWith(erp.url)) return backendFetch(input, init);
    const piece = JSON.parse(String(init?.body)) as Piece;
    erp.received.push(`${String(input).slice(erp.url.length)} ${piece.id}`);
    // Removed before it is used, so a repeated piece meets the usual ERP. A mishap goes before
    // both the check for known ids and `erp.status`.
    const mishap = erp.mishaps.get(piece.sequencia ?? 0);
    erp.mishaps.delete(piece.sequencia ?? 0);
    if (mishap) return mishap(() => erp.held.push(piece));
    // A piece sent twice gets a conflict and isn't held twice, so a needless repetition shows in
    // `received` but not in `held`.
    if (erp.held.some(({ id }) => id === piece.id)) return answerWith(409);
    if (erp.status === 200) erp.held.push(piece);
    return answerWith(erp.status);
  });
  sellerLogin = await company.addMember('bia@x.com');
  const [product] = await rows(
    `insert into produtos (tenant_id, codigo, nome, preco_base, estoque_disponivel)
     values ($1, '1001', 'Arroz', 9, 1000) returning id`,
    [company.tenantId],
  );
  produtoId = product!.id as string;
  await company.addMember('ana@x.com', { isAdmin: true });
  const [customer] = await rows(
    `insert into clientes (tenant_id, codigo, razao_social) values ($1, '1', 'Mercearia') returning id`,
    [company.tenantId],
  );
  clienteId = customer!.id as string;
});
afterAll(() => company.close());

beforeEach(async () => {
  erp.received = [];
  erp.held = [];
  erp.mishaps.clear();
  erp.status = 200;
  // `envios_erp` remembers when a company's orders last went out; left in place, it would shift
  // the times of the next test.
  await company.db.exec('delete from pedidos; delete from erp_export_log; delete from private.envios_erp');
});

/**
 * The row of an earlier test is overwritten in full, and what isn't given goes back to its
 * default: no delay, no times of day, sent automatically.
 */
const setUp = (settings: Record<string, unknown>) =>
  rows(
    `insert into empresa_configuracoes as c (tenant_id, erp_api_url, erp_envio_automatico, erp_envio_intervalo_min, erp_envio_horarios)
     values ($1, $2, $5, $3, $4)
     on conflict (tenant_id) do update set (erp_api_url, erp_envio_automatico, erp_envio_intervalo_min, erp_envio_horarios)
       = (excluded.erp_api_url, excluded.erp_envio_automatico, excluded.erp_envio_intervalo_min, excluded.erp_envio_horarios)`,
    [company.tenantId, erp.url, settings.delay ?? 0, JSON.stringify(settings.times ?? []), !settings.byHand],
  );

async function takeOrder(minutesAgo: number, lines = 1): Promise<string> {
  // Both the creation and the order date are put back by `minutesAgo`, since the delay is measured
  // by an order's age.
  const [order] = await rows(
    `insert into pedidos (tenant_id, cliente_id, digitado_por_user_id, status, data_entrega, created_at, data_pedido)
     select $1, $2, $4, 'pending', current_date, at, at from (select now() - $3 * interval '1 minute' as at) typed returning id`,
    [company.tenantId, clienteId, minutesAgo, sellerLogin],
  );
  // Each line is one unit at 9, so an order of three lines comes to 27.
  await rows(
    `insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, preco_unitario, valor_total)
     select $1, $2, $3, 1, 9, 9 from generate_series(1, $4::int)`,
    [company.tenantId, order!.id, produtoId, lines],
  );
  return order!.id as string;
}

/**
 * The answer only counts companies and doesn't wait for the sending, so tests poll for its
 * effects.
 */
const run = () =>
  fetch(`${backendUrl}/functions/v1/run-erp-exports`, {
    method: 'POST',
    headers: { apikey: company.serviceRoleKey, authorization: `Bearer ${company.serviceRoleKey}` },
  }).then((answer) => answer.json());

const signIn = (email: string) => supabase.auth.signInWithPassword({ email, password: company.password });
/**
 * The range of dates is wide enough to leave the choice to the other rules of the list.
 */
const listed = async () => (await fetchExportableOrders('2020-01-01', '2099-12-31')).map(({ id }) => id);

const statusOf = async (id: string) =>
  (await rows('select status from pedidos where id = $1', [id]))[0]!.status;

test('an order that is old enough is sent once, though two processes see it', async () => {
  await setUp({ delay: 30 });
  // One lies just beyond the delay of 30 minutes, the other well within it.
  const [old, young] = [await takeOrder(31), await takeOrder(5)];
  await Promise.all([run(), run()]);
  await expect.poll(() => statusOf(old)).toBe('sent_to_erp');
  await run();
  expect(await statusOf(young)).toBe('pending');
  // One header and one line; had both processes sent the order, there would be more.
  expect(erp.received).toHaveLength(2);
  expect(erp.received[0]).toBe(`/pedido ${old}`);
  expect(await rows('select success, executed_mode from erp_export_log')).toEqual([
    { success: true, executed_mode: 'automatico' },
  ]);
});

test('with times of day it waits for the next one, and makes up for one that was missed', async () => {
  await setUp({ times: ['00:00'] });
  const order = await takeOrder(5);
  expect(await run()).toEqual({ companies: 0 });
  // Any 25 hours contain a midnight, so a time was missed whatever the hour at which the test
  // runs.
  await rows(`update private.envios_erp set ultimo = now() - interval '25 hours'`);
  expect(await run()).toEqual({ companies: 1 });
  await expect.poll(() => statusOf(order)).toBe('sent_to_erp');
});

test('a refusal is logged, told to the administrators, and not repeated at every run', async () => {
  await setUp({});
  const order = await takeOrder(5);
  // Unlike a mishap this holds for every piece until it is set back.
  erp.status = 500;
  await run();
  const told = () => rows(`select titulo, mensagem from notificacoes`);
  await expect.poll(told).toEqual([
    {
      titulo: '1 pedido não chegou ao ERP',
      mensagem: 'O ERP recusou o pedido. Veja o histórico em Exportação ERP.',
    },
  ]);
  // The failed order rests for a while. The wait is measured by the log's `executed_at`, so ageing
  // the entry below makes the order due again.
  expect(await run()).toEqual({ companies: 0 });
  erp.status = 200;
  await rows(`update erp_export_log set executed_at = now() - interval '2 hours'`);
  await run();
  await expect.poll(() => statusOf(order)).toBe('sent_to_erp');
});

test('what came from the ERP goes back neither by itself nor by the list', async () => {
  await setUp({});
  const [typed, numbered, invoiced] = [await takeOrder(5), await takeOrder(5), await takeOrder(5)];
  await rows(`update pedidos set numero_pedido_erp = '', situacao_codigo = 0 where id = $1`, [typed]);
  // An ERP number alone, or the code 272 alone, is enough to keep an order back; the code 0 on the
  // first one is not.
  await rows(`update pedidos set numero_pedido_erp = '70001' where id = $1`, [numbered]);
  await rows('update pedidos set situacao_codigo = 272 where id = $1', [invoiced]);
  const asService = rowsAs(company.db, {}, 'service_role');
  const asPerson = (sub: string) => rowsAs(company.db, { sub }, 'authenticated');
  const importer = await openImport(
    { asService, asPerson },
    {
      tenantId: company.tenantId,
      table: 'pedidos',
      fields: [{ source: 'n', target: 'numero' }],
      keys: ['numero'],
    },
  );
  // The import gives nothing but `numero`, no ERP number and no code, and the order is still left
  // out below.
  expect(await importer.write([{ n: '70002' }])).toMatchObject({ inserted: 1 });
  await signIn('ana@x.com');
  expect(await listed()).toEqual([typed]);
  // The list for people and the choice of the timed run are separate queries, and have to agree.
  expect(await rows(`select pedidos::text[] from private.begin_erp_exports('{}')`)).toEqual([
    { pedidos: [typed] },
  ]);
});

test('an order that a backup brings back beside a stored one is not taken for an import', async () => {
  const ids = [await takeOrder(5), crypto.randomUUID()];
  await signIn('ana@x.com');
  // The backup holds both orders, but only the first is in the database: one meets a stored row,
  // the other is new.
  const pedidos = ids.map((id, place) => ({ id, numero: `PED-90000${place}`, cliente_id: clienteId }));
  const entries = readBackup(JSON.stringify({ pedidos }))!;
  await importBackup({ entries, chosen: ['pedidos'], onProgress: () => {} });
  expect((await listed()).sort()).toEqual(ids.sort());
});

/**
 * Signs in as the administrator, who stays signed in afterwards. Null means that the order was
 * sent.
 */
async function sendByHand(id: string) {
  await signIn('ana@x.com');
  const { results } = await callFunction<{ results: { error: string | null }[] }>('export-erp-mobiletec', {
    pedido_ids: [id],
  });
  return results[0]!.error;
}

async function orderByHand() {
  // Automatic sending is off, so a later `run` has no reason of its own to pick the order up.
  // Three lines make four pieces, numbered 0 to 3.
  await setUp({ byHand: true });
  return takeOrder(5, 3);
}

/** What its salesperson is told; nothing where it is saved. */
async function edit(id: string) {
  await signIn('bia@x.com');
  const { error } = await supabase.rpc('update_pedido_com_itens', {
    p_pedido_id: id,
    p_pedido: { cliente_id: clienteId, valor_total: 54, data_entrega: '2099-01-01' },
    p_itens: [{ produto_id: produtoId, quantidade: 6, preco_unitario: 9, valor_total: 54 }],
  });
  return error?.message;
}
/**
 * Acts as whoever signed in last: the administrator after `sendByHand`, the salesperson after
 * `edit`.
 */
const change = async (id: string, columns: Update<'pedidos'>) =>
  (await supabase.from('pedidos').update(columns).eq('id', id)).error?.message;

const BEGUN = 'já começou a ser enviado ao ERP';
const sentAt = async (id: string) =>
  (await rows('select enviado_erp_em from pedidos where id = $1', [id]))[0]!.enviado_erp_em;
const history = async () =>
  (await rows('select error from erp_export_log order by executed_at')).map(({ error }) => error);

async function expectOnceAndWhole(id: string) {
  await expect.poll(() => statusOf(id), { timeout: 10_000 }).toBe('sent_to_erp');
  // The order of the pieces counts too: the header first, then each line once.
  expect(erp.held.map(({ sequencia }) => sequencia ?? 0)).toEqual([0, 1, 2, 3]);
  // Only the piece at which it broke off is posted again.
  expect(erp.received).toHaveLength(5);
  expect(await listed()).toEqual([]);
}

/**
 * The ERP stores the piece and the sender still learns of a failure, so the next attempt meets a
 * conflict over something that did arrive.
 */
const afterTaking =
  (mishap: Mishap): Mishap =>
  (take) => {
    take();
    return mishap(take);
  };
const fails: Mishap = () => answerWith(500);
const losesTheLine: Mishap = () => Promise.reject(new Error('socket hang up'));
/**
 * Crosses each mishap with the four pieces, so three mishaps make twelve cases.
 */
const atEachPiece = (mishaps: Record<string, Mishap>) =>
  Object.entries(mishaps).flatMap(([name, mishap]) => [0, 1, 2, 3].map((place) => ({ name, mishap, place })));

test.each(
  atEachPiece({
    'a failure': fails,
    'a failure after storing': afterTaking(fails),
    'a lost answer': afterTaking(losesTheLine),
  }),
)('after $name at piece $place the order arrives once and whole', async ({ mishap, place }) => {
  const order = await orderByHand();
  erp.mishaps.set(place, mishap);
  const error = await sendByHand(order);
  // A mishap at piece 2 leaves the header and 1 of 3 lines confirmed. At the header nothing is
  // confirmed, so no part is named.
  if (place > 0) expect(error).toContain(`Enviado em parte (cabeçalho e ${place - 1} de 3 itens)`);
  expect(await sentAt(order)).toBeNull();
  expect(await listed()).toEqual([order]);
  await sendByHand(order);
  await expectOnceAndWhole(order);
  // Each attempt has its own entry: the first with the error that was shown, the second without
  // one.
  expect(await history()).toEqual([error, null]);
});

/**
 * An answer that never comes leaves the sending hanging, as a server that stopped midway would.
 */
const stops: Mishap = () => new Promise(() => {});

test.each(atEachPiece({ before: stops, after: afterTaking(stops) }))(
  'a stop $name the ERP takes piece $place: the sending goes on by itself',
  async ({ mishap, place }) => {
    const order = await orderByHand();
    erp.mishaps.set(place, mishap);
    // Not awaited, because the ERP's silence would hold up the test as well.
    void sendByHand(order);
    await expect.poll(() => erp.received, { timeout: 10_000 }).toHaveLength(place + 1);
    expect(await sentAt(order)).toBeNull();
    // The entry is there although the sending hasn't ended, so a real stop would leave a trace in
    // the history too.
    expect(await history()).toEqual([
      expect.stringMatching(place > 0 ? /^Enviado em parte/ : /não terminou/),
    ]);
    expect(await sendByHand(order)).toContain('já está sendo enviado');
    expect(await run()).toEqual({ companies: 0 });
    // As long as `viva_ate` lies ahead, the sending counts as alive and others are turned away.
    // Putting it in the past lets a run take over, and of two at once only one may.
    await rows(`update private.remessas_erp set viva_ate = now() - interval '1 second'`);
    await Promise.all([run(), run()]);
    await expectOnceAndWhole(order);
  },
);

// Status 200 isn't proof enough, as the last two cases show: the body has to fit as well. The
// conflict comes from an ERP that holds nothing of this order.
test.each<[string, Mishap]>([
  ['a failure', fails],
  ['a conflict over something else', () => answerWith(409)],
  ['a redirect', () => new Response(null, { status: 301, headers: { location: 'outro' } })],
  ['a web page', () => answerWith(200, '<!doctype html><title>Entrar</title>')],
  ['an answer that says it failed', () => answerWith(200, '{"success":false}')],
])('%s is no delivery, and an order of which nothing arrived stays editable', async (_name, mishap) => {
  const order = await orderByHand();
  erp.mishaps.set(0, mishap);
  expect(await sendByHand(order)).toEqual(expect.any(String));
  // After a header that wasn't accepted no line is sent.
  expect(erp.received).toHaveLength(1);
  expect(await edit(order)).toBeUndefined();
});

test('a header that the ERP stored before an edit is not taken for the edited order', async () => {
  const order = await orderByHand();
  erp.mishaps.set(0, afterTaking(fails));
  await sendByHand(order);
  await edit(order);
  // The ERP knows the header's id and answers with a conflict. Since the order has changed, that
  // no longer proves the stored header is this one, and trying again doesn't alter it.
  expect(await sendByHand(order)).toBe('O ERP recusou o pedido');
  expect(await sendByHand(order)).toBe('O ERP recusou o pedido');
  expect(erp.held).toHaveLength(1);
});

test.each([
  ['has', 2, fails],
  ['may have', 0, losesTheLine],
])('an order of which the ERP %s a part stays as it is', async (_name, place, mishap) => {
  const order = await orderByHand();
  erp.mishaps.set(place, mishap);
  await sendByHand(order);
  expect(await change(order, { status: 'draft' })).toContain(BEGUN);
  expect(await edit(order)).toContain(BEGUN);
  // Tries to take the mark of the sending away by hand; the changes after it must be refused all
  // the same.
  await change(order, { envio_erp_desde: null });
  for (const columns of [{ status: 'cancelled' }, { status: 'draft' }, { ordem_compra: '7' }])
    expect(await change(order, columns)).toContain(BEGUN);
});

// The 502 leaves open whether the header arrived. A 422 after it settles that it didn't, so the
// edit is saved; 401 and 404 settle nothing, and the order stays closed.
test.each([
  [422, undefined],
  [401, expect.stringContaining(BEGUN)],
  [404, expect.stringContaining(BEGUN)],
])('of an order that may have arrived, a later %i says whether it can be corrected', async (status, told) => {
  const order = await orderByHand();
  for (const answer of [502, status]) {
    erp.mishaps.set(0, () => answerWith(answer));
    await sendByHand(order);
  }
  expect(await edit(order)).toEqual(told);
});

test('the rest goes with the prices of its header and the codes of today, whatever an import has told', async () => {
  const order = await orderByHand();
  erp.mishaps.set(2, () => answerWith(422));
  await sendByHand(order);
  await rows(`update produtos set codigo = '1002'`);
  await rows('update itens_pedido set preco_unitario = 5, valor_total = 5');
  await rows(`update pedidos set numero_pedido_erp = '70003', situacao_codigo = 270`);
  // An ERP number keeps an untouched order off the list, but not one whose sending has begun.
  expect(await listed()).toEqual([order]);
  await sendByHand(order);
  expect(erp.held).toMatchObject([
    { totalpedido: 27 },
    { produto: '1001', preco: 9 },
    { produto: '1002', preco: 9 },
    { produto: '1002', preco: 9 },
  ]);
});

test('the stand-in does not take the rest of what a real ERP has begun', async () => {
  const order = await orderByHand();
  erp.mishaps.set(2, fails);
  await sendByHand(order);
  await rows(`update empresa_configuracoes set erp_api_url = ''`);
  expect(await sendByHand(order)).toContain('Informe a URL');
  // Brings back the address at which the order was begun; the remaining pieces go there, and none
  // of the earlier ones is repeated but the failed one.
  await setUp({ byHand: true });
  await sendByHand(order);
  await expectOnceAndWhole(order);
});

test.each([`situacao_codigo = 272`, `situacao_codigo = 273`, `status = 'invoiced'`])(
  'no line follows an order that was finished in the ERP itself: %s',
  async (told) => {
    const order = await orderByHand();
    erp.mishaps.set(2, () => answerWith(422));
    await sendByHand(order);
    await rows(`update pedidos set ${told}`);
    expect(await listed()).toEqual([]);
    expect(await sendByHand(order)).toContain('não pode ser exportado');
    expect(erp.received).toHaveLength(3);
  },
);

test('while the ERP is taking an order only an administrator cancels it, and then it stays cancelled', async () => {
  const order = await orderByHand();
  const told: unknown[] = [];
  erp.mishaps.set(1, async () => {
    for (const email of ['bia@x.com', 'ana@x.com']) {
      await signIn(email);
      told.push(await change(order, { status: 'cancelled' }));
    }
    return answerWith(200);
  });
  expect(await sendByHand(order)).toContain('cancele-o também no ERP');
  expect(told).toEqual([expect.stringContaining(BEGUN), undefined]);
  expect(erp.received).toHaveLength(2);
  // The end of the sending must not overwrite the cancelled status with its own.
  expect([await statusOf(order), await listed()]).toEqual(['cancelled', []]);
});
