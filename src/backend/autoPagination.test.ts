/*
 * Checks that a plain list read is fetched in pages of 1000 and joined, and that requests with a
 * window of their own are left alone. The real client runs against a stubbed `fetch`, which cuts
 * pages from `total` numbered rows and records each address in `requests`. A test sets `total`
 * before it awaits a query, because the setup doesn't reset it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installAutoPagination } from './autoPagination';
import { supabase } from './client';

/** The rows of the one table behind the fake network; a page that begins at `failsAt` is refused. */
let total = 0;
let failsAt: number | null = null;
let requests: URL[] = [];

beforeEach(() => {
  requests = [];
  failsAt = null;
  vi.stubGlobal('fetch', async (address: string, { method }: RequestInit = {}) => {
    const url = new URL(address);
    requests.push(url);
    // A request without an offset starts at 0; `failsAt` of null equals no number, so nothing is
    // refused by default.
    const from = Number(url.searchParams.get('offset') ?? 0);
    if (from === failsAt) return Response.json({ message: 'refused' }, { status: 400 });
    if (method === 'HEAD') return new Response(null, { headers: { 'content-range': `*/${total}` } });
    // The cap holds whatever limit is asked for: 5000 still brings 1000 rows at most.
    const limit = Math.min(1000, Number(url.searchParams.get('limit') ?? 1000));
    const rows = Array.from({ length: Math.max(0, Math.min(limit, total - from)) }, (_, n) => ({
      id: from + n,
    }));
    // The total in the header is seven too high, so a test can tell the backend's count from the
    // number of rows.
    return Response.json(rows, { headers: { 'content-range': `0-1/${total + 7}` } });
  });
  installAutoPagination(supabase);
  // The second call finds the marker on the shared prototype and returns, so `then` is wrapped
  // once, across all tests here.
  installAutoPagination(supabase);
});

// A full page leaves open whether more follows: 1000 rows take a second request, which comes back
// empty, while 999 end with the first.
test.each([
  [0, 1],
  [999, 1],
  [1000, 2],
  [2500, 3],
])('a list of %i rows arrives whole in %i requests', async (rows, expected) => {
  total = rows;
  const answer = await supabase.from('clientes').select('id').eq('ativo', true).order('id');
  expect(answer.data?.map((row) => row.id)).toEqual(Array.from({ length: rows }, (_, n) => n));
  expect(answer.error).toBeNull();
  expect(requests).toHaveLength(expected);
  expect(requests.every((url) => url.searchParams.get('ativo') === 'eq.true')).toBe(true);
  expect(requests.map((url) => url.searchParams.get('offset'))).toEqual(
    Array.from({ length: expected }, (_, page) => String(page * 1000)),
  );
});

test("the count asked for is the backend's, else the number of rows", async () => {
  total = 1500;
  expect((await supabase.from('clientes').select('id', { count: 'exact' })).count).toBe(1507);
  total = 3;
  // This answer has no `content-range`, so the count falls back to the two rows received.
  vi.stubGlobal('fetch', async () => Response.json([{ id: 1 }, { id: 2 }]));
  expect((await supabase.from('clientes').select('id')).count).toBe(2);
});

test('an error on a later page comes with the rows read before it', async () => {
  total = 2500;
  failsAt = 2000;
  const { data, error } = await supabase.from('clientes').select('id');
  expect(error?.message).toBe('refused');
  expect(data).toHaveLength(2000);
});

const clientes = () => supabase.from('clientes');
test.each([
  ['limit', () => clientes().select('id').limit(5000)],
  ['range', () => clientes().select('id').range(0, 1999)],
  ['single row', () => clientes().select('id').single()],
  ['maybe a row', () => clientes().select('id').eq('id', 'a').maybeSingle()],
  ['CSV', () => clientes().select('id').csv()],
  ['count only', () => clientes().select('id', { head: true, count: 'exact' })],
  ['write with returned rows', () => clientes().delete().eq('id', 'a').select('id')],
  ['procedure', () => supabase.rpc('get_subordinados_todos', { p_superior_id: 'a' })],
])('a request with its own window goes out once, unchanged: %s', async (_name, request) => {
  total = 2500;
  await request();
  expect(requests).toHaveLength(1);
  // `range(0, 1999)` includes both ends and therefore sends 2000. A limit of 1000 would mean that
  // the request had been turned into a page.
  expect([null, '5000', '2000']).toContain(requests[0]!.searchParams.get('limit'));
});
