/*
 * Tries the refresh after a write on a real query client without a server: which queries become
 * stale, and what becomes of reads that are under way at that moment.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, test } from 'vitest';
import { queryOptions, refreshTables } from './queries';

test('a write makes stale what rests on its tables, also through a procedure and what follows from it', async () => {
  const client = new QueryClient();
  const queries = {
    orders: queryOptions({ queryKey: ['vendas-hoje'], reads: ['pedidos'], queryFn: () => 1 }),
    stock: queryOptions({ queryKey: ['estoque'], reads: ['produtos'], queryFn: () => 1 }),
    goals: queryOptions({ queryKey: ['metas'], reads: ['metas_vendas'], queryFn: () => 1 }),
  };
  for (const query of Object.values(queries)) await client.prefetchQuery(query);
  await refreshTables(client, 'create_pedido_com_itens');
  const isStale = (query: { queryKey: readonly unknown[] }) =>
    client.getQueryState(query.queryKey)?.isInvalidated;
  expect(Object.values(queries).map(isStale)).toEqual([true, true, false]);
});

test('what is being read while a row is written is read again: for the first time, or though its screen was left', async () => {
  const client = new QueryClient();
  let rows = ['antes'];
  const answers: (() => void)[] = [];
  const orders = queryOptions({
    queryKey: ['pedidos'],
    reads: ['pedidos'],
    queryFn: () => {
      // The rows are taken when the read begins but delivered only when the test says so, as with
      // a server that has read before the write.
      const seen = rows;
      return new Promise<string[]>((resolve) => answers.push(() => resolve(seen)));
    },
  });
  const stop = new QueryObserver(client, orders).subscribe(() => {});
  rows = ['antes', 'depois'];
  // Not awaited: the read it waits for is answered only by the next line.
  void refreshTables(client, 'pedidos');
  answers[0]!();
  // The first answer brings the old rows, so a second read has to follow by itself.
  await expect.poll(() => answers.length).toBe(2);
  answers[1]!();
  await expect.poll(() => client.getQueryData(['pedidos'])).toEqual(rows);

  void client.refetchQueries();
  // Without its observer the query is inactive, while its read of the older rows still goes on.
  stop();
  rows = ['depois'];
  void refreshTables(client, 'pedidos');
  for (const answer of answers) answer();
  await expect.poll(() => client.getQueryData(['pedidos'])).toEqual(rows);
});
