import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
let leader: string;
beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ user_id: string }>(
    `select user_id from vendedores where cargo = 'gerente'`,
  );
  leader = rows[0]!.user_id;
}, 60_000);
afterAll(() => db?.close());

const asLeader = <Row>(sql: string, values: unknown[] = []) =>
  withClaims(db, { sub: leader }, 'authenticated', async (tx) => (await tx.query<Row>(sql, values)).rows);

test('an expense is paid back once, and a report sent again after a lost answer is the same one', async () => {
  const report = 'select id, expense_count from gerar_relatorio_despesas($1, $2, $2, $3)';
  const approved = await asLeader<{ id: string }>(
    `select id from supervisor_expenses where status = 'approved'`,
  );
  const ids = approved.map(({ id }) => id);
  const [first, second] = [crypto.randomUUID(), crypto.randomUUID()];
  const made = { id: first, expense_count: 2 };
  expect(await asLeader(report, [first, '2026-01-01', ids.slice(0, 2)])).toEqual([made]);
  expect(await asLeader(report, [first, '2026-01-01', ids.slice(0, 2)])).toEqual([made]);
  await expect(asLeader(report, [second, '2026-01-01', ids])).rejects.toThrow('já estão em outro relatório');
  expect(await asLeader('select id from expense_reports')).toEqual([{ id: first }]);
  expect(
    await asLeader('select count(*)::int from supervisor_expenses where report_id = $1', [first]),
  ).toEqual([{ count: 2 }]);
});

test('answers that cannot be saved leave the earlier ones, and concluded ones stay as they are', async () => {
  const [{ id: running } = { id: '' }] = await asLeader<{ id: string }>(
    `select id from agenda_supervisor where status = 'em_andamento'`,
  );
  const [question] = await asLeader<{ id: string }>(
    `select id from perguntas where tipo_resposta = 'texto_longo'`,
  );
  const save = (agendaId: string, ...answers: object[]) =>
    asLeader('select salvar_respostas_questionario($1, $2)', [agendaId, JSON.stringify(answers)]);
  const answer = { pergunta_id: question!.id, valor_texto: 'Combinado' };
  await save(running, answer);
  await expect(save(running, { ...answer, pergunta_id: crypto.randomUUID() })).rejects.toThrow();
  const kept = 'select valor_texto from respostas_questionario where agenda_id = $1';
  expect(await asLeader(kept, [running])).toEqual([{ valor_texto: 'Combinado' }]);

  const [done] = await asLeader<{ id: string }>(
    `select id from agenda_supervisor where status = 'concluida'`,
  );
  await expect(save(done!.id, answer)).rejects.toThrow('não está em andamento');
});
