/*
 * Follows orders and tickets through listing, approval, deletion and ERP export against a test
 * backend, with the app's own functions on one side and direct SQL on the other. The beforeAll
 * step creates an administrator, a leader, Ana in the leader's team and Bia outside of it. All
 * tests share this database and one signed-in client. takeOrder signs Ana in and leaves her signed
 * in, so a test that needs somebody else must call signIn after it. Checks mostly go by the
 * order's id, because earlier tests leave rows behind.
 */
import { replayMutationQueue } from '@/offline/outbox/mutationQueue';
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { MeuCargo } from '@/access/data/roles';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { asVendedorId, newId } from '@/shared/ids';
import { approvePedido, fetchHeldOrders, rejectPedido } from '../../approval/data/approvals';
import { changeSeenOrder, deletePedido } from '../../detail/data/orderWrites';
import type { SendReply } from '../../erp/data/erpSend';
import { fetchExportableOrders, loadExportLines } from '../../erp/data/exportableOrders';
import { toErpExportOrder } from '../../erp/rules/erpOrder';
import { buildMobiletecPayload } from '../../erp/rules/mobiletec';
import { openChamado, requestApproval, storeMensagem } from '../../tickets/data/chamadoWrites';
import { fetchPedidos } from './orders';

let company: Awaited<ReturnType<typeof openTestBackend>>;
let clienteId: string;
let produtoId: string;
/**
 * Keyed by email. The administrator has no entry, as no vendedores row is created for that
 * account.
 */
const sellers: Record<string, MeuCargo> = {};

/**
 * Gives the first column of the first row, or undefined when there is no row, so it also serves
 * for inserts whose result nobody reads. Queries should select one column, as the others are
 * dropped.
 */
const one = async (sql: string, values: unknown[] = []) =>
  Object.values((await company.db.query<Record<string, unknown>>(sql, values)).rows[0] ?? {})[0];

beforeAll(async () => {
  company = await openTestBackend();
  const { tenantId } = company;
  await company.addMember('admin@x.com', { isAdmin: true });
  for (const [email, cargo] of [
    ['lider@x.com', 'gerente'],
    ['ana@x.com', 'vendedor'],
    ['bia@x.com', 'vendedor'],
  ] as const) {
    const userId = await company.addMember(email);
    // The third parameter is used twice, so the email is both code and name.
    const id = await one(
      'insert into vendedores (tenant_id, user_id, codigo, nome, cargo) values ($1, $2, $3, $3, $4) returning id',
      [tenantId, userId, email, cargo],
    );
    sellers[email] = { id: asVendedorId(id as string), cargo, nome: email, codigo: email };
  }
  // Only Ana is placed under the leader. Bia gets no place in the hierarchy, which makes her the
  // colleague who must not see Ana's orders.
  await company.db.query(
    'insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) values ($1, $2, $3)',
    [tenantId, sellers['ana@x.com']!.id, sellers['lider@x.com']!.id],
  );
  clienteId = (await one(
    `insert into clientes (tenant_id, codigo, razao_social, uf) values ($1, '1042', 'Mercearia', 'SP') returning id`,
    [tenantId],
  )) as string;
  // The unit 'fd ' is in lower case with a trailing space on purpose: the export test expects it
  // to leave as 'FD'. The stock of 100 has to cover the 5 pieces that each order takes.
  produtoId = (await one(
    `insert into produtos (tenant_id, codigo, nome, unidade, preco_base, estoque_disponivel)
     values ($1, '1001', 'Arroz', 'fd ', 10, 100) returning id`,
    [tenantId],
  )) as string;
});
afterAll(() => company.close());

/**
 * Changes the user of the shared client, so every later call through supabase runs with this
 * person's rights until the next signIn.
 */
async function signIn(email: string) {
  const { error } = await supabase.auth.signInWithPassword({ email, password: company.password });
  expect(error).toBeNull();
}

/** Taken by Ana, with two lines. */
async function takeOrder(fields: Record<string, unknown> = {}): Promise<string> {
  await signIn('ana@x.com');
  // The two lines are 2 × 9 = 18 and 3 × 9 = 27, together the 45 of the order and 5 pieces. Other
  // tests count on these 5 pieces, and the export test finds the second line by its quantity of 3.
  const line = { produto_id: produtoId, quantidade: 2, preco_unitario: 9, valor_total: 18 };
  // The given fields are spread last, so a test can replace any default, such as the status.
  const { data, error } = await supabase.rpc('create_pedido_com_itens', {
    p_pedido: {
      cliente_id: clienteId,
      vendedor_id: sellers['ana@x.com']!.id,
      status: 'pending',
      valor_total: 45,
      data_entrega: '2026-03-12',
      ...fields,
    } as never,
    p_itens: [line, { ...line, quantidade: 3, valor_total: 27 }],
  });
  expect(error).toBeNull();
  return (data as unknown as { id: string }).id;
}
/**
 * An order in this state waits for a decision on its price.
 */
const held = { status: 'pending_approval', requer_aprovacao_preco: true };
const statusOf = (id: string) => one('select status from pedidos where id = $1', [id]);
/**
 * Converted, because a numeric column can arrive as text, and before - 5 is compared with a
 * number.
 */
const stock = async () =>
  Number(await one('select estoque_disponivel from produtos where id = $1', [produtoId]));

test('everybody follows the own orders, a leader those of the team, an administrator all', async () => {
  const id = await takeOrder();
  const seenBy = async (email: string, isAdmin = false) => {
    await signIn(email);
    // The administrator is not in sellers, so null is passed for me and isAdmin alone opens the
    // list.
    const rows = await fetchPedidos({ isAdmin, me: sellers[email] ?? null }, { type: 'vendedor' });
    return rows.find((row) => row.id === id);
  };
  // The 5 is the sum of the quantities 2 and 3, not the number of lines.
  expect(await seenBy('ana@x.com')).toMatchObject({ cliente_nome: 'Mercearia', itens_count: 5 });
  expect(await seenBy('lider@x.com')).toBeDefined();
  expect(await seenBy('admin@x.com', true)).toBeDefined();
  expect(await seenBy('bia@x.com')).toBeUndefined();
});

test('of two approvers the first decides, and a salesperson does not decide at all', async () => {
  const id = await takeOrder(held);
  // Ana is still signed in from takeOrder, so this is the salesperson's attempt.
  await expect(approvePedido({ pedidoId: id, motivo: '' })).rejects.toThrow('administradores e líderes');
  expect(await statusOf(id)).toBe('pending_approval');

  await signIn('lider@x.com');
  // Older than the order's last change, this stands for a screen that was loaded before somebody
  // else edited the order.
  const seenAt = '2026-01-01T00:00:00Z';
  await expect(approvePedido({ pedidoId: id, motivo: '', seenAt })).rejects.toThrow('alterado enquanto');
  // Read as the leader, to get the updated_at that a current screen would send along.
  const [shown] = (await fetchHeldOrders({ isAdmin: false, me: sellers['lider@x.com']! })).filter(
    (order) => order.id === id,
  );
  expect(await approvePedido({ pedidoId: id, motivo: '', seenAt: shown!.updated_at })).toBe(true);
  await signIn('admin@x.com');
  // The leader has decided by now, so even an administrator comes too late.
  await expect(rejectPedido({ pedidoId: id, motivo: 'caro' })).rejects.toThrow(
    'já foi aprovado ou rejeitado',
  );
  // An approval moves the order from 'pending_approval' to 'pending', and the late rejection has
  // neither changed that nor added to the history.
  expect(await statusOf(id)).toBe('pending');
  expect(await one('select array_agg(acao) from historico_aprovacoes where pedido_id = $1', [id])).toEqual([
    'aprovado',
  ]);

  await signIn('ana@x.com');
  // The refusal shows as an empty list of deleted rows and not as an error, which is why the
  // returned ids are checked.
  const erased = await supabase.from('historico_aprovacoes').delete().eq('pedido_id', id).select('id');
  expect(erased.data).toEqual([]);
  // The order is cancelled first, because deletePedido takes only drafts and cancelled orders.
  await changeSeenOrder({ id, status: 'pending' }, { status: 'cancelled' });
  await deletePedido(id);
});

test('a decision whose line breaks halfway still gets its entry in the history', async () => {
  const id = await takeOrder(held);
  await signIn('lider@x.com');
  // Kept to let the other requests through the stub and to put the real function back later.
  const { fetch } = globalThis;
  // Only addresses that name the history table fail, so the approval itself reaches the backend
  // and just its entry is lost.
  vi.stubGlobal('fetch', (input: RequestInfo | URL, init?: RequestInit) =>
    String(input).includes('historico_aprovacoes')
      ? Promise.reject(new TypeError('Failed to fetch'))
      : fetch(input, init),
  );
  // The decision counts as made although its history entry could not be written.
  expect(await approvePedido({ pedidoId: id, motivo: '' })).toBe(true);
  vi.stubGlobal('fetch', fetch);
  // Must come after the real fetch is back, or the waiting entry would fail again.
  await replayMutationQueue();
  expect(await one('select count(*)::int from historico_aprovacoes where pedido_id = $1', [id])).toBe(1);
  await signIn('ana@x.com');
});

test('a decision whose answer is lost is recorded once, also in an order that was approved before', async () => {
  const id = await takeOrder(held);
  // An approval from the day before, so that finding some 'aprovado' entry is no proof that the
  // new decision was recorded.
  await one(
    `insert into historico_aprovacoes (pedido_id, acao, created_at) values ($1, 'aprovado', now() - interval '1 day')`,
    [id],
  );
  const seenAt = String(await one('select updated_at::text from pedidos where id = $1', [id]));
  await signIn('lider@x.com');
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // The request is carried out before the error is thrown: the backend has the change, and only
    // the caller believes that the line broke. Throwing first would test a lost request instead of
    // a lost answer.
    const answer = await fetch(...request);
    if (request[1]?.method === 'PATCH') throw new TypeError('Failed to fetch');
    return answer;
  });
  expect(await approvePedido({ pedidoId: id, motivo: '', seenAt })).toBe(true);
  vi.stubGlobal('fetch', fetch);
  // With the real fetch back, a repeat is refused as already approved and must add nothing.
  await expect(approvePedido({ pedidoId: id, motivo: '', seenAt })).rejects.toThrow('já foi aprovado');
  // One entry from the day before and one for this decision; a 3 would mean that it was recorded
  // twice.
  expect(await one('select count(*)::int from historico_aprovacoes where pedido_id = $1', [id])).toBe(2);
  await signIn('ana@x.com');
});

test('an order moved to "pending" by hand still waits for its approval', async () => {
  // The status is given after the spread, so the order starts as a draft but keeps
  // requer_aprovacao_preco.
  const id = await takeOrder({ ...held, status: 'draft' });
  await changeSeenOrder({ id, status: 'draft' }, { status: 'pending' });
  // Names 'pending_approval' as the status seen, although 'pending' was written just before: the
  // order still needing approval ends up there. The refusal is then about Ana's rights and not
  // about an outdated status.
  const approve = () => changeSeenOrder({ id, status: 'pending_approval' }, { status: 'approved' });
  await expect(approve()).rejects.toThrow('administradores e líderes');
  await signIn('admin@x.com');
  // The range is wide enough that the date cannot be why the order is absent.
  const offered = await fetchExportableOrders('2020-01-01', '2099-12-31');
  expect(offered.map((order) => order.id)).not.toContain(id);
});

test('a status is written only from the one that was seen, and an approval for what was seen', async () => {
  const id = await takeOrder();
  // The status is right but the timestamp is old, so the approval must fail on the timestamp
  // alone.
  const changedSince = { id, status: 'pending', updated_at: '2026-01-01T00:00:00Z' };
  await expect(changeSeenOrder(changedSince, { status: 'approved' })).rejects.toThrow('mudou desde que');
  await changeSeenOrder({ id, status: 'pending' }, { status: 'approved' });
  // The order is 'approved' by now, so a change that starts from 'pending' must not overwrite it.
  const late = changeSeenOrder({ id, status: 'pending' }, { status: 'cancelled' });
  await expect(late).rejects.toThrow('mudou desde que foi aberto');
  expect(await statusOf(id)).toBe('approved');
});

test('a refused deletion loses no stock movement; a cancelled order goes with all it had', async () => {
  // Read before the order is taken, as taking it already books 5 pieces out.
  const before = await stock();
  const id = await takeOrder();
  const movements = () => one('select count(*)::int from movimentacoes_estoque where pedido_id = $1', [id]);
  await expect(deletePedido(id)).rejects.toThrow('somente rascunhos ou pedidos cancelados');
  // The refused deletion must leave both the movement and the reduced stock as they were. With 100
  // in stock before, it is still 95.
  expect(await movements()).toBe(1);
  expect(await stock()).toBe(before - 5);

  await changeSeenOrder({ id, status: 'pending' }, { status: 'cancelled' });
  await deletePedido(id);
  // Now the movement is gone along with the order, and the 5 pieces are back in stock.
  expect(await movements()).toBe(0);
  expect(await stock()).toBe(before);
});

test('the ERP gets what was previewed, once, and only from an administrator', async () => {
  const tabelaId = await one(
    `insert into tabelas_preco (tenant_id, codigo, nome) values ($1, '4', 'Varejo') returning id`,
    [company.tenantId],
  );
  // Without a price in the table, which is another case than without a table.
  await one('insert into precos_produto (tenant_id, tabela_preco_id, produto_id) values ($1, $2, $3)', [
    company.tenantId,
    tabelaId,
    produtoId,
  ]);
  // The note is full of quotes and SQL, to show that free text passes through every statement as
  // plain data.
  const id = await takeOrder({ tabela_preco_id: tabelaId, observacoes: `'"); drop table pedidos; --` });
  // Of a product that is sold by the box, too, a line without a unit holds pieces.
  await company.db.query(
    `with other as (
       insert into produtos (tenant_id, codigo, nome, unidade) values ($1, '1002', 'Óleo', 'CX') returning id),
     box as (insert into unidades_medida (tenant_id, codigo) values ($1, 'CX') returning id),
     offered as (insert into produtos_unidades (produto_id, unidade_id, fator_conversao)
       select other.id, box.id, 12 from other, box)
     update itens_pedido set produto_id = (select id from other) where pedido_id = $2 and quantidade = 3`,
    [company.tenantId, id],
  );
  // The second id belongs to no order. The reply is expected to hold one result only, since
  // toMatchObject also compares the length of arrays.
  const send = () =>
    callFunction<SendReply>('export-erp-mobiletec', {
      mode: 'manual',
      pedido_ids: [id, crypto.randomUUID()],
    });
  // Ana is still signed in, so the function itself must refuse her.
  await expect(send()).rejects.toThrow('Somente administradores');
  await signIn('admin@x.com');
  // Goods that the table names no price for go nowhere unseen.
  await approvePedido({ pedidoId: id, motivo: '' });
  const offered = await fetchExportableOrders('2020-01-01', '2099-12-31');
  const order = offered.find((each) => each.id === id)!;
  // Builds the payload from the same functions as the preview, before anything is sent, so that it
  // can be compared with what the export logs.
  const previewed = buildMobiletecPayload(toErpExportOrder(order, (await loadExportLines([id])).get(id)!));
  // The first line's 'fd ' comes out tidied as 'FD'. The second has no unit of its own and gives
  // 'UN', not the 'CX' of its product.
  expect(previewed.itens.map(({ embalagem }) => embalagem)).toEqual(['FD', 'UN']);

  expect((await send()).results).toMatchObject([{ success: true }]);
  const sent = `select jsonb_build_object('pedido', payload_pedido, 'itens', payload_itens) from erp_export_log
    where payload_pedido->>'id' = $1`;
  // Compares the whole logged payload with the preview, so a field built differently on either
  // side fails here.
  expect(await one(sent, [id])).toEqual(previewed);
  expect(await statusOf(id)).toBe('sent_to_erp');
  // The order is 'sent_to_erp' by now, so a second sending must not go through. The attempt is
  // logged all the same, as the next check shows.
  expect((await send()).results).toMatchObject([{ success: false }]);
  expect(
    await one(`select array_agg(success order by executed_at) from erp_export_log where pedido_numero = $1`, [
      order.numero,
    ]),
  ).toEqual([true, false]);
  await signIn('ana@x.com');
  // A salesperson gets an empty list and not an error, so the log's rows stay hidden from her.
  expect((await supabase.from('erp_export_log').select('id')).data).toEqual([]);
});

test('what is sent again after a lost answer stays one: a ticket, a message, a request for approval', async () => {
  await signIn('ana@x.com');
  const userId = (await supabase.auth.getUser()).data.user?.id;
  // The id is made by the caller and not by the database, so a repeat carries the same one and can
  // be matched to the first attempt.
  const ticket = { id: newId(), titulo: 'Boleto', setor_destino: 'financeiro', sla_horas: 4 };
  const first = await openChamado(ticket, userId);
  // The changed title shows that the repeat updates the stored ticket, while its number stays the
  // one given first.
  const again = await openChamado({ ...ticket, titulo: 'Boleto vencido' }, userId);
  expect(again).toMatchObject({ titulo: 'Boleto vencido', numero_chamado: first.numero_chamado });
  // Counts the whole table, so no other test in this database may open a ticket before this one.
  expect(await one('select count(*)::int from chamados_operacionais')).toBe(1);

  const mensagem = { id: newId(), chamado_id: ticket.id, usuario_id: userId, mensagem: 'Alguma posição?' };
  const request = { id: newId(), chamado_id: ticket.id, tipo_aprovacao: 'prazo', aprovador_id: null };
  // Both rounds send the same ids, as a client does that never got the first answer.
  for (const _attempt of [1, 2]) {
    await storeMensagem(mensagem);
    expect(await requestApproval({ ...request, valor_referencia: null, observacao: null })).toBeNull();
  }
  expect(await one('select count(*)::int from chamados_mensagens')).toBe(1);
  expect(await one('select count(*)::int from chamados_aprovacoes')).toBe(1);
});

test('a leader of five hundred people sees their orders through addresses that every server takes', async () => {
  // The default status 'pending' is kept; the flag alone must bring the order among the held ones
  // read below.
  const id = await takeOrder({ requer_aprovacao_preco: true });
  // Puts 500 more sellers, V1 to V500, directly under the leader. They need no accounts, as only
  // the size of the team matters.
  await company.db.query(
    `with people as (
       insert into vendedores (tenant_id, codigo, nome)
       select $1, 'V' || n, 'V' || n from generate_series(1, 500) n returning id)
     insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) select $1, id, $2 from people`,
    [company.tenantId, sellers['lider@x.com']!.id],
  );
  await signIn('lider@x.com');
  // The spy records each request and still passes it on, so the lists are really read.
  const requests = vi.spyOn(globalThis, 'fetch');
  const reader = { isAdmin: false, me: sellers['lider@x.com']! };
  expect((await fetchPedidos(reader, {})).map((order) => order.id)).toContain(id);
  expect((await fetchHeldOrders(reader)).map((order) => order.id)).toContain(id);
  // Takes the longest address of all requests. If the team were listed in one address, 500 ids of
  // just 16 characters would already fill the 8,000.
  const longest = Math.max(...requests.mock.calls.map(([address]) => String(address).length));
  requests.mockRestore();
  expect(longest).toBeLessThan(8_000);
});
