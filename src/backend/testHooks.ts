import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';

function Caller({ call }: { call: () => void }) {
  call();
  return null;
}

/**
 * For tests of hooks without a page: `use` calls one as a component would, and hands back what it gives. Its reads
 * are carried out first.
 */
export function openHooks() {
  const client = new QueryClient({
    defaultOptions: { queries: { retry: false }, mutations: { retry: false } },
  });
  function draw<T>(hook: () => T): T {
    let given: { value: T } | undefined;
    const call = () => {
      given = { value: hook() };
    };
    renderToStaticMarkup(createElement(QueryClientProvider, { client }, createElement(Caller, { call })));
    return given!.value;
  }
  async function use<T>(hook: () => T): Promise<T> {
    const before = new Set(client.getQueryCache().getAll());
    draw(hook);
    const asked = client
      .getQueryCache()
      .getAll()
      .filter((query) => !before.has(query));
    await Promise.all(asked.map((query) => query.fetch()));
    return draw(hook);
  }
  return { client, use };
}
