/*
 * Reads the tables, foreign keys and functions of the schema `public` and arranges them for lookup
 * by name. A single query returns them as three JSON lists in one row; `readCatalog` then turns
 * the lists into maps and connects each function with the shape of the rows it returns. The result
 * is a snapshot: a later change of the schema shows up only when it is read again.
 */
import type { Database } from '../database';

export type Column = {
  name: string;
  type: string;
  isNullable: boolean;
  /** The SQL that fills the column when a row does not bring it. */
  defaultSql: string | null;
};
/**
 * Stands for views, materialized views, foreign tables and composite types as well, so
 * `primaryKey` may be empty. The columns keep the order they have in the database.
 */
export type Table = { id: number; name: string; primaryKey: string[]; columns: Map<string, Column> };

/** A foreign key as it stands in the table that points to another. */
export type ForeignKey = {
  constraint: string;
  table: string;
  /**
   * Pairs with `targetColumns` by position: the first column here points to the first one there,
   * and so on.
   */
  columns: string[];
  target: string;
  targetColumns: string[];
  /** No two rows point to the same one, so the way back leads to one row too. */
  isUnique: boolean;
};

export type Procedure = {
  name: string;
  parameters: { name: string; type: string; isRequired: boolean }[];
  returnsSet: boolean;
  returnsNothing: boolean;
  /** The columns of the reply; null when it is a plain value. */
  rows: Table | null;
};

export type Catalog = {
  tables: Map<string, Table>;
  foreignKeys: ForeignKey[];
  /**
   * A list for each name, since Postgres allows several functions with the same name and different
   * parameters.
   */
  procedures: Map<string, Procedure[]>;
};

type TableRow = { id: number; name: string; primary_key: string[]; columns: Column[] };
type ProcedureRow = {
  name: string;
  /**
   * `mode` is the letter Postgres uses: i for in, o for out, b for both, v for variadic, t for a
   * column of `returns table`.
   */
  arguments: { name: string; type: string; mode: string }[];
  default_count: number;
  returns_set: boolean;
  returns_nothing: boolean;
  /**
   * The id of the relation in `public` whose row type is returned, or 0 when the function returns
   * something else.
   */
  row_type: number;
};

/** What the schema `public` offers, so that every name in a request can be checked before it meets SQL. */
export async function readCatalog(db: Pick<Database, 'query'>): Promise<Catalog> {
  const { rows } = await db.query<{ tables: TableRow[]; keys: ForeignKey[]; procedures: ProcedureRow[] }>(
    catalogSql,
  );
  // The outer select has no `from`, so there is exactly one row, and its lists are empty rather
  // than null when nothing is found.
  const { tables: tableRows, keys, procedures: procedureRows } = rows[0]!;

  const all = tableRows.map(({ id, name, primary_key, columns }) => ({
    id,
    name,
    primaryKey: primary_key,
    columns: new Map(columns.map((column) => [column.name, column])),
  }));
  const byId = new Map(all.map((table) => [table.id, table]));

  const procedures = new Map<string, Procedure[]>();
  for (const row of procedureRows) {
    const inputs = row.arguments.filter(({ mode }) => 'ibv'.includes(mode));
    // Postgres lets defaults stand just at the end of the inputs, so their number is enough: with
    // three inputs and one default, positions 0 and 1 are required and 2 is not. A function that
    // returns rows of a known relation shares that `Table`; for others the shape comes from the
    // output parameters.
    const procedure: Procedure = {
      name: row.name,
      parameters: inputs.map(({ name, type }, index) => ({
        name,
        type,
        isRequired: index < inputs.length - row.default_count,
      })),
      returnsSet: row.returns_set,
      returnsNothing: row.returns_nothing,
      rows: byId.get(row.row_type) ?? rowsOfOutputs(row),
    };
    // Appends to the functions already found under this name; a plain `set` would keep just the
    // last overload.
    procedures.set(row.name, [...(procedures.get(row.name) ?? []), procedure]);
  }
  return { tables: new Map(all.map((table) => [table.name, table])), foreignKeys: keys, procedures };
}

function rowsOfOutputs(row: ProcedureRow): Table | null {
  const outputs = row.arguments.filter(({ mode }) => 'obt'.includes(mode));
  // A single `out` parameter makes the reply a bare value, whereas `returns table` with a single
  // column still counts as rows with that column.
  const isPlainValue = outputs.length === 0 || (outputs.length === 1 && outputs[0]!.mode !== 't');
  if (isPlainValue) return null;
  // Output parameters carry no not-null mark and no default, so null must be expected in each of
  // them.
  const columns = outputs.map(({ name, type }) => ({ name, type, isNullable: true, defaultSql: null }));
  return {
    id: 0,
    name: row.name,
    primaryKey: [],
    columns: new Map(columns.map((column) => [column.name, column])),
  };
}

/**
 * Keys are taken if both ends lie in `public`; copies that partitions inherit are left out by
 * `conparentid = 0`. `is_unique` needs a unique index without a predicate over exactly the key's
 * columns, in any order: for a key (a, b) an index on (b, a) counts, one on (a) or (a, b, c) does
 * not. `proallargtypes` is null when a function has inputs only; then `proargtypes` is read, which
 * counts from 0 instead of 1, hence `n - 1`. Generated columns get no default, and identity
 * columns get the `nextval` of their sequence.
 */
const catalogSql = `
with relations as (
  select c.oid, c.relname, c.reltype from pg_class c
  where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p', 'v', 'm', 'f', 'c')
), columns as (
  select a.attrelid, json_agg(json_build_object(
    'name', a.attname,
    -- Without its length: a value that is too long must be refused, not cut.
    'type', format_type(a.atttypid, -1),
    'isNullable', not a.attnotnull,
    'defaultSql', case
      when a.attgenerated <> '' then null
      when a.attidentity <> '' then
        format('nextval(%L)', pg_get_serial_sequence(a.attrelid::regclass::text, a.attname))
      else pg_get_expr(d.adbin, d.adrelid)
    end) order by a.attnum) as list
  from pg_attribute a
  join relations r on r.oid = a.attrelid
  left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
  where a.attnum > 0 and not a.attisdropped
  group by a.attrelid
), keys as (
  select k.conname, k.conrelid::regclass as id, s.relname as source, t.relname as target, k.conkey,
    (select json_agg(a.attname order by n.position) from unnest(k.conkey) with ordinality n (attnum, position)
      join pg_attribute a on a.attrelid = k.conrelid and a.attnum = n.attnum) as columns,
    (select json_agg(a.attname order by n.position) from unnest(k.confkey) with ordinality n (attnum, position)
      join pg_attribute a on a.attrelid = k.confrelid and a.attnum = n.attnum) as target_columns,
    exists (select from pg_index i where i.indrelid = k.conrelid and i.indisunique and i.indpred is null
      and i.indkey::int2[] @> k.conkey and i.indkey::int2[] <@ k.conkey) as is_unique
  from pg_constraint k
  join relations s on s.oid = k.conrelid
  join relations t on t.oid = k.confrelid
  where k.contype = 'f' and k.conparentid = 0
), procedures as (
  select p.proname, p.pronargdefaults, p.proretset, p.prorettype,
    (select coalesce(json_agg(json_build_object(
        'name', coalesce(p.proargnames[n], ''),
        'type', format_type((coalesce(p.proallargtypes, p.proargtypes::oid[]))[
          case when p.proallargtypes is null then n - 1 else n end], -1),
        'mode', coalesce(p.proargmodes[n], 'i')) order by n), '[]')
      from generate_series(1, coalesce(cardinality(p.proallargtypes), p.pronargs)) n) as arguments
  from pg_proc p
  where p.pronamespace = 'public'::regnamespace and p.prokind = 'f'
    and p.prorettype not in ('trigger'::regtype, 'event_trigger'::regtype)
)
select
  (select coalesce(json_agg(json_build_object('id', r.oid::int, 'name', r.relname, 'columns', coalesce(c.list, '[]'),
    'primary_key', (select coalesce(json_agg(a.attname), '[]') from pg_index i
      join pg_attribute a on a.attrelid = i.indrelid and a.attnum = any (i.indkey)
      where i.indrelid = r.oid and i.indisprimary))), '[]')
    from relations r left join columns c on c.attrelid = r.oid) as tables,
  (select coalesce(json_agg(json_build_object('constraint', conname, 'table', source, 'columns', columns,
    'target', target, 'targetColumns', target_columns, 'isUnique', is_unique) order by conname), '[]')
    from keys) as keys,
  (select coalesce(json_agg(json_build_object('name', proname, 'arguments', arguments,
    'default_count', pronargdefaults, 'returns_set', proretset, 'returns_nothing', prorettype = 'void'::regtype,
    'row_type', coalesce((select r.oid::int from relations r where r.reltype = prorettype), 0))), '[]')
    from procedures) as procedures`;
