import { dataOrThrow, supabase } from './client';
import type { Database, Insert, Row, Update } from './types';

type Tables = Database['public']['Tables'];
export type TableWithId = {
  [T in keyof Tables]: Tables[T]['Row'] extends { id: string | number } ? T : never;
}[keyof Tables];
export type Id<T extends TableWithId> = Row<T>['id'];

/** The backend answers "done" also when the row is gone or belongs to somebody else: then nothing was written. */
function theOne<T>(rows: T[]): T {
  const [row] = rows;
  if (!row) throw new Error('O registro não existe mais ou você não tem permissão para alterá-lo.');
  return row;
}

/** Refuses what the table has no column for: TypeScript lets more fields pass wherever an object isn't written in place. */
type NoOthers<Given, Known> = { [Field in Exclude<keyof Given, keyof Known>]: never };

// One table's name stands in for all: the client cannot follow a table chosen by a variable.
const rowsOf = (table: TableWithId) => supabase.from(table as 'produtos');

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

/** Writes a row that may be there already, recognised by the unique columns `key` (`'tenant_id,codigo'`). */
export async function upsertRow<T extends keyof Tables, Given extends Insert<T>>(
  table: T,
  row: Given & NoOthers<Given, Insert<T>>,
  key: string,
): Promise<Row<T>> {
  const written = supabase
    .from(table as 'produtos')
    .upsert(row as never, { onConflict: key })
    .select();
  return theOne(dataOrThrow(await written)) as unknown as Row<T>;
}

/** Changes the given columns of one row and answers the whole row; without any, it only has to be there still. */
export async function updateRow<T extends TableWithId, Given extends Update<T>>(
  table: T,
  id: Id<T>,
  columns: Given & NoOthers<Given, Update<T>>,
): Promise<Row<T>> {
  const rows = rowsOf(table);
  const isChange = Object.values(columns).some((value) => value !== undefined);
  const written = isChange
    ? rows
        .update(columns as never)
        .eq('id', id as string)
        .select()
    : rows.select().eq('id', id as string);
  return theOne(dataOrThrow(await written)) as unknown as Row<T>;
}

export async function deleteRow<T extends TableWithId>(table: T, id: Id<T>): Promise<void> {
  theOne(
    dataOrThrow(
      await rowsOf(table)
        .delete()
        .eq('id', id as string)
        .select('id'),
    ),
  );
}
