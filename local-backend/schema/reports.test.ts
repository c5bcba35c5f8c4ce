import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  type BattleshipPayload,
  boardOf,
  countByStatus,
  type SentBoard,
} from '../../src/reports/analytics/rules/battleship';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

/** A leader with one salesperson, and four orders around the end of March. */
const setting = `
  insert into tenants (id, name, slug) values ('00000000-0000-4000-8000-000000000001', 'Uma', 'uma');
  insert into auth.users (id, email) select ('00000000-0000-4000-8000-00000000010' || n)::uuid, n || '@uma.com' from generate_series(1, 2) n;
  update profiles set aprovado = true;
  insert into tenant_members (tenant_id, user_id) select '00000000-0000-4000-8000-000000000001', id from auth.users;
  insert into vendedores (id, tenant_id, user_id, codigo, nome, cargo) values
    ('00000000-0000-4000-8000-000000000201', '00000000-0000-4000-8000-000000000001', '00000000-0000-4000-8000-000000000101', '1', 'Lia', 'gerente'),
    ('00000000-0000-4000-8000-000000000202', '00000000-0000-4000-8000-000000000001', '00000000-0000-4000-8000-000000000102', '2', 'Vito', 'vendedor');
  insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) values
    ('00000000-0000-4000-8000-000000000001', '00000000-0000-4000-8000-000000000202', '00000000-0000-4000-8000-000000000201');
  insert into clientes (id, tenant_id, codigo, razao_social, status) values
    ('00000000-0000-4000-8000-000000000301', '00000000-0000-4000-8000-000000000001', '1', 'Bar', 'ativo');
  insert into pedidos (tenant_id, numero, cliente_id, vendedor_id, status, valor_total, valor_bonificacao, data_pedido) values
    ('00000000-0000-4000-8000-000000000001', 'A', '00000000-0000-4000-8000-000000000301', '00000000-0000-4000-8000-000000000202', 'pending', 100, 30, '2027-03-31T23:59:59.9996-03:00'),
    ('00000000-0000-4000-8000-000000000001', 'B', null, '00000000-0000-4000-8000-000000000202', 'pending', 50, 50, '2027-03-10T12:00:00-03:00'),
    ('00000000-0000-4000-8000-000000000001', 'C', null, '00000000-0000-4000-8000-000000000202', 'draft', 7, null, '2027-03-10T12:00:00-03:00'),
    ('00000000-0000-4000-8000-000000000001', 'D', null, '00000000-0000-4000-8000-000000000202', 'cancelled', 900, null, '2027-03-10T12:00:00-03:00'),
    ('00000000-0000-4000-8000-000000000001', 'E', null, '00000000-0000-4000-8000-000000000202', 'pending', 900, null, '2027-04-01T00:00:00-03:00');
  insert into produtos (id, tenant_id, codigo, nome) values
    ('00000000-0000-4000-8000-000000000401', '00000000-0000-4000-8000-000000000001', '1', 'Paçoca');
  insert into itens_pedido (tenant_id, pedido_id, produto_id, quantidade, fator_conversao)
    select o.tenant_id, o.id, p.id, case numero when 'A' then 7 else 6 end, case numero when 'A' then 24 else 1 end
    from pedidos o cross join produtos p where numero in ('A', 'B');`;

let db: Database;
beforeAll(async () => {
  db = await createTestDatabase();
  await db.exec(setting);
}, 120_000);
afterAll(() => db?.close());

const asked = async (call: string) => {
  const { rows } = await withClaims(
    db,
    { sub: '00000000-0000-4000-8000-000000000102' },
    'authenticated',
    (tx) => tx.query<{ answer: unknown }>(`select ${call} as answer`),
  );
  return rows[0]!.answer;
};

test('goals count drafts, gross values and pieces up to the last instant of the month', async () => {
  const march = "'2027-03-01T00:00-03:00', '2027-04-01T00:00-03:00'";
  expect(await asked(`get_vendas_realizadas(${march}, '{00000000-0000-4000-8000-000000000202}')`)).toEqual({
    valorTotal: 157,
    quantidadePorProduto: { '00000000-0000-4000-8000-000000000401': 174 },
  });
  // The leader's goal is his team's, and holds that of the salesperson.
  const [leader, seller] = ['00000000-0000-4000-8000-000000000101', '00000000-0000-4000-8000-000000000102'];
  const sums = {
    [leader]: { nome: null, total: 157, acima: [] },
    [seller]: { nome: null, total: 157, acima: [leader] },
  };
  expect(await asked(`get_vendas_realizadas_equipe(${march})`)).toEqual(sums);
  // Who also administers still has a goal of his own.
  await db.query("insert into user_roles (user_id, role) values ($1, 'admin')", [seller]);
  expect(await asked(`get_vendas_realizadas_equipe(${march})`)).toEqual(sums);
  await db.query("delete from user_roles where role = 'admin'");
});

test('a person of two companies has a goal in each, and one a month', async () => {
  await db.exec(
    "insert into tenants (id, name, slug) values ('00000000-0000-4000-8000-000000000002', 'Duas', 'duas')",
  );
  const setGoal = (company: number) =>
    db.query(`insert into metas_vendas (tenant_id, vendedor_id, ano, mes, valor_meta)
      values ('00000000-0000-4000-8000-00000000000${company}', '00000000-0000-4000-8000-000000000102', 2027, 3, 10)`);
  await setGoal(1);
  await setGoal(2);
  await expect(setGoal(2)).rejects.toThrow('unique');
});

test('reports count net sales, and an order given away only among those that wait', async () => {
  const march = "'2027-03-01T00:00-03:00', '2027-03-31T23:59:59.999-03:00'";
  expect(await asked(`get_relatorio_vendas(${march}, 'America/Sao_Paulo')`)).toEqual({
    pendentes: 2,
    dias: [
      { date: '2027-03-10', total: 0, count: 0 },
      { date: '2027-03-31', total: 70, count: 1 },
    ],
    status: [{ status: 'pending', value: 70, count: 1 }],
  });
  expect(await asked(`get_vendas_por_vendedor(${march})`)).toMatchObject([
    { nome: 'Vito', totalVendas: 70, totalPedidos: 1 },
  ]);
});

test("a leader's analyses cover the team, and made again they replace the earlier ones", async () => {
  await db.exec("update pedidos set data_pedido = now() where numero = 'A'");
  for (const id of ["'00000000-0000-4000-8000-000000000201'", 'null', 'null']) {
    await db.query(`select private.refresh_analytics('00000000-0000-4000-8000-000000000001', ${id})`);
  }
  const { rows } = await db.query(
    "select payload -> 'customers' -> 0 ->> 'monetary' as bought from analytics_snapshot where kind = 'rfm'",
  );
  expect(rows).toEqual([{ bought: '70' }, { bought: '70' }]);
});

test('a board that is asked for says the same as the nightly one, of which it sends only the orders', async () => {
  const { rows } = await db.query<{ board: BattleshipPayload }>(
    "select private.analyse_positivation('00000000-0000-4000-8000-000000000001', null) as board",
  );
  const { periods, clients } = rows[0]!.board;
  expect(clients.flatMap(({ cells }) => cells).filter(({ hasHit }) => hasHit)).toEqual([
    { hasHit: true, pedidos: 1, valor: 70 },
  ]);
  expect(boardOf((await asked("get_positivacao(null, 'semana', 8)")) as SentBoard)).toEqual({
    periods,
    clients,
  });
  await db.query("select private.refresh_analytics('00000000-0000-4000-8000-000000000001')");
  expect(await asked('contar_positivacao()')).toEqual(countByStatus({ periods, clients }));
});
