/*
 * Checks the saving of plans, the writing of schedules and the customer filter in words against a
 * test backend. Two members, one salesperson and two customers are set up once, and the tests
 * share these rows and one plan id, so what one test stores is still there for the next. `stored`
 * reads the tables directly through `backend.db`, which gives a state to compare before and after
 * a save.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { asVendedorId } from '@/shared/ids';
import type { ClienteRoteiro } from '../rules/plan';
import { filterByAi } from './clientAiFilter';
import { type RoteiroToSave, saveRoteiro } from './roteiros';
import { writeSchedules } from './suggestions';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
/**
 * The plan's id is fixed before its first save, so that each further save addresses the same row.
 */
const [plan, seller, anna, bruno] = Array.from({ length: 4 }, () => crypto.randomUUID()) as [
  string,
  string,
  string,
  string,
];

beforeAll(async () => {
  backend = await openTestBackend();
  const { db, tenantId, addMember, password } = backend;
  // The admin does the saving; the second member exists to be refused later on.
  await addMember('admin@exemplo.com.br', { isAdmin: true });
  await addMember('alguem@exemplo.com.br');
  await db.query(`insert into vendedores (id, tenant_id, codigo, nome) values ($1, $2, '1', 'Rita')`, [
    seller,
    tenantId,
  ]);
  await db.query(
    `insert into clientes (id, tenant_id, codigo, razao_social, dias_atendimento)
     values ($1, $3, '1', 'Anna', '{seg}'), ($2, $3, '2', 'Bruno', '{sex,dom}')`,
    [anna, bruno, tenantId],
  );
  await supabase.auth.signInWithPassword({ email: 'admin@exemplo.com.br', password });
}, 60_000);
afterAll(() => backend.close());

/**
 * Bruno comes first although Anna has the lower code, so the stored order shows that it follows
 * the list. `changes` replaces whole top-level fields: a test that changes one value of `roteiro`
 * must pass the complete object.
 */
const toSave = (changes: Partial<RoteiroToSave> = {}): RoteiroToSave => ({
  roteiro: {
    id: plan,
    nome: 'Centro',
    vendedor_id: asVendedorId(seller),
    data_inicio: '2026-03-02',
    distancia_total_km: 42.5,
    tempo_estimado_minutos: 300,
  },
  itens: [
    { cliente_id: bruno, dia_semana: 'terca' },
    { cliente_id: anna, dia_semana: 'segunda' },
  ],
  dias: [{ cliente_id: bruno, dias_atendimento: ['ter', 'dom'] }],
  ...changes,
});

async function stored() {
  // The cast lets the distance arrive as a number that can be compared with 42.5. The stops are
  // gathered by position into one list of pairs.
  const plans = await backend.db.query(
    `select nome, status, distancia_total_km::float as km, (
       select json_agg(json_build_array(ordem_sequencia, dia_semana) order by ordem_sequencia)
       from roteiro_itens where roteiro_id = r.id) as itens
     from roteiros r`,
  );
  // By code, Anna's days come first and Bruno's second.
  const customers = await backend.db.query<{ dias_atendimento: string[] }>(
    'select dias_atendimento from clientes order by codigo',
  );
  return { plans: plans.rows, days: customers.rows.map(({ dias_atendimento }) => dias_atendimento) };
}

test('a plan sent twice is one plan, and a changed one takes its place with its new name', async () => {
  await saveRoteiro(toSave());
  await saveRoteiro(toSave());
  const itens = [
    [1, 'terca'],
    [2, 'segunda'],
  ];
  // Positions count from 1 in the order sent. Anna is not in `dias` and keeps `seg`, while Bruno's
  // `sex` and `dom` have become `ter` and `dom`.
  expect(await stored()).toEqual({
    plans: [{ nome: 'Centro', status: 'pendente', km: 42.5, itens }],
    days: [['seg'], ['ter', 'dom']],
  });
  const { roteiro } = toSave();
  const unmeasured = { ...roteiro, distancia_total_km: null };
  await saveRoteiro(toSave({ roteiro: unmeasured }));
  // The stops are the same as before, so the distance already stored outlives a save that brings
  // none.
  expect((await stored()).plans).toMatchObject([{ km: 42.5 }]);
  await saveRoteiro(
    toSave({
      roteiro: { ...unmeasured, nome: 'Bairros' },
      itens: [{ cliente_id: anna, dia_semana: 'sexta' }],
      dias: [],
    }),
  );
  // With other stops the former 42.5 no longer fits the plan, and this time the missing distance
  // is stored as null.
  expect((await stored()).plans).toEqual([
    { nome: 'Bairros', status: 'pendente', km: null, itens: [[1, 'sexta']] },
  ]);
});

test('a plan that cannot be saved whole stays as it was, with the customers’ days', async () => {
  await saveRoteiro(toSave());
  const before = await stored();
  const unknown = crypto.randomUUID();
  // No customer has this id, so the save must fail as a whole; the comparison at the end of the
  // test shows that nothing of it was kept.
  await expect(
    saveRoteiro(toSave({ itens: [{ cliente_id: unknown, dia_semana: 'sexta' }] })),
  ).rejects.toThrow();
  await expect(saveRoteiro(toSave({ itens: [] }))).rejects.toThrow('pelo menos um cliente');

  // Somebody who serves none of these customers.
  await supabase.auth.signInWithPassword({ email: 'alguem@exemplo.com.br', password: backend.password });
  const moved = toSave({ dias: [{ cliente_id: anna, dias_atendimento: ['sab'] }] });
  await expect(saveRoteiro(moved)).rejects.toThrow('permissão');
  // `writeSchedules` logs the refusal that the next lines provoke; the mock keeps it out of the
  // test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const columns = { frequencia_atendimento: 'mensal', quinzena_inicio: '2' };
  // The refused update does not throw here: it is caught inside, and Anna's id is missing from the
  // answer, hence the empty set.
  expect(await writeSchedules([{ id: anna, columns }], () => {})).toEqual(new Set());
  expect(await stored()).toEqual(before);
});

/**
 * One-letter ids let a test write the expected ones as a single string. The name "Bar Fora de
 * Hora" and the city "Juiz de Fora" contain words that could be taken for an exclusion, and only
 * `l` has no visiting days.
 */
const portfolio = [
  { id: 'a', cidade: 'Americana', frequencia_atendimento: 'semanal', dias_atendimento: ['seg'] },
  { id: 'j', cidade: 'Juiz de Fora', frequencia_atendimento: 'semanal', dias_atendimento: ['ter'] },
  { id: 'l', cidade: 'Limeira', frequencia_atendimento: 'mensal', razao_social: 'Bar Fora de Hora' },
] as Partial<ClienteRoteiro>[] as ClienteRoteiro[];

// Each row holds the sentence, the ids it must find and the explanation. Excluded cities are
// expected in alphabetical order, whatever their order in the sentence.
test.each([
  ['clientes de Americana ou Limeira', 'al', 'Clientes de Americana ou Limeira'],
  ['clientes que não são de Americana', 'jl', 'Clientes fora de Americana'],
  ['fora de Americana e de Limeira', 'j', 'Clientes fora de Americana e Limeira'],
  [
    'não são de Americana, de Limeira ou de Juiz de Fora',
    '',
    'Clientes fora de Americana e Juiz de Fora e Limeira',
  ],
  ['todos menos aqueles de Americana', 'jl', 'Clientes fora de Americana'],
  ['sem contar Americana', 'jl', 'Clientes fora de Americana'],
  ['cidade diferente de Americana', 'jl', 'Clientes fora de Americana'],
  ['tirar quem é de Americana', 'jl', 'Clientes fora de Americana'],
  ['todos, exceto os de Limeira, semanais', 'aj', 'Clientes fora de Limeira, semanal'],
  ['semanais, menos os de segunda-feira', 'j', 'Clientes semanal, exceto de Segunda'],
  ['Juiz de Fora semanais', 'j', 'Clientes de Juiz de Fora, semanal'],
  ['de Limeira sem visita', 'l', 'Clientes de Limeira, sem dia de atendimento'],
  ['não compram há 30 dias em Americana', 'a', 'Clientes de Americana'],
  ['Fora de Hora', 'l', 'Clientes com "Fora de Hora" no nome'],
])('the filter in words reads "%s"', async (query, ids, explanation) => {
  // Spreading the string gives the list of ids, so "al" stands for a and l, in the portfolio's
  // order.
  expect(await filterByAi(query, portfolio)).toEqual({ ids: [...ids], explanation });
});

// Guessing at such a negation could show exactly the customers who were to be left out, so an
// error is expected instead of an answer.
test.each(['de Americana não', 'que não pertencem ao polo de Americana', 'exceto os sem visita'])(
  'the filter in words does not answer "%s" with its opposite',
  (query) => expect(filterByAi(query, portfolio)).rejects.toThrow('Não entendi'),
);
