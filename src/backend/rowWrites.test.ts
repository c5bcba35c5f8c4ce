/*
 * Saves through `insertRow`, `updateRow` and `upsertRow` on a test backend while somebody else's
 * change lands between loading and saving. `answer` stands in for the user who is asked whose
 * value stays, and `asked` collects the questions, so that a test can check both the stored row
 * and whether anybody was bothered. The tests share one backend, one product and one signed-in
 * user. The last one signs in a member without admin rights, so a test placed after it would no
 * longer run as the administrator.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { answerBothChanged, type BothChanged } from '@/shared/bothChanged';
import { changedColumns } from '@/shared/changedColumns';
import { dataOrThrow, supabase } from './client';
import { insertRow, updateRow, upsertRow } from './rowWrites';
import { openTestBackend } from './testBackend';
import type { Update } from './types';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
const id = crypto.randomUUID();
const asked: BothChanged[] = [];
let stopAnswering = () => {};

/**
 * Takes back the former answer before it gives a new one, and empties `asked`, which lives on
 * between tests. One reply covers all questions of a save.
 */
function answer(isMine: boolean) {
  stopAnswering();
  asked.length = 0;
  stopAnswering = answerBothChanged(async (changes) => {
    asked.push(...changes);
    return isMine;
  });
}

beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('ana@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com.br', password: backend.password });
  // The comma and the brackets in the name are characters that PostgREST reserves in its filters,
  // so the cases below also cover seen values that contain them.
  await backend.db.query('insert into produtos (id, tenant_id, codigo, nome) values ($1, $2, $3, $4)', [
    id,
    backend.tenantId,
    'P1',
    'Suco, 1 l (uva)',
  ]);
});
afterAll(() => backend.close());
afterEach(() => stopAnswering());

/**
 * `single` fails unless exactly one row comes back, so these tests rely on there being one
 * product.
 */
const stored = async () => dataOrThrow(await supabase.from('produtos').select().single());
const long = 'x'.repeat(5_000);

test.each<{
  what: string;
  mine: object;
  theirs: object;
  isMine?: boolean;
  result: object;
  questions?: object[];
}>([
  {
    what: 'another column',
    mine: { nome: 'Suco' },
    theirs: { preco_base: 12.5 },
    result: { nome: 'Suco', preco_base: 12.5 },
  },
  {
    what: 'the same column, mine stays',
    mine: { preco_base: 11, nome: 'Suco' },
    theirs: { preco_base: 12.5 },
    isMine: true,
    result: { preco_base: 11, nome: 'Suco' },
    questions: [{ label: 'Preço base', mine: '11', theirs: '12,5' }],
  },
  {
    what: 'the same column, theirs stays',
    mine: { preco_base: 11, nome: 'Suco' },
    theirs: { preco_base: 12.5 },
    isMine: false,
    result: { preco_base: 12.5, nome: 'Suco' },
    questions: [{ label: 'Preço base', mine: '11', theirs: '12,5' }],
  },
  {
    what: 'the same column to the same value',
    mine: { preco_base: 12.5 },
    theirs: { preco_base: 12.5 },
    result: { preco_base: 12.5 },
  },
  {
    what: 'nothing, beside a date that was missing',
    mine: { data_fim_promocao: '2026-01-31' },
    theirs: {},
    result: { data_fim_promocao: '2026-01-31' },
  },
  {
    what: 'a text too long for an address',
    mine: { descricao: 'curta' },
    theirs: { descricao: long },
    isMine: false,
    result: { descricao: long },
    questions: [{ label: 'Descrição' }],
  },
])('a colleague changes $what', async ({ mine, theirs, isMine = true, result, questions = [] }) => {
  answer(isMine);
  // Puts the shared product back to the same start for each case, as the case before has changed
  // it.
  await backend.db.query(
    `update produtos set nome = 'Suco, 1 l (uva)', preco_base = 10, descricao = 'antes'`,
  );
  const loaded = { ...(await stored()), data_fim_promocao: '' } as unknown as Update<'produtos'>;
  for (const [column, value] of Object.entries(theirs))
    await backend.db.query(`update produtos set ${column} = $1`, [value]);
  // Only columns that differ from `loaded` are sent. With a price loaded as 10, mine 11 and theirs
  // 12.5, all three differ and one question is asked. The name was changed by one side alone, so
  // it is written whatever the answer.
  await updateRow('produtos', id, changedColumns(loaded, { ...loaded, ...mine }));
  expect(await stored()).toMatchObject(result);
  // The length of the list is compared, too: a case without `questions` fails as soon as one is
  // asked.
  expect(asked).toMatchObject(questions);
});

test.each([
  { who: 'nobody', now: 'Suco (uva)', questions: [] },
  { who: 'a colleague', now: 'Suco (caju)', questions: [{ mine: 'Chá', theirs: 'Suco (caju)' }] },
])('a form shows less than its row holds, and $who has changed the row', async ({ now, questions }) => {
  answer(true);
  await backend.db.query('update produtos set nome = $1', [now]);
  // The form showed `Suco` where the row held `Suco (uva)`. With `seenRow` the stored name is
  // compared with what the row held, not with the shorter form; otherwise a row that nobody
  // touched would look changed.
  const seenRow = { nome: 'Suco (uva)' };
  await updateRow('produtos', id, changedColumns({ nome: 'Suco' }, { nome: 'Chá' }, { seenRow }));
  expect(await stored()).toMatchObject({ nome: 'Chá' });
  expect(asked).toMatchObject(questions);
});

test('a key that is replaced stands in no address', async () => {
  answer(true);
  const company_id = dataOrThrow(await supabase.rpc('preparar_crm'));
  const loaded = { api_url: 'https://exemplo.com.br/?chave=segredo', api_key: 'segredo' };
  const gateway = { id: crypto.randomUUID(), company_id, instance_name: 'loja', ...loaded };
  await insertRow('crm_evolution_instances', gateway);
  // Watched only from here on, so that the insert, which carries the key as well, is not counted.
  const requests = vi.spyOn(globalThis, 'fetch');
  // Each round changes another column, so `loaded` still tells what the row holds in the one being
  // saved.
  for (const changes of [{ api_key: 'outra' }, { api_url: 'https://exemplo.com.br' }]) {
    const saved = await updateRow('crm_evolution_instances', gateway.id, changedColumns(loaded, changes));
    expect(saved).toMatchObject(changes);
  }
  const addresses = requests.mock.calls.map(([address]) => String(address));
  requests.mockRestore();
  // One request for each save: neither of them needs a read beforehand.
  expect(addresses).toHaveLength(2);
  // PostgREST takes its conditions from the address, so the old value must not be sent as one,
  // neither the key itself nor the URL that contains it.
  expect(addresses.join()).not.toContain('segredo');
});

test("the ERP's token is removed also where the rest of the save has to be merged", async () => {
  answer(true);
  const tenant_id = backend.tenantId;
  const theirs = { tenant_id, erp_api_token: 'segredo', erp_envio_intervalo_min: 45 };
  await upsertRow('empresa_configuracoes', theirs, 'tenant_id');
  const changes = changedColumns({ erp_envio_intervalo_min: 30 }, { erp_envio_intervalo_min: 60 });
  // The interval was seen as 30, is stored as 45 and shall become 60, which is the one question
  // expected. The token is added beside the changes and has no seen value, so it goes along
  // without being compared.
  await upsertRow('empresa_configuracoes', { tenant_id, ...changes, erp_api_token: '' }, 'tenant_id');
  expect(asked).toHaveLength(1);
  expect(dataOrThrow(await supabase.rpc('get_empresa_credenciais'))).toMatchObject([{ erp_api_token: null }]);
});

test('settings keep what another administrator has saved, and lists what he has added', async () => {
  answer(true);
  const tenant_id = backend.tenantId;
  await upsertRow('flex_settings', { tenant_id, flex_policy_types_excluded: ['MIX'] }, 'tenant_id');
  const loaded = { flex_enabled: true, flex_policy_types_excluded: ['MIX'] };
  await backend.db.query(
    `update flex_settings set flex_margin_percent = 4, flex_policy_types_excluded = '{MIX,COMBO}'`,
  );
  // `flex_enabled` is the same on both sides and is not sent. In the list, `MIX` was taken out and
  // `ESCALONADO` added; done again on the stored `MIX, COMBO`, that gives `COMBO, ESCALONADO`
  // without a question.
  const changes = changedColumns(loaded, { ...loaded, flex_policy_types_excluded: ['ESCALONADO'] });
  const saved = await upsertRow('flex_settings', { tenant_id, ...changes }, 'tenant_id');
  expect(saved).toMatchObject({
    flex_margin_percent: 4,
    flex_policy_types_excluded: ['COMBO', 'ESCALONADO'],
  });
  expect(asked).toEqual([]);
});

test('two lists in one column, changed in the same moment, are one list', async () => {
  answer(true);
  const tenant_id = backend.tenantId;
  const loaded = { flex_policy_types_excluded: ['MIX'] };
  await upsertRow('flex_settings', { tenant_id, ...loaded }, 'tenant_id');
  const add = (kind: string) =>
    upsertRow(
      'flex_settings',
      { tenant_id, ...changedColumns(loaded, { flex_policy_types_excluded: ['MIX', kind] }) },
      'tenant_id',
    );
  // All three start from the same seen list, `MIX`. Once one is stored, the others no longer find
  // what they saw and have to add their entry to the newer list instead of replacing it.
  await Promise.all(['COMBO', 'ESCALONADO', 'CAMPANHA'].map(add));
  const stored = dataOrThrow(await supabase.from('flex_settings').select().single());
  // Sorted because the order depends on which save came first.
  expect(stored.flex_policy_types_excluded?.sort()).toEqual(['CAMPANHA', 'COMBO', 'ESCALONADO', 'MIX']);
  expect(asked).toEqual([]);
});

test('whoever may only read a row is told so, and not to try again', async () => {
  // Read before the other member signs in, so the changes rest on what the row really holds, and
  // only the missing right can stop the save.
  const loaded = await stored();
  await backend.addMember('bia@exemplo.com.br');
  await supabase.auth.signInWithPassword({ email: 'bia@exemplo.com.br', password: backend.password });
  const changes = changedColumns(loaded, { nome: 'Mate' });
  // These words stand in the refusal that `counted` gives when no row was changed; without it, a
  // write that the backend passes over would look saved.
  await expect(updateRow('produtos', id, changes)).rejects.toThrow('não tem permissão');
});
