/*
 * Runs the real client against stubbed storage and a stubbed `fetch`, to check what happens to a
 * session that wasn't renewed or that meets a wrong device clock. The client is imported inside
 * the tests, after their stubs are in place.
 */
import { expect, test, vi } from 'vitest';

test('whoever has a session that could not be renewed never reads as a stranger', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null });
  const send = vi.fn(async () => Response.json([]));
  vi.stubGlobal('fetch', send);
  const { supabase } = await import('./client');
  const { anonKey, backendUrl } = await import('./env');
  const read = () =>
    supabase.from('clientes').select('id').limit(1).setHeader('Authorization', `Bearer ${anonKey}`);

  expect((await read()).data).toEqual([]);
  // An entry under the session's key is enough, whatever it contains. The same read is now
  // rejected before it reaches `fetch`, so `send` stays at one call.
  stored.set(`sb-${new URL(backendUrl).hostname.split('.')[0]}-auth-token`, '{}');
  expect((await read()).error?.message).toContain('Failed to fetch');
  expect(send).toHaveBeenCalledTimes(1);
});

test('a phone that runs an hour fast keeps its session for as long as it lasts', async () => {
  // The server is 3660 seconds behind, so its `expires_at` lies 60 seconds in the device's past.
  // Counted from the device's own clock, about 3600 seconds remain.
  const serverNow = Math.floor(Date.now() / 1000) - 3_660;
  const session = { access_token: 'a.b.c', refresh_token: 'r', token_type: 'bearer', user: { id: '1' } };
  const answer = { ...session, expires_in: 3_600, expires_at: serverNow + 3_600 };
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json(answer)),
  );
  const { supabase } = await import('./client');
  const { data } = await supabase.auth.signInWithPassword({ email: 'a@b.c', password: 'x' });
  expect(data.session!.expires_at! - Date.now() / 1000).toBeGreaterThan(3_500);
});
