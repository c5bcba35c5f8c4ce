/*
 * Runs SQL against a test database and checks what the database does on its own when rows are
 * written. An inserted action comes back with a playbook chosen by the seeded rules, an order
 * moves the status and value of its action, and a second run for one action is refused. The last
 * test watches when an opportunity's date moves. The tests share one database and nothing is reset
 * between them, so those about actions make a fresh one through propose, which relies on the rows
 * seeded beforehand.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createTestDatabase } from '../../../local-backend/server/testDatabase';

let db: Awaited<ReturnType<typeof createTestDatabase>>;
const TENANT = '00000000-0000-4000-8000-0000000000aa';
/**
 * Serves again in the last test as the id of the CRM company and of its stage; these are other
 * tables, so the ids do not clash.
 */
const CUSTOMER = '00000000-0000-4000-8000-0000000000bb';

beforeAll(async () => {
  db = await createTestDatabase();
  // Churn has two rules on the same criterion, and either is enough; Queda needs its type, its
  // drop and its priority together. Parado would match risco_churn with a higher priority but is
  // inactive, and Sem regras is active but has no rule, so neither may be picked. Rule values are
  // partly written as labels, such as 'Risco de Churn', 'Médio' and '30%', while the events carry
  // risco_churn, medio and -40.
  await db.exec(`
    insert into tenants (id, name, slug) values ('${TENANT}', 'Teste', 'teste');
    insert into clientes (id, tenant_id, codigo, razao_social) values ('${CUSTOMER}', '${TENANT}', '1', 'Loja');
    insert into playbooks (tenant_id, nome, categoria, prioridade, ativo) values
      ('${TENANT}', 'Churn', 'reativacao', 'medio', true), ('${TENANT}', 'Queda', 'upsell', 'alto', true),
      ('${TENANT}', 'Parado', 'upsell', 'alto', false), ('${TENANT}', 'Sem regras', 'upsell', 'alto', true);
    insert into playbook_regras (playbook_id, criterio, operador, valor)
    select id, criterio, operador, valor from playbooks join (values
      ('Churn', 'tipo_evento', '=', 'Risco de Churn'), ('Churn', 'tipo_evento', '=', 'Mix Empobrecido'),
      ('Queda', 'tipo_evento', '=', 'queda_volume'), ('Queda', 'queda_percentual', '>=', '30%'),
      ('Queda', 'prioridade', '>', 'Médio'), ('Parado', 'tipo_evento', '=', 'risco_churn')
    ) rules (playbook, criterio, operador, valor) on playbook = nome;`);
});
afterAll(() => db.close());

async function propose(type: string, change: number | null, priority: string) {
  const { rows } = await db.query<{ id: string; playbook: string | null }>(
    `with event as (
       insert into sales_events (tenant_id, cliente_id, tipo_evento, titulo, variacao_percentual)
       values ($1, $2, $3, 'x', $4) returning id
     ) select id from event`,
    [TENANT, CUSTOMER, type, change],
  );
  // The insert names no playbook. The returning clause reads playbook_id as the row was stored, so
  // a name found here was filled in by the database.
  const action = await db.query<{ id: string; playbook: string | null }>(
    `insert into recommend_actions (tenant_id, cliente_id, evento_id, titulo, prioridade)
     values ($1, $2, $3, 'x', $4)
     returning id, (select nome from playbooks where id = playbook_id) as playbook`,
    [TENANT, CUSTOMER, rows[0]!.id, priority],
  );
  return action.rows[0]!;
}

// A change of -40 is a drop of 40, which meets '>= 30%', and alto ranks above Médio, so Queda is
// chosen. With -20 the drop is too small, and medio is not greater than Médio; one failed
// criterion leaves the action without a playbook.
test.each([
  ['risco_churn', null, 'alto', 'Churn'],
  ['mix_empobrecido', null, 'baixo', 'Churn'],
  ['queda_volume', -40, 'alto', 'Queda'],
  ['queda_volume', -20, 'alto', null],
  ['queda_volume', -40, 'medio', null],
])('an action for %s by %s%%, %s, comes with the playbook %s', async (type, change, priority, playbook) =>
  expect((await propose(type, change, priority)).playbook).toBe(playbook),
);

test('an order concludes its action with its value, until it is cancelled', async () => {
  const { id } = await propose('risco_churn', null, 'alto');
  // Reads the row anew at each call. The cast has the amount arrive as a number, since toEqual
  // takes '120' and 120 for different values.
  const state = async () =>
    (
      await db.query('select status, valor_realizado::float as won from recommend_actions where id = $1', [
        id,
      ])
    ).rows[0];
  const order = await db.query<{ id: string }>(
    `insert into pedidos (tenant_id, cliente_id, recommend_action_id, numero, status, valor_total)
     values ($1, $2, $3, '900', 'draft', 100) returning id`,
    [TENANT, CUSTOMER, id],
  );
  expect(await state()).toEqual({ status: 'sugerida', won: null });
  // The draft of 100 left the action alone. Leaving draft converts it, with the 120 written in the
  // same update and not the earlier amount.
  await db.query(`update pedidos set status = 'pending', valor_total = 120 where id = $1`, [
    order.rows[0]!.id,
  ]);
  expect(await state()).toEqual({ status: 'convertida', won: 120 });
  // Cancelling takes the value away again but goes back only to aceita, not to the sugerida that
  // the action started from.
  await db.query(`update pedidos set status = 'cancelled' where id = $1`, [order.rows[0]!.id]);
  expect(await state()).toEqual({ status: 'aceita', won: null });
});

test('an action has one run, whoever begins it twice', async () => {
  const { id } = await propose('risco_churn', null, 'alto');
  const begin = () =>
    db.query(
      `insert into lead_execucoes (tenant_id, playbook_id, recommend_action_id, cliente_id)
       select tenant_id, playbook_id, id, cliente_id from recommend_actions where id = $1`,
      [id],
    );
  await begin();
  // The message has to contain the table's name, so an error that does not mention it fails the
  // test.
  await expect(begin()).rejects.toThrow('lead_execucoes');
});

test('a won deal keeps its day when its stage or contact is deleted', async () => {
  const dated = '2026-01-10T12:00:00.000Z';
  await db.exec(`
    insert into crm_companies (id, tenant_id, name, slug) values ('${CUSTOMER}', '${TENANT}', 'CRM', 'crm');
    insert into crm_pipeline_stages (id, company_id, name) values ('${CUSTOMER}', '${CUSTOMER}', 'Fim');
    insert into crm_opportunities (company_id, title, stage_id, status, updated_at)
    values ('${CUSTOMER}', 'Mix', '${CUSTOMER}', 'won', '${dated}');
    delete from crm_pipeline_stages;`);
  const day = async () =>
    (await db.query<{ at: Date }>('select updated_at as at from crm_opportunities')).rows[0]!.at;
  expect(new Date(await day()).toISOString()).toBe(dated);
  // An ordinary edit must still move the date; without this check, a date that is never updated
  // would pass as well.
  await db.exec('update crm_opportunities set value = 5');
  expect(new Date(await day()).toISOString()).not.toBe(dated);
});
