/*
 * Tests the database rules around a sales leader's expenses, reports, questionnaires and files,
 * mostly by running statements as that leader. The tests share one database filled with the sample
 * and run in order, each on what the earlier ones left, such as the expense report of the first
 * test. `asLeader` goes through the leader's own rights, while `db.query` stands outside them and
 * serves to prepare or inspect what he may not touch himself. Most refusals are recognized by
 * their message or code, so a statement that fails for another reason does not pass for a refusal.
 */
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
  // Read once, before the last test promotes a second person to the same `cargo`; later it would
  // no longer be certain which of the two comes first.
  leader = rows[0]!.user_id;
}, 60_000);
afterAll(() => db?.close());

/**
 * What one call writes is there for the next one, so a test can change something in one step and
 * look at it in another.
 */
const asLeader = <Row>(sql: string, values: unknown[] = []) =>
  withClaims(db, { sub: leader }, 'authenticated', async (tx) => (await tx.query<Row>(sql, values)).rows);

test('an expense is paid back once, and a report sent again after a lost answer is the same one', async () => {
  const report = 'select id, expense_count from gerar_relatorio_despesas($1, $2, $2, $3)';
  const approved = await asLeader<{ id: string }>(
    `select id from supervisor_expenses where status = 'approved'`,
  );
  const ids = approved.map(({ id }) => id);
  // The caller chooses the report's id. That is what lets a repeated call be recognized as the
  // same report instead of making a second one.
  const [first, second] = [crypto.randomUUID(), crypto.randomUUID()];
  const made = { id: first, expense_count: 2 };
  expect(await asLeader(report, [first, '2026-01-01', ids.slice(0, 2)])).toEqual([made]);
  expect(await asLeader(report, [first, '2026-01-01', ids.slice(0, 2)])).toEqual([made]);
  // The list contains the two expenses already reported, so the whole call must fail. The next
  // query shows that no report with the second id was left behind.
  await expect(asLeader(report, [second, '2026-01-01', ids])).rejects.toThrow('já estão em outro relatório');
  expect(await asLeader('select id from expense_reports')).toEqual([{ id: first }]);
  expect(
    await asLeader('select count(*)::int from supervisor_expenses where report_id = $1', [first]),
  ).toEqual([{ count: 2 }]);
});

test('an expense is outside the policy for as long as one of its receipts is', async () => {
  const [expense] = await asLeader<{ id: string }>(
    `select id from supervisor_expenses where status = 'draft'`,
  );
  const flag = async () =>
    (await asLeader('select policy_flag from supervisor_expenses where id = $1', [expense!.id]))[0];
  const receipts = await asLeader<{ id: string }>(
    `insert into expense_attachments (expense_id, file_url) values ($1, 'cerveja.png'), ($1, 'nota.png') returning id`,
    [expense!.id],
  );
  // The first receipt fails and the second passes. After the second step the expense must still be
  // flagged, because a good receipt does not make up for a bad one; only deleting the failed one
  // clears the flag. The result is written through `db`, since the leader may not change
  // `ai_analysis` himself, as a later test shows.
  for (const [place, passed] of [false, true].entries()) {
    await db.query('update expense_attachments set ai_analysis = $2 where id = $1', [
      receipts[place]!.id,
      { validation_passed: passed },
    ]);
    expect(await flag()).toEqual({ policy_flag: 'outside_policy' });
  }
  await asLeader('delete from expense_attachments where id = $1', [receipts[0]!.id]);
  expect(await flag()).toEqual({ policy_flag: null });
});

test('answers leave those of another device, refused ones also the earlier, and concluded ones stay as they are', async () => {
  const [{ id: running } = { id: '' }] = await asLeader<{ id: string }>(
    `select id from agenda_supervisor where status = 'em_andamento'`,
  );
  // False sorts before true, so a question with a long text answer comes first, and `id` keeps the
  // choice stable.
  const [question, other] = await asLeader<{ id: string }>(
    `select id from perguntas order by tipo_resposta <> 'texto_longo', id`,
  );
  const save = (agendaId: string, ...answers: object[]) =>
    asLeader('select salvar_respostas_questionario($1, $2)', [agendaId, JSON.stringify(answers)]);
  const answer = { pergunta_id: question!.id, valor_texto: 'Combinado' };
  // Two separate saves stand for two devices. The second names only its own question and must not
  // remove the answer to the other.
  await save(running, { pergunta_id: other!.id, valor_texto: 'No tablet' });
  await save(running, answer);
  // The question does not exist, so the call fails. Both earlier answers must still be there
  // afterwards, including the one to `question`.
  await expect(save(running, { ...answer, pergunta_id: crypto.randomUUID() })).rejects.toThrow();
  const kept = 'select valor_texto from respostas_questionario where agenda_id = $1 order by valor_texto';
  expect(await asLeader(kept, [running])).toEqual([
    { valor_texto: 'Combinado' },
    { valor_texto: 'No tablet' },
  ]);

  const [done] = await asLeader<{ id: string }>(
    `select id from agenda_supervisor where status = 'concluida'`,
  );
  await expect(save(done!.id, answer)).rejects.toThrow('não está em andamento');
  // A concluded visit cannot be reopened or deleted, nor its answers changed or removed, by going
  // to the tables directly instead of through the function.
  for (const forgery of [
    `update agenda_supervisor set status = 'em_andamento' where id = $1`,
    'delete from agenda_supervisor where id = $1',
    'update respostas_questionario set valor_numero = 5 where agenda_id = $1',
    'delete from respostas_questionario where agenda_id = $1',
  ]) {
    await expect(asLeader(forgery, [done!.id]), forgery).rejects.toThrow(/já mudou|não está em andamento/);
  }
  const answered = 'id in (select pergunta_id from respostas_questionario where agenda_id = $1)';
  for (const deletion of [
    `delete from perguntas where ${answered}`,
    `delete from grupos_perguntas where id in (select grupo_id from perguntas where ${answered})`,
  ]) {
    // 23503 is PostgreSQL's code for a broken foreign key. Deleting the group must fail as well,
    // or answered questions could disappear along with it.
    await expect(asLeader(deletion, [done!.id]), deletion).rejects.toMatchObject({ code: '23503' });
  }
});

test('what was sent for approval stays as it was sent, and a decision stands', async () => {
  // Each guard has its own message, and the last alternative is PostgreSQL's own wording for a row
  // that a policy turns away.
  const refused = /já mudou de situação|Só rascunhos|começa como rascunho|não mudam mais|row-level security/;
  const forgeries = [
    `update supervisor_expenses set amount = amount * 10 where status = 'approved'`,
    `update supervisor_expenses set status = 'approved' where status = 'draft'`,
    `update supervisor_expenses set status = 'approved' where status = 'rejected'`,
    `update supervisor_expenses set report_id = null where report_id is not null`,
    `update supervisor_expenses set report_id = (select id from expense_reports limit 1)
     where status = 'approved' and report_id is null`,
    `insert into expense_reports (generated_by, period_start, period_end, total_amount, expense_count)
     values (auth.uid(), now(), now(), 90000, 1)`,
    `delete from supervisor_expenses where status = 'approved'`,
    `insert into supervisor_expenses (supervisor_id, amount, payment_method, expense_date, status)
     select supervisor_id, 900, 'pix', expense_date, 'approved' from supervisor_expenses limit 1`,
    `delete from expense_attachments where expense_id in (select id from supervisor_expenses where status = 'approved')`,
    `update expense_attachments set ai_analysis = '{"validation_passed": true}'`,
    `insert into expense_approvals (expense_id, action, actor_user_id)
     select id, 'approved', gen_random_uuid() from supervisor_expenses limit 1`,
  ];
  // An update or delete that matches no row succeeds quietly and would fail this check. So the
  // sample and the earlier tests have to supply a row for each, such as an expense with a report
  // and an approved one without. The second argument names the statement when the check fails.
  for (const forgery of forgeries) await expect(asLeader(forgery), forgery).rejects.toThrow(refused);

  // Returns an empty list when no expense has the status `from`, so the expected row also proves
  // that one was really changed.
  const step = (from: string, to: string) =>
    asLeader(
      `update supervisor_expenses set status = $2
       where id = (select id from supervisor_expenses where status = $1 limit 1) returning status`,
      [from, to],
    );
  // Draft to approved was refused above; by way of submitted it is allowed. The second step may
  // take another expense than the first, but together they leave as many submitted ones as before,
  // and the next test needs one.
  expect(await step('draft', 'submitted')).toEqual([{ status: 'submitted' }]);
  expect(await step('submitted', 'approved')).toEqual([{ status: 'approved' }]);
});

test('whoever spent the money is told why it is not paid back', async () => {
  const [expense] = await asLeader<{ id: string; supervisor_id: string }>(
    `update supervisor_expenses set status = 'rejected'
     where id = (select id from supervisor_expenses where status = 'submitted' limit 1) returning id, supervisor_id`,
  );
  // The reason is given only here, not in the change of status. Exactly one message with this text
  // must reach the person, so the two steps may not each send their own.
  await asLeader(
    `insert into expense_approvals (expense_id, action, actor_user_id, comment) values ($1, 'rejected', auth.uid(), $2)`,
    [expense!.id, 'Sem nota fiscal'],
  );
  const { rows } = await db.query(
    `select n.mensagem from notificacoes n join vendedores v on v.user_id = n.usuario_id
     where v.id = $1 and n.titulo = 'Despesa reprovada'`,
    [expense!.supervisor_id],
  );
  expect(rows).toEqual([{ mensagem: 'Sem nota fiscal' }]);
});

test('receipts and signatures open for the leader and whoever leads him, not for a salesperson', async () => {
  // The path starts with the leader's user id, and he is also set as the owner.
  const file = `${leader}/${crypto.randomUUID()}_assinatura_1.png`;
  await db.query(`insert into storage.objects (bucket_id, name, owner) values ('supervisor-files', $1, $2)`, [
    file,
    leader,
  ]);
  const { rows } = await db.query<{ id: string; email: string }>('select id, email from auth.users');
  // Counts the rows that this login can see. `select from` without columns still returns one row
  // for each match.
  const seenBy = async (email: string) =>
    withClaims(
      db,
      { sub: rows.find((row) => row.email === email)!.id },
      'authenticated',
      async (tx) => (await tx.query('select from storage.objects where name = $1', [file])).rows.length,
    );
  expect(await seenBy('lider@exemplo.com.br')).toBe(1);
  expect(await seenBy('admin@exemplo.com.br')).toBe(1);
  expect(await seenBy('vendedor@exemplo.com.br')).toBe(0);
  expect(await seenBy('admin@outra.com.br')).toBe(0);
});

test('a leader neither sees nor decides what another one spent', async () => {
  const { rows } = await db.query<{ id: string }>(
    `select id from auth.users where email = 'fernanda@exemplo.com.br'`,
  );
  const [other] = rows;
  await db.query(`update vendedores set cargo = 'gerente' where user_id = $1`, [other!.id]);
  const touched = (sql: string) =>
    withClaims(db, { sub: other!.id }, 'authenticated', async (tx) => (await tx.query(sql)).rows.length);
  // Proves first that the promotion took effect. Otherwise the zeros below could simply mean that
  // this person is no leader at all.
  expect(await touched('select is_admin_or_leader() where is_admin_or_leader()')).toBe(1);
  expect(await touched('select from supervisor_expenses')).toBe(0);
  expect(await touched('select from expense_attachments')).toBe(0);
  expect(await touched('select from expense_reports')).toBe(0);
  // The file from the previous test is still in the bucket, so zero means hidden, not empty.
  expect(await touched(`select from storage.objects where bucket_id = 'supervisor-files'`)).toBe(0);
  // Rows that a policy hides are passed over without an error, so this has to count the changed
  // rows instead of waiting for a refusal.
  expect(await touched(`update supervisor_expenses set status = 'approved' returning id`)).toBe(0);
});
