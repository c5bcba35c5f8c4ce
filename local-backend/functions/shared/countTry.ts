import type { RowsOf } from '../../server/functionRoutes';

/**
 * Counts one more try from an address and answers how many it made within a quarter of an hour. Count before you look:
 * many at once are no way around a limit.
 */
export async function countTry(
  asService: RowsOf,
  table: 'busca_tentativas' | 'console_tentativas',
  address: string | null,
): Promise<number> {
  const [made] = await asService<{ tries: number }>(
    `insert into private.${table} as t (endereco, tentativas) values ($1, 1)
     on conflict (endereco) do update set
       tentativas = case when t.desde < now() - interval '15 minutes' then 1 else t.tentativas + 1 end,
       desde = case when t.desde < now() - interval '15 minutes' then now() else t.desde end
     returning tentativas as tries`,
    [address ?? ''],
  );
  return made!.tries;
}
