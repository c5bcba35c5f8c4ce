import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { refreshTables } from '@/backend/queries';
import { openTestBackend } from '@/backend/testBackend';
import { openHooks } from '@/backend/testHooks';
import { useCreateDealActivity, useUpdateDeal } from '@/crm/core/pipeline/data/dealWrites';
import { activityFormDefaults } from '@/crm/core/pipeline/rules/activityComment';
import { dealFormDefaults } from '@/crm/core/pipeline/rules/dealForm';
import { useTransferFlexBalance } from '@/flex/data/ownAccount';
import { useDashboardStats } from '@/home/data/dashboardStats';
import { useVisitasAtrasadas } from '@/home/data/dayAtGlance';
import { useRejectSupervisorExpense, useSupervisorExpenses } from '@/leadership/expenses/data/expenses';
import { boundsOf } from '@/leadership/expenses/rules/expense';
import { enqueueMutation } from '@/offline/outbox/mutationQueue';
import { useEnviarMensagemChamado } from '@/orders/backoffice/tickets/data/chamadoWrites';
import { orderItemsQuery } from '@/orders/entry/data/storedOrder';
import { asVendedorId, newId } from '@/shared/ids';
import { listenToNotices, type NoticeEvent } from '@/shared/notices';
import { useReorderRoteiroVisitas, useUpdateRoteiroVisita } from '@/visits/data/roteiroWrites';
import { useTradeCliente } from '@/visits/trade/data/pontosDeVenda';

/**
 * Vitest moves vi.mock above the imports, so the object that the mocks share has to be hoisted as
 * well. It starts empty and is filled in beforeAll; the mocks read it on each call, so it must be
 * changed in place and not replaced.
 */
const who = vi.hoisted(() => ({ userId: '', tenantId: '', companyId: '', isAdmin: false }));
vi.mock('@/access/data/AdminSimulationProvider', () => ({
  useEffectiveUser: () => ({ effectiveUserId: who.userId, isSimulating: false }),
}));
// Only useAuth is replaced; the spread keeps the module's other exports for code that imports
// them. The providers mocked without the spread offer nothing but the hooks listed there.
vi.mock('@/access/data/AuthProvider', async (actual) => ({
  ...(await actual<object>()),
  useAuth: () => ({ user: { id: who.userId } }),
}));
vi.mock('@/access/data/roles', async (actual) => ({
  ...(await actual<object>()),
  // Read on each render, so a test can switch the role by setting who.isAdmin. It stays false by
  // default although the member is added to the backend as an administrator: the hooks then treat
  // her as a seller.
  useIsAdmin: () => ({ data: who.isAdmin }),
}));
vi.mock('@/access/data/TenantProvider', () => ({ useTenant: () => ({ tenantId: who.tenantId }) }));
vi.mock('@/access/data/CrmCompanyProvider', () => ({
  useCrmCompany: () => ({ company: { id: who.companyId } }),
}));

let backend: Awaited<ReturnType<typeof openTestBackend>>;
const hooks = openHooks();
/**
 * The seller's id is that of the vendedores row and differs from the member's user id; company is
 * the CRM company, not the tenant.
 */
const [customer, seller, company] = [newId(), newId(), newId()];

// The rows go in by SQL before the sign-in, and the sign-in comes last so that the hooks' requests
// are made as this member. Starting the backend is slow, hence the limit of 60 seconds.
beforeAll(async () => {
  backend = await openTestBackend();
  const { db, tenantId, addMember, password } = backend;
  const userId = await addMember('rita@exemplo.com.br', { isAdmin: true });
  Object.assign(who, { userId, tenantId, companyId: company });
  await db.exec(`
    insert into vendedores (id, tenant_id, codigo, nome, user_id)
      values ('${seller}', '${tenantId}', '1', 'Rita', '${userId}');
    insert into clientes (id, tenant_id, codigo, razao_social, vendedor_id)
      values ('${customer}', '${tenantId}', '1', 'Sol', '${seller}');
    insert into crm_companies (id, tenant_id, name) values ('${company}', '${tenantId}', 'CRM');`);
  await supabase.auth.signInWithPassword({ email: 'rita@exemplo.com.br', password });
}, 60_000);
// The backend is undefined if opening it failed; without the question mark a second error would
// then hide the first.
afterAll(() => backend?.close());

test('an edited order shows its new lines', async () => {
  const { queryKey, meta } = orderItemsQuery('1');
  // The query must be in the cache first, since only a cached one can be marked. No component
  // watches it, so it stays marked instead of being fetched again, and the flag can be read.
  await hooks.client.fetchQuery({ queryKey, meta, queryFn: () => ['old'] });
  await refreshTables(hooks.client, 'update_pedido_com_itens');
  expect(hooks.client.getQueryState(queryKey)?.isInvalidated).toBe(true);
});

test('only what an order gives away counts against the limit for gifts', async () => {
  const { db, tenantId } = backend;
  const [order, product] = [newId(), newId()];
  await db.exec(`
    insert into empresa_configuracoes (
      tenant_id, nome_fantasia, controle_bonificacao_ativo, valor_maximo_bonificacao_sem_aprovacao
    ) values ('${tenantId}', 'Distribuidora', true, 50);
    insert into produtos (id, tenant_id, codigo, nome) values ('${product}', '${tenantId}', '1', 'Água');
    insert into pedidos (id, tenant_id, numero, cliente_id, status, data_pedido)
      values ('${order}', '${tenantId}', 'B1', '${customer}', 'draft', '2020-01-01');`);
  // Adds one more line to the same order on each call, so the amounts pile up. Quantity is 1,
  // which is why the price also serves as the total. The answer is whether the database finds any
  // reason to ask for approval.
  const needsApproval = async (price: number, isGift: boolean) => {
    await db.query(
      `insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, preco_unitario, valor_total, is_bonificado)
       values ($1, $2, $3, 1, $4, $4, $5)`,
      [tenantId, order, product, price, isGift],
    );
    const { rows } = await db.query<{ over: boolean }>(
      `select private.order_reasons(p, null, true) <> '{}' as over from pedidos p where id = $1`,
      [order],
    );
    return rows[0]?.over;
  };
  // The limit is 50. A sale of 900 does not count, a gift of 40 stays below it, and a further gift
  // of 20 brings the gifts to 60.
  expect(await needsApproval(900, false)).toBe(false);
  expect(await needsApproval(40, true)).toBe(false);
  expect(await needsApproval(20, true)).toBe(true);
});

test('an internal note of a ticket is stored as one', async () => {
  const id = newId();
  await backend.db.query(
    `insert into chamados_operacionais (id, tenant_id, titulo, setor_destino, usuario_solicitante_id)
     values ($1, $2, 'Boleto', 'financeiro', $3)`,
    [id, who.tenantId, await backend.addMember('colega@exemplo.com.br')],
  );
  const { mutateAsync } = await hooks.use(() => useEnviarMensagemChamado(id));
  await mutateAsync({ mensagem: 'Cliente com protesto', visibilidade: 'interna' });
  // Reads the whole table, so this holds only while no other test sends a ticket message.
  const { rows } = await backend.db.query('select visibilidade from chamados_mensagens');
  expect(rows).toEqual([{ visibilidade: 'interna' }]);
});

test('a visit without a sale keeps its reason', async () => {
  const id = newId();
  // In roteiros_visita the vendedor_id is the user's id, while clientes and pedidos take the id of
  // the vendedores row. Mixing them up would leave the visit belonging to nobody the hooks ask
  // for.
  await backend.db.query(
    `insert into roteiros_visita (id, tenant_id, vendedor_id, cliente_id, data_programada)
     values ($1, $2, $3, $4, current_date)`,
    [id, who.tenantId, who.userId, customer],
  );
  const { mutateAsync } = await hooks.use(useUpdateRoteiroVisita);
  const outcome = { status: 'realizada', motivo_sem_venda: 'Estoque cheio', observacoes: 'Voltar dia 10' };
  await mutateAsync({ id, ...outcome });
  const { rows } = await backend.db.query('select * from roteiros_visita where id = $1', [id]);
  expect(rows[0]).toMatchObject(outcome);
});

test('a shop opened long ago stands where the list that was read since has it', async () => {
  const { client, use } = hooks;
  const shop = { id: customer, latitude: -22 };
  client.setQueryData(['current-promotor', who.userId], { id: 'promotor' });
  // The update times decide: the single shop was read at 1 with latitude -22, the list at 2 with
  // -23. The hook has to return -23 and also the time 2, so that the age of the data is told
  // correctly. These keys must match the hooks' own letter by letter.
  client.setQueryData(['trade-cliente', customer], shop, { updatedAt: 1 });
  client.setQueryData(['clientes-promotor', 'promotor'], [{ ...shop, latitude: -23 }], { updatedAt: 2 });
  expect(await use(() => useTradeCliente(customer))).toMatchObject({
    data: { latitude: -23 },
    dataUpdatedAt: 2,
  });
});

test('a new order of visits that was refused is not told as done', async () => {
  const id = newId();
  await backend.db.query(
    `insert into roteiros_visita (id, tenant_id, vendedor_id, cliente_id, data_programada)
     values ($1, $2, $3, $4, '2026-01-05')`,
    [id, who.tenantId, who.userId, customer],
  );
  const told: NoticeEvent[] = [];
  const stop = listenToNotices((event) => told.push(event));
  const { mutateAsync } = await hooks.use(useReorderRoteiroVisitas);
  const deletedMeanwhile = newId();
  // The id without a row gets place 1 and the existing visit place 2, so one part of the change
  // can succeed and the other cannot. The whole call still has to reject.
  const places = [deletedMeanwhile, id].map((visit, place) => ({ id: visit, ordem_sequencia: place + 1 }));
  await expect(mutateAsync(places)).rejects.toThrow();
  stop();
  // The last notice counts, as it is the one that stays with the user; an earlier success message
  // would not matter here, a later one would.
  expect(told.at(-1)).toMatchObject({ kind: 'error' });
});

test('a visit closed without signal is late no more', async () => {
  const [closed, open] = [newId(), newId()];
  // Planned for 00:00 today, both visits are late at whatever hour the test runs.
  for (const id of [closed, open]) {
    await backend.db.query(
      `insert into roteiros_visita (id, tenant_id, vendedor_id, cliente_id, data_programada, hora_programada)
       values ($1, $2, $3, $4, current_date, '00:00')`,
      [id, who.tenantId, who.userId, customer],
    );
  }
  // The closing goes to the outbox and not into the table by SQL, as the visits did. To return
  // only the open one, the hook has to lay the waiting changes over the rows it reads.
  await enqueueMutation({
    type: 'update',
    table: 'roteiros_visita',
    data: { id: closed, status: 'sem_venda' },
  });
  const { data } = await hooks.use(useVisitasAtrasadas);
  expect(data?.map(({ id }) => id)).toEqual([open]);
});

test('an edited deal belongs to the customer who was chosen, until he is taken out', async () => {
  const id = newId();
  await backend.db.query(`insert into crm_opportunities (id, company_id, title) values ($1, $2, 'Bebidas')`, [
    id,
    company,
  ]);
  const { mutateAsync } = await hooks.use(useUpdateDeal);
  // No CRM account was inserted for this customer, so saving the deal has to bring one about; the
  // join below finds the customer only through it.
  await mutateAsync({ ...dealFormDefaults, id, contact_type: 'cliente', cliente_id: customer });
  const { rows } = await backend.db.query(
    'select a.cliente_id from crm_opportunities o join crm_accounts a on a.id = o.account_id where o.id = $1',
    [id],
  );
  expect(rows).toEqual([{ cliente_id: customer }]);

  const parties = async () =>
    (
      await backend.db.query<object>('select contact_id, account_id from crm_opportunities where id = $1', [
        id,
      ])
    ).rows[0];
  // Plays the form as it was opened, with the stored parties in it. The update gets this next to
  // the edited values, and the difference between the two shows that the customer was taken out
  // and not merely left blank.
  const loaded = {
    ...dealFormDefaults,
    ...(await parties()),
    contact_type: 'cliente' as const,
    cliente_id: customer,
  };
  await mutateAsync({ ...loaded, id, loaded, cliente_id: null });
  expect(await parties()).toEqual({ contact_id: null, account_id: null });
});

test('an edited deal keeps its company as long as its person stays', async () => {
  const [id, account, person] = [newId(), newId(), newId()];
  await backend.db.exec(`
    insert into crm_accounts (id, company_id, razao_social) values ('${account}', '${company}', 'Lua');
    insert into crm_contacts (id, company_id, name, phone) values ('${person}', '${company}', 'Bia', '1');
    insert into crm_opportunities (id, company_id, title, contact_id, account_id)
      values ('${id}', '${company}', 'Bebidas', '${person}', '${account}')`);
  const { mutateAsync } = await hooks.use(useUpdateDeal);
  const loaded = { ...dealFormDefaults, title: 'Bebidas', contact_id: person, account_id: account };
  // The first edit changes the title alone; the second also switches the kind of contact but picks
  // no customer. Neither touches the person, so the account must survive both. The second is still
  // compared with the values loaded at the start.
  const edits = [
    { ...loaded, title: 'Sucos' },
    { ...loaded, title: 'Águas', contact_type: 'cliente' as const },
  ];
  for (const edit of edits) {
    await mutateAsync({ ...edit, id, loaded });
    const { rows } = await backend.db.query('select title, account_id from crm_opportunities where id = $1', [
      id,
    ]);
    expect(rows).toEqual([{ title: edit.title, account_id: account }]);
  }
});

test('an activity is due at the hour that was typed, whatever the clock of the server', async () => {
  const [id, deal] = [newId(), newId()];
  await backend.db.query(`insert into crm_opportunities (id, company_id, title) values ($1, $2, 'Doces')`, [
    deal,
    company,
  ]);
  const { mutateAsync } = await hooks.use(useCreateDealActivity);
  const typed = { ...activityFormDefaults, title: 'Ligar', due_date: '2026-03-10T09:00' };
  // Typed times carry no zone. On a device three hours behind UTC, 09:00 has to be stored as 12:00
  // UTC; sent as typed, this session would take it for 09:00 UTC, which is 06:00 on that device.
  await backend.db.exec(`set time zone 'UTC'`);
  await mutateAsync({ ...typed, id, deal: { id: deal, contact_id: null } });
  // The setting belongs to the session and would otherwise shift current_date and now() in the
  // tests that follow.
  await backend.db.exec('reset time zone');
  const { rows } = await backend.db.query('select due_date from crm_activities where id = $1', [id]);
  expect(rows).toEqual([{ due_date: new Date(2026, 2, 10, 9) }]);
});

test("this month's expenses begin on its first day and end on its last", async () => {
  const days = ['2026-01-31', '2026-02-01', '2026-02-28', '2026-03-01'];
  for (const day of days) {
    await backend.db.query(
      `insert into supervisor_expenses (tenant_id, supervisor_id, expense_date, amount, payment_method)
       values ($1, $2, $3, 10, 'pix')`,
      [who.tenantId, seller, day],
    );
  }
  // Months count from 0, so this is 10 February 2026, and the bounds are the 1st and the 28th. The
  // days on either side, 31 January and 1 March, must stay out; the result comes newest first.
  const month = boundsOf('month', new Date(2026, 1, 10));
  const { data } = await hooks.use(() => useSupervisorExpenses(month));
  expect(data?.map(({ expense_date }) => expense_date)).toEqual(['2026-02-28', '2026-02-01']);
});

test('a FLEX transfer also goes through an older procedure, which takes no id', async () => {
  const { mutateAsync } = await hooks.use(useTransferFlexBalance);
  const { fetch } = globalThis;
  // Answers only the transfer call and passes all others on. With p_id in the body it replies as
  // PostgREST does when no function has such parameters, code PGRST202 with status 404; without
  // p_id it reports success. The hook must therefore ask a second time, without the id.
  vi.stubGlobal('fetch', async (...[input, init]: Parameters<typeof fetch>) => {
    if (!String(input).includes('transfer_flex_user_balance')) return fetch(input, init);
    return 'p_id' in JSON.parse(String(init?.body))
      ? Response.json({ code: 'PGRST202', message: 'Could not find the function' }, { status: 404 })
      : Response.json({ success: true, error: null });
  });
  // The receiver has no row in vendedores. That does no harm, as the stub answers and no balance
  // moves.
  const [fromVendedorId, toVendedorId] = [asVendedorId(seller), asVendedorId(newId())];
  const sent = mutateAsync({ id: newId(), fromVendedorId, toVendedorId, amount: 10 });
  await expect(sent.finally(() => vi.stubGlobal('fetch', fetch))).resolves.toBeUndefined();
});

test('the reason of a rejected expense arrives, though the answer to the rejection was lost', async () => {
  const id = newId();
  await backend.db.query(
    `insert into supervisor_expenses (id, tenant_id, supervisor_id, expense_date, amount, payment_method, status)
     values ($1, $2, $3, '2026-04-01', 10, 'pix', 'submitted')`,
    [id, who.tenantId, seller],
  );
  const { mutateAsync } = await hooks.use(useRejectSupervisorExpense);
  const { fetch } = globalThis;
  // The request reaches the backend before the error is thrown, so a PATCH takes effect while the
  // caller sees a broken connection. Throwing first would test a rejection that never happened.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const answer = await fetch(...request);
    if (request[1]?.method === 'PATCH') throw new TypeError('Failed to fetch');
    return answer;
  });
  // The real fetch is put back whether the call succeeds or fails, or else later tests would lose
  // their answers too.
  await mutateAsync({ id, comment: 'Sem nota' }).finally(() => vi.stubGlobal('fetch', fetch));
  const { rows } = await backend.db.query('select action, comment from expense_approvals');
  expect(rows).toEqual([{ action: 'rejected', comment: 'Sem nota' }]);
  // The expense is already rejected by now, so a second rejection must fail with a message instead
  // of adding another comment.
  await expect(mutateAsync({ id, comment: 'Outra vez' })).rejects.toThrow('já mudou de situação');
});

test('neither drafts nor cancelled orders are sales on the home page', async () => {
  // Four orders of 100 each, of which only the approved one is a sale: the month comes to 100, not
  // 400.
  for (const [index, status] of ['draft', 'rascunho', 'cancelled', 'approved'].entries()) {
    await backend.db.query(
      `insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, data_pedido)
       values ($1, $2, $3, $4, $5, 100, now())`,
      [who.tenantId, `P${index}`, customer, seller, status],
    );
  }
  const { data } = await hooks.use(useDashboardStats);
  expect(data).toMatchObject({ vendasMes: 100, clientesAtivos: 1 });

  // The company's are not counted towards the goal of an administrator who sells.
  await backend.db.query(
    `insert into pedidos (tenant_id, numero, cliente_id, status, valor_total, data_pedido)
     values ($1, 'P-colega', $2, 'approved', 50, now())`,
    [who.tenantId, customer],
  );
  who.isAdmin = true;
  // Today's sales cover the whole company, 100 + 50 = 150, while the month, measured against her
  // own goal, stays at 100.
  const asAdmin = await hooks.use(useDashboardStats);
  // Set back before the check, so that a failure there does not leave the next test with an
  // administrator.
  who.isAdmin = false;
  expect(asAdmin.data).toMatchObject({ vendasHoje: 150, vendasMes: 100 });
});

test('on the first of a month yesterday is the last day of the one before', async () => {
  const noon = new Date(2026, 4, 31, 12);
  await backend.db.query(
    `insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, data_pedido)
     values ($1, 'P-ontem', $2, $3, 'approved', 70, $4)`,
    [who.tenantId, customer, seller, noon],
  );
  // The figures of the test before are still cached and could be served in place of a new read.
  hooks.client.clear();
  // Now is 1 June, 09:00, and the order is from noon on 31 May, so yesterday lies in another
  // month. Only Date is faked: with the timers frozen too, waiting for the hook's answer could
  // hang.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 1, 9) });
  const { data } = await hooks.use(useDashboardStats).finally(() => vi.useRealTimers());
  expect(data).toMatchObject({ vendasOntem: 70, pedidosOntem: 1 });
});
