import { expect, test, vi } from 'vitest';

// The client wants one to exist as soon as it is loaded; nothing here listens to changes.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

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
  stored.set(`sb-${new URL(backendUrl).hostname.split('.')[0]}-auth-token`, '{}');
  expect((await read()).error?.message).toContain('Failed to fetch');
  expect(send).toHaveBeenCalledTimes(1);
});
