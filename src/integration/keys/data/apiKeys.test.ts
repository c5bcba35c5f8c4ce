/*
 * Tries the public API against a test backend that holds products of two companies. Keys are
 * stored as hash and prefix through insertRow, and the full key is then sent with fetch as an
 * outside caller would. The first test runs the documented commands and some filters, the second
 * takes one key through refusals, its rate limit and its end, and the last checks the helpers
 * alone. The second test counts requests, so adding or moving one there changes later
 * expectations.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supabase } from '@/backend/client';
import { functionsUrl } from '@/backend/env';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import { newId } from '@/shared/ids';
import { apiDocSamples } from '../rules/apiDocSamples';
import { expiryOf, generateApiKey, requestLimitOf } from '../rules/apiKey';

let backend: Awaited<ReturnType<typeof openTestBackend>>;
beforeAll(async () => {
  backend = await openTestBackend();
  await backend.addMember('dona@exemplo.com.br', { isAdmin: true });
  await supabase.auth.signInWithPassword({ email: 'dona@exemplo.com.br', password: backend.password });
  // X9 belongs to the other company and must stay out of the answers. The null price of C3 gives
  // the `is:null` filter something to find.
  await backend.db.exec(`
    insert into tenants (id, name, slug) values ('${otherCompany}', 'Outra', 'outra');
    insert into produtos (tenant_id, codigo, nome, preco_base) values
      ('${backend.tenantId}', 'A1', 'Arroz', 10), ('${backend.tenantId}', 'B2', 'Feijão', 20.5),
      ('${backend.tenantId}', 'C3', 'Café', null), ('${otherCompany}', 'X9', 'De outra empresa', 5);`);
}, 120_000);
afterAll(() => backend.close());

/**
 * May stand below its use, since the beforeAll callback runs after the module has been evaluated.
 */
const otherCompany = crypto.randomUUID();

async function makeKey(columns: { permissions: string[]; rate_limit?: number; expires_at?: string | null }) {
  const { fullKey, hash, prefix } = await generateApiKey();
  const row = await insertRow('api_keys', {
    id: newId(),
    tenant_id: backend.tenantId,
    name: 'ERP',
    key_hash: hash,
    key_prefix: prefix,
    ...columns,
  });
  // Only hash and prefix are stored, so the full key must not turn up in any column.
  expect(JSON.stringify(row)).not.toContain(fullKey);
  return { id: row.id, fullKey };
}

/** Sends what a terminal would, from the text that people paste there. */
async function paste(command: string) {
  // Relies on the samples' form: the header in double quotes after -H, and the quoted URL at the
  // very end. Otherwise the match is null and the test throws.
  const [, name, value] = /-H "([^:]+): ([^"]+)"/.exec(command)!;
  const [, url] = /"(http[^"]+)"$/.exec(command)!;
  const answer = await fetch(url!, { headers: { [name!]: value! } });
  return { status: answer.status, ...(await answer.json()) };
}

/**
 * `init` is spread last, so headers given there replace these altogether and must repeat the key,
 * as the POST below does.
 */
const ask = (key: string, query: string, init?: RequestInit) =>
  fetch(`${functionsUrl}/public-api?${query}`, { headers: { 'X-API-Key': key }, ...init });

test('the documented commands work as they are pasted, and read this company only', async () => {
  const { fullKey } = await makeKey({ permissions: ['produtos:read', 'clientes:read', 'pedidos:read'] });
  const commands = apiDocSamples(functionsUrl, fullKey).filter(({ code }) => code.startsWith('curl'));
  expect(commands).toHaveLength(5);
  const answers = [];
  // The answers are read by index below: the first sample must list the tables and the fourth must
  // count, so a new sample in between shifts them.
  for (const { code } of commands) answers.push(await paste(code));
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200, 200, 200]);
  expect(answers[0].data.map(({ table }: { table: string }) => table)).toEqual([
    'clientes',
    'produtos',
    'pedidos',
  ]);
  expect(answers[3].count).toBe(3);

  const codes = async (query: string) => {
    const { data, pagination } = await (await ask(fullKey, `table=produtos&${query}`)).json();
    return [data.map(({ codigo }: { codigo: string }) => codigo).sort(), pagination.total];
  };
  expect(await codes('')).toEqual([['A1', 'B2', 'C3'], 3]);
  // Conditions joined by a comma must all hold: 10 meets both, 20.5 fails the second, and a null
  // price meets neither.
  expect(await codes('filters=preco_base:gte:10,preco_base:lt:20')).toEqual([['A1'], 1]);
  expect(await codes('filters=preco_base:is:null')).toEqual([['C3'], 1]);
  // Both the asterisk and the encoded percent sign act as wildcards, and case does not matter.
  expect(await codes('filters=nome:ilike:*FEIJ%25')).toEqual([['B2'], 1]);
  // The total counts all matches, not the single row of this page.
  expect((await codes('limit=1&offset=1'))[1]).toBe(3);
});

test('a key opens its tables only, within its limit, and until it is ended', async () => {
  const { fullKey, id } = await makeKey({ permissions: ['produtos:read'], rate_limit: 7 });
  const status = async (query: string, init?: RequestInit) => (await ask(fullKey, query, init)).status;
  expect(await status('table=clientes')).toBe(403);
  expect(await status('table=api_keys')).toBe(403);
  expect(await status('table=produtos&filters=tenant_id:eq:1')).toBe(400);
  expect(await status('table=produtos&filters=preco_base:eq:muito')).toBe(400);
  // A quote inside a value must not break the query: this is 200, unlike the 400 for a value of
  // the wrong type.
  expect(await status(`table=produtos&filters=${encodeURIComponent("codigo:eq:' or true --")}`)).toBe(200);
  expect(await status('table=produtos', { method: 'POST', headers: { 'X-API-Key': fullKey } })).toBe(405);
  expect((await ask('korvalo_errada', 'table=produtos')).status).toBe(401);
  // Five requests have counted towards the limit of 7, the POST and the wrong key not among them,
  // so two of these four pass even when sent together.
  const atOnce = await Promise.all(Array.from({ length: 4 }, () => status('action=count&table=produtos')));
  expect(atOnce.sort()).toEqual([200, 200, 429, 429]);

  await updateRow('api_keys', id, { is_active: false });
  expect(await status('table=produtos')).toBe(403);
  const { fullKey: old } = await makeKey({
    permissions: ['produtos:read'],
    expires_at: '2026-01-01T00:00:00Z',
  });
  // Set by the database's own clock, so the key has ended whenever the test runs.
  await backend.db.exec(
    `update api_keys set expires_at = now() - interval '1 second' where expires_at is not null`,
  );
  expect((await ask(old, 'table=produtos')).status).toBe(403);

  const { data: logged } = await supabase
    .from('api_access_logs')
    .select('status_code, endpoint, response_time_ms')
    .eq('api_key_id', id)
    .order('created_at');
  // Five before the burst, four in it with the refused ones included, and one after the key was
  // switched off; the POST is not among them.
  expect(logged).toHaveLength(10);
  expect(logged?.[0]).toEqual({
    status_code: 403,
    endpoint: 'query clientes',
    response_time_ms: expect.any(Number),
  });
});

test('a key is 56 characters long, of which the first 12 are shown; a limit and an end have usual values', async () => {
  const { fullKey, hash, prefix } = await generateApiKey();
  expect(fullKey).toMatch(/^.{8}[0-9a-f]{48}$/);
  // The 12 shown are the 8 leading characters and 4 hex digits, which leaves 44 digits unseen.
  expect([prefix, hash.length]).toEqual([fullKey.slice(0, 12), 64]);
  // Anything below 1 or without a number becomes 60, and 12.7 is cut, not rounded.
  expect(['', '0', 'muitas', '-3', '12.7', '500'].map(requestLimitOf)).toEqual([60, 60, 60, 60, 12, 500]);
  expect(expiryOf(30, new Date('2026-01-15T23:30:00-03:00'))).toBe('2026-02-15T02:30:00.000Z');
  expect(expiryOf(null)).toBeNull();
});
