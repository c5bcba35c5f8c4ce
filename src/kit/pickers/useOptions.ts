import { useMemo } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import type { PickerOption } from './pickerOptions';

export type OptionsProps<Row> = {
  /** With `toOption`, they stand before those of the query. */
  options?: readonly PickerOption[];
  /** What the options are read with: the field tells that they are still coming, or why they don't. */
  query?: QueryLike<readonly Row[]>;
  /** Makes an option of each row that the query answers; null leaves the row out. */
  toOption?: (row: Row) => PickerOption | null;
};

const NO_OPTIONS: readonly PickerOption[] = [];

export function useOptions<Row>({ options = NO_OPTIONS, query, toOption }: OptionsProps<Row>) {
  const rows = query?.data;
  const all = useMemo(() => {
    if (!toOption || !rows) return options;
    return [...options, ...rows.map(toOption).filter((option) => option !== null)];
  }, [options, rows, toOption]);
  return { options: all, ...stateOfQuery(query) };
}

export function stateOfQuery(query: QueryLike<unknown> | undefined) {
  if (!query || query.data !== undefined) return { isLoading: false, failed: undefined };
  const isFailed = query.fetchStatus === 'paused' || (query.isError && !query.isFetching);
  return { isLoading: query.isFetching, failed: isFailed ? query : undefined };
}

/** Stands for a chosen value whose option is not there: an id says nothing to anybody, a code does. */
export function unnamed(value: string, { isLoading, failed }: ReturnType<typeof stateOfQuery>): string {
  if (!/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/.test(value)) return value;
  if (isLoading) return 'Carregando…';
  return failed ? 'Nome não carregado' : 'Fora da lista';
}

/** For rows that are known by their name alone. */
export const namedOption = ({ id, nome }: { id: string; nome: string }): PickerOption => ({
  value: id,
  label: nome,
});
