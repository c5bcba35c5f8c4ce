/*
 * Turns a request's body, filters and options into the text of one insert, update or delete. Names
 * of columns to write are looked up in the table's catalog entry before they reach the text, and
 * row values travel as one JSON parameter that Postgres unpacks with the catalog's column types.
 * The parameters gather in the `ReadSql` that the caller hands in, so a text is valid only with
 * the value list of that same object. Each statement names its table `target`, which lets a caller
 * append `returning target.*`.
 */
import type { Column, Table } from './catalog';
import { type ReadSql, sourceOf } from './readSql';
import { RequestError } from './requestError';
import { quoteName } from './sql';
import type { Condition } from './syntax';

type Row = Record<string, unknown>;

export type InsertOptions = {
  /** The columns to write; without them those of the first row, which all rows must share. */
  columns: string[] | null;
  /** Fields that a row leaves out get the column's default instead of null. */
  fillsDefaults: boolean;
  onDuplicate: 'merge' | 'ignore' | null;
  conflictColumns: string[] | null;
};

export function insertSql(sql: ReadSql, table: Table, body: unknown, options: InsertOptions): string {
  const rows = rowsOf(body);
  const names = options.columns ?? sharedKeys(rows);
  const columns = names.map((name) => writableColumn(table, name));
  const target = `insert into ${sourceOf(table)} as target`;
  // SQL allows no empty column list. `[]` therefore selects nothing and inserts no row, while `{}`
  // inserts a row of defaults.
  if (columns.length === 0) {
    return rows.length === 0
      ? `${target} select * from ${sourceOf(table)} where false`
      : `${target} default values`;
  }

  const defaults = options.fillsDefaults
    ? columns.filter(({ name, defaultSql }) => defaultSql && rows.some((row) => !Object.hasOwn(row, name)))
    : [];
  // The right side of `||` wins: with a default of 1.5, `{"preco": 3}` keeps its 3, and a null
  // that was given stays null.
  const filled = defaults.map(({ name, defaultSql }) => `${sql.values.add(name)}, ${defaultSql}`);
  // Plain JSON keeps its fields in order, which columns of that type show; defaults can be laid under `jsonb` only.
  const json = filled.length > 0 ? 'jsonb' : 'json';
  const row = filled.length > 0 ? `jsonb_build_object(${filled.join(', ')}) || item` : 'item';
  const list = columns.map(({ name }) => quoteName(name));
  return [
    `${target} (${list.join(', ')}) select ${list.map((name) => `given.${name}`).join(', ')}`,
    `from ${json}_array_elements(${sql.values.addAs(JSON.stringify(rows), json)}) item,`,
    `lateral ${json}_to_record(${row}) as given(${definitions(columns)})`,
    onConflict(table, columns, options),
  ].join(' ');
}

function onConflict(table: Table, columns: Column[], options: InsertOptions): string {
  // With neither named columns nor a primary key there is nothing to match on. The insert then
  // stays plain, and a duplicate raises the database's own error.
  const keys = options.conflictColumns ?? table.primaryKey;
  if (!options.onDuplicate || keys.length === 0) return '';
  const key = keys.map((name) => quoteName(writableColumn(table, name).name)).join(', ');
  if (options.onDuplicate === 'ignore') return `on conflict (${key}) do nothing`;
  // `excluded` is the row that met the conflict. Columns that are not written keep their stored
  // values.
  const changes = columns.map(({ name }) => `${quoteName(name)} = excluded.${quoteName(name)}`);
  return `on conflict (${key}) do update set ${changes.join(', ')}`;
}

export function updateSql(
  sql: ReadSql,
  table: Table,
  body: unknown,
  conditions: Condition[],
  columnNames: string[] | null,
): string {
  // Only the first row counts here, and an empty list acts like `{}`.
  const [row = {}] = rowsOf(body);
  const columns = (columnNames ?? Object.keys(row)).map((name) => writableColumn(table, name));
  requireConditions('UPDATE', conditions);
  const where = sql.conditions(conditions, table, 'target');
  // Nothing to set is no error: no row changes.
  if (columns.length === 0) return `delete from ${sourceOf(table)} as target where false and ${where}`;
  const changes = columns.map(({ name }) => `${quoteName(name)} = given.${quoteName(name)}`);
  return [
    `update ${sourceOf(table)} as target set ${changes.join(', ')}`,
    `from json_to_record(${sql.values.addAs(JSON.stringify(row), 'json')}) as given(${definitions(columns)})`,
    `where ${where}`,
  ].join(' ');
}

export function deleteSql(sql: ReadSql, table: Table, conditions: Condition[]): string {
  requireConditions('DELETE', conditions);
  return `delete from ${sourceOf(table)} as target where ${sql.conditions(conditions, table, 'target')}`;
}

/** One forgotten filter would change a whole table. */
function requireConditions(deed: string, conditions: Condition[]): void {
  if (conditions.length === 0) throw new RequestError(400, '21000', `${deed} requires a WHERE clause`);
}

const definitions = (columns: Column[]) =>
  columns.map(({ name, type }) => `${quoteName(name)} ${type}`).join(', ');

function writableColumn(table: Table, name: string): Column {
  const column = table.columns.get(name);
  if (column) return column;
  // The route takes this refusal as a sign that its catalog may be stale, reads it again and
  // builds the statement once more.
  throw new RequestError(
    400,
    'PGRST204',
    `Could not find the '${name}' column of '${table.name}' in the schema cache`,
  );
}

function rowsOf(body: unknown): Row[] {
  const rows = Array.isArray(body) ? body : [body];
  // `every` holds for an empty list, so `[]` passes as no rows; a body of null becomes `[null]`
  // and is refused.
  if (rows.every((row) => typeof row === 'object' && row !== null && !Array.isArray(row))) return rows;
  throw new RequestError(400, 'PGRST102', 'Empty or invalid json');
}

function sharedKeys(rows: Row[]): string[] {
  const keys = Object.keys(rows[0] ?? {});
  // Equal length plus containment means equal key sets in whatever order: `{a, b}` fits `{b, a}`,
  // but `{a}` does not. Otherwise a key found in later rows alone would be dropped silently.
  const areShared = rows.every(
    (row) => Object.keys(row).length === keys.length && keys.every((key) => Object.hasOwn(row, key)),
  );
  if (!areShared) throw new RequestError(400, 'PGRST102', 'All object keys must match');
  return keys;
}
