import { seenWith } from '@/shared/changedColumns';
import { usersOf } from '@/shared/errors';
import { dataOrThrow, supabase } from './client';
import type { Database, Insert, Row, Update } from './types';
import { rememberOwnWrite, writeOverSeen } from './writeOverSeen';

type Tables = Database['public']['Tables'];
export type TableWithId = {
  [T in keyof Tables]: Tables[T]['Row'] extends { id: string | number } ? T : never;
}[keyof Tables];
export type Id<T extends TableWithId> = Row<T>['id'];

/**
 * Answers the rows that an `update` or `delete` with a `select` has changed. The backend answers "done" also when the
 * rows are gone or belong to somebody else: `expected` is how many there must be, or 'any' where none is fine, too.
 */
export async function changeRows<Found>(
  query: PromiseLike<{ data: Found[] | null; error: { message: string } | null }>,
  expected: number | 'any',
  refusal?: string,
): Promise<Found[]> {
  return counted(dataOrThrow(await query) ?? [], expected, refusal);
}

function counted<Found>(rows: Found[], expected: number | 'any', refusal?: string): Found[] {
  if (expected === 'any' || rows.length >= expected) return rows;
  if (refusal) throw new Error(refusal);
  throw new Error(
    rows.length === 0
      ? 'O registro não existe mais ou você não tem permissão para alterá-lo.'
      : `Só ${rows.length} de ${expected} registros foram alterados: os outros não existem mais ou você não tem permissão para alterá-los.`,
  );
}

/** Refuses what the table has no column for: TypeScript lets more fields pass wherever an object isn't written in place. */
type NoOthers<Given, Known> = { [Field in Exclude<keyof Given, keyof Known>]: never };

/** One table's name stands in for all: the client cannot follow a table chosen by a variable. */
export const rowsOf = (table: string) => supabase.from(table as 'produtos');

/** With an id made before the first attempt, saving again after a lost answer finds the row and goes on. */
export async function insertRow<T extends TableWithId, Given extends Insert<T> & { id: Id<T> }>(
  table: T,
  row: Given & NoOthers<Given, Insert<T>>,
): Promise<Row<T>> {
  const inserted = await rowsOf(table)
    .insert(row as never)
    .select()
    .single();
  if (inserted.error?.code !== '23505') return dataOrThrow(inserted) as unknown as Row<T>;
  const { id, ...columns } = row;
  const earlier = await rowsOf(table)
    .update(columns as never)
    .eq('id', id as string)
    .select();
  // Where there is none, the new row is refused for what it shares with another one.
  return (dataOrThrow(earlier)[0] ?? dataOrThrow(inserted)) as unknown as Row<T>;
}

/**
 * Writes a row that may be there already, recognised by the unique columns `key` (`'tenant_id,codigo'`). Of one that is
 * there give the changes alone, from `changedColumns` or `useChanges`: what colleagues changed stays.
 */
export async function upsertRow<T extends keyof Tables, Given extends Insert<T>>(
  table: T,
  row: Given & NoOthers<Given, Insert<T>>,
  key: string,
): Promise<Row<T>> {
  const seen = seenWith(row);
  if (seen) {
    const columns = Object.entries(row);
    const names = new Set(key.split(','));
    const match = Object.fromEntries(columns.filter(([name]) => names.has(name)));
    const changes = Object.fromEntries(columns.filter(([name]) => !names.has(name)));
    const [changed] = await writeOverSeen(table, match, changes, seen);
    if (changed) return changed as unknown as Row<T>;
  }
  const written = supabase
    .from(table as 'produtos')
    .upsert(row as never, { onConflict: key })
    .select();
  return (await changeRows(written, 1))[0] as unknown as Row<T>;
}

/**
 * Changes the given columns of one row and answers the whole row; without any, it only has to be there still. Where
 * they come from `changedColumns` or `useChanges`, what somebody else has changed meanwhile is merged or asked about.
 */
export async function updateRow<T extends TableWithId, Given extends Update<T>>(
  table: T,
  id: Id<T>,
  columns: Given & NoOthers<Given, Update<T>>,
): Promise<Row<T>> {
  const isChange = Object.values(columns).some((value) => value !== undefined);
  if (isChange) {
    const written = await updateMatching(table, { id } as Partial<Row<T>>, columns as Update<T>);
    return counted(written, 1)[0] as Row<T>;
  }
  const unchanged = rowsOf(table)
    .select()
    .eq('id', id as string);
  return (await changeRows(unchanged, 1))[0] as unknown as Row<T>;
}

/** The same for a row that may have moved on: changes it while it is still as `match` says, or answers none. */
export async function updateMatching<T extends keyof Tables>(
  table: T,
  match: Partial<Row<T>>,
  columns: Update<T>,
): Promise<Row<T>[]> {
  const seen = seenWith(columns);
  if (!seen) rememberOwnWrite(table, match, columns);
  const written = seen
    ? await writeOverSeen(table, match, columns, seen)
    : dataOrThrow(
        await supabase
          .from(table as 'produtos')
          .update(columns as never)
          .match(match)
          .select(),
      );
  return written as unknown as Row<T>[];
}

export async function deleteRow<T extends TableWithId>(table: T, id: Id<T>): Promise<void> {
  await changeRows(
    rowsOf(table)
      .delete()
      .eq('id', id as string)
      .select('id'),
    1,
  );
}

type Retired = 'grupos_perguntas' | 'perguntas' | 'operacoes_promotor';

/** For what people delete so as not to see it again: where others' work names the row, it is only switched off. */
export async function retireRow(table: Retired, id: string): Promise<void> {
  try {
    await deleteRow(table, id);
  } catch (error) {
    if (!usersOf(error)) throw error;
    await updateRow(table, id, { ativo: false });
  }
}
