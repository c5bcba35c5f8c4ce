import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { refreshTables } from '@/backend/queries';
import { openTestBackend } from '@/backend/testBackend';
import { openHooks } from '@/backend/testHooks';
import { useUpdateDeal } from '@/crm/core/pipeline/data/dealWrites';
import { dealFormDefaults } from '@/crm/core/pipeline/rules/dealForm';
import { useDashboardStats } from '@/home/data/dashboardStats';
import { useVisitasAtrasadas } from '@/home/data/dayAtGlance';
import { useSupervisorExpenses } from '@/leadership/expenses/data/expenses';
import { boundsOf } from '@/leadership/expenses/rules/expense';
import { enqueueMutation } from '@/offline/outbox/mutationQueue';
import { orderItemsQuery } from '@/orders/entry/data/storedOrder';
import { newId } from '@/shared/ids';
import { useUpdateRoteiroVisita } from '@/visits/data/roteiroWrites';

const who = vi.hoisted(() => {
  vi.stubGlobal('WebSocket', class {});
  return { userId: '', tenantId: '', companyId: '' };
});
vi.mock('@/access/data/AdminSimulationProvider', () => ({
  useEffectiveUser: () => ({ effectiveUserId: who.userId, isSimulating: false }),
}));
vi.mock('@/access/data/roles', async (actual) => ({
  ...(await actual<object>()),
  useIsAdmin: () => ({ data: false }),
}));
vi.mock('@/access/data/TenantProvider', () => ({ useTenant: () => ({ tenantId: who.tenantId }) }));
vi.mock('@/access/data/CrmCompanyProvider', () => ({
  useCrmCompany: () => ({ company: { id: who.companyId } }),
}));

let backend: Awaited<ReturnType<typeof openTestBackend>>;
const hooks = openHooks();
const [customer, seller, company] = [newId(), newId(), newId()];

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
afterAll(() => backend?.close());

test('an edited order shows its new lines', async () => {
  const { queryKey, meta } = orderItemsQuery('1');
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
  const needsApproval = async (price: number, isGift: boolean) => {
    await db.query(
      `insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, preco_unitario, valor_total, is_bonificado)
       values ($1, $2, $3, 1, $4, $4, $5)`,
      [tenantId, order, product, price, isGift],
    );
    const { rows } = await db.query<{ over: boolean }>(
      'select private.gives_too_much(p) as over from pedidos p where id = $1',
      [order],
    );
    return rows[0]?.over;
  };
  expect(await needsApproval(900, false)).toBe(false);
  expect(await needsApproval(40, true)).toBe(false);
  expect(await needsApproval(20, true)).toBe(true);
});

test('a visit without a sale keeps its reason', async () => {
  const id = newId();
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

test('a visit closed without signal is late no more', async () => {
  const [closed, open] = [newId(), newId()];
  for (const id of [closed, open]) {
    await backend.db.query(
      `insert into roteiros_visita (id, tenant_id, vendedor_id, cliente_id, data_programada, hora_programada)
       values ($1, $2, $3, $4, current_date, '00:00')`,
      [id, who.tenantId, who.userId, customer],
    );
  }
  await enqueueMutation({
    type: 'update',
    table: 'roteiros_visita',
    data: { id: closed, status: 'sem_venda' },
  });
  const { data } = await hooks.use(useVisitasAtrasadas);
  expect(data?.map(({ id }) => id)).toEqual([open]);
});

test('an edited deal belongs to the customer who was chosen', async () => {
  const id = newId();
  await backend.db.query(`insert into crm_opportunities (id, company_id, title) values ($1, $2, 'Bebidas')`, [
    id,
    company,
  ]);
  const { mutateAsync } = await hooks.use(useUpdateDeal);
  await mutateAsync({ ...dealFormDefaults, id, contact_type: 'cliente', cliente_id: customer });
  const { rows } = await backend.db.query(
    'select a.cliente_id from crm_opportunities o join crm_accounts a on a.id = o.account_id where o.id = $1',
    [id],
  );
  expect(rows).toEqual([{ cliente_id: customer }]);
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
  const month = boundsOf('month', new Date(2026, 1, 10));
  const { data } = await hooks.use(() => useSupervisorExpenses(month));
  expect(data?.map(({ expense_date }) => expense_date)).toEqual(['2026-02-28', '2026-02-01']);
});

test('neither drafts nor cancelled orders are sales on the home page', async () => {
  for (const [index, status] of ['draft', 'rascunho', 'cancelled', 'approved'].entries()) {
    await backend.db.query(
      `insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, data_pedido)
       values ($1, $2, $3, $4, $5, 100, now())`,
      [who.tenantId, `P${index}`, customer, seller, status],
    );
  }
  const { data } = await hooks.use(useDashboardStats);
  expect(data).toMatchObject({ vendasMes: 100, clientesAtivos: 1 });
});
