/*
 * Generates the app's TypeScript types from the catalog of a database opened for the purpose.
 * `run` hands it to `databaseTypes`, which reads the catalog through `describe`, turns the rows
 * into nested blocks of text and lets `indented` lay them out. The result is compared with the
 * file on disk, and written only if it differs and `--check` is absent. Names are sorted because
 * that comparison needs the same text from an unchanged schema.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type Database, openDatabase } from './server/database';

const typesFile = fileURLToPath(new URL('../src/backend/types.ts', import.meta.url));

/**
 * `optional` means an insert may leave the column out, `generated` that it may not supply a value.
 * Field names must match the aliases in the query of `describe`.
 */
type Column = {
  table: string;
  name: string;
  type: string;
  nullable: boolean;
  optional: boolean;
  generated: boolean;
};
/**
 * `columns` and `target_columns` run in parallel: each column refers to the target at the same
 * position. `table` and `target` are `regclass` text, which equals the bare table name only while
 * `public` is in the search path.
 */
type Relationship = {
  table: string;
  name: string;
  columns: string[];
  target: string;
  target_columns: string[];
  one_to_one: boolean;
};
/**
 * `arguments` is null for a function without any, since `jsonb_agg` over no rows gives null.
 * `returned_columns` is filled only by `returns table (...)`.
 */
type SqlFunction = {
  name: string;
  arguments: { name: string; type: string; optional: boolean }[] | null;
  returned_columns: { name: string; type: string }[] | null;
  returned_type: string;
  returned_table: string | null;
  is_set: boolean;
};

const NUMBERS = new Set(['int2', 'int4', 'int8', 'float4', 'float8', 'numeric']);

/** The wire form of a value: dates, times and ids travel as text. */
function valueType(type: string, enums: ReadonlySet<string>): string {
  // PostgreSQL names an array type after its element with a leading underscore: `_int4` becomes
  // `number[]`.
  if (type.startsWith('_')) return `${valueType(type.slice(1), enums)}[]`;
  if (enums.has(type)) return `Database['public']['Enums']['${type}']`;
  if (NUMBERS.has(type)) return 'number';
  if (type === 'bool') return 'boolean';
  if (type === 'json' || type === 'jsonb') return 'Json';
  if (type === 'void') return 'undefined';
  return 'string';
}

async function describe(db: Database) {
  const read = async <T>(sql: string) => (await db.query<T>(sql)).rows;
  // An identity column counts as `generated` only if it is `always` so; `by default` makes it
  // merely optional. With three arguments and one default, only position 3 exceeds 3 - 1, so just
  // the last is optional. A link is one-to-one when a unique index without a condition covers
  // exactly its columns, in any order. Trigger functions and those belonging to an extension are
  // left out. The catalog does not mark view columns as not null, so they come out nullable.
  return {
    tables: await read<{ name: string; is_view: boolean }>(`
      select relname as name, relkind in ('v', 'm') as is_view from pg_class
      where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm')`),
    columns: await read<Column>(`
      select c.relname as table, a.attname as name, t.typname as type, not a.attnotnull as nullable,
        not a.attnotnull or a.atthasdef or a.attidentity <> '' as optional,
        a.attgenerated <> '' or a.attidentity = 'a' as generated
      from pg_attribute a join pg_class c on c.oid = a.attrelid join pg_type t on t.oid = a.atttypid
      where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p', 'v', 'm')
        and a.attnum > 0 and not a.attisdropped`),
    relationships: await read<Relationship>(`
      select f.conrelid::regclass::text as table, f.conname as name, f.confrelid::regclass::text as target,
        array(select attname::text from unnest(f.conkey) with ordinality k (num, i)
          join pg_attribute on attrelid = f.conrelid and attnum = num order by i) as columns,
        array(select attname::text from unnest(f.confkey) with ordinality k (num, i)
          join pg_attribute on attrelid = f.confrelid and attnum = num order by i) as target_columns,
        exists (select from pg_index u where u.indrelid = f.conrelid and u.indisunique and u.indpred is null
          and u.indnkeyatts = cardinality(f.conkey)
          and u.indkey::int2[] <@ f.conkey and u.indkey::int2[] @> f.conkey) as one_to_one
      from pg_constraint f join pg_class t on t.oid = f.confrelid
      where f.contype = 'f' and f.connamespace = 'public'::regnamespace
        and t.relnamespace = 'public'::regnamespace`),
    functions: await read<SqlFunction>(`
      select p.proname as name, p.proretset as is_set, r.typname as returned_type,
        case when r.typtype = 'c' then r.typname end as returned_table,
        (select jsonb_agg(jsonb_build_object(
            'name', arg_name, 'type', (select typname from pg_type where oid = arg_type),
            'optional', i > p.pronargs - p.pronargdefaults) order by i)
          from unnest(p.proargtypes::oid[], p.proargnames[1:p.pronargs]) with ordinality a (arg_type, arg_name, i)
        ) as arguments,
        (select jsonb_agg(jsonb_build_object(
            'name', arg_name, 'type', (select typname from pg_type where oid = arg_type)) order by i)
          from unnest(p.proallargtypes, p.proargmodes, p.proargnames) with ordinality a (arg_type, mode, arg_name, i)
          where mode = 't') as returned_columns
      from pg_proc p join pg_type r on r.oid = p.prorettype
      where p.pronamespace = 'public'::regnamespace and p.prokind = 'f' and r.typname <> 'trigger'
        and not exists (select from pg_depend where objid = p.oid and deptype = 'e')`),
    enums: await read<{ name: string; values: string[] }>(`
      select t.typname as name, array_agg(e.enumlabel::text order by e.enumsortorder) as values
      from pg_type t join pg_enum e on e.enumtypid = t.oid
      where t.typnamespace = 'public'::regnamespace group by t.typname`),
  };
}

/** Code points, not the machine's language: the file must come out the same everywhere. */
const byName = <T extends { name: string }>(list: T[]) =>
  list.toSorted((a, b) => (a.name < b.name ? -1 : a.name > b.name ? 1 : 0));

export async function databaseTypes(db: Database): Promise<string> {
  const { tables, columns, relationships, functions, enums } = await describe(db);
  const enumNames = new Set(enums.map(({ name }) => name));
  const typeOf = (type: string) => valueType(type, enumNames);
  const quoted = (names: string[]) => `[${names.map((name) => `'${name}'`).join(', ')}]`;
  // An empty block becomes `Record<never, never>` because `{}` would accept nearly any value. A
  // line may itself be a whole block, which gives the nesting.
  const block = (name: string, lines: string[]) =>
    lines.length > 0 ? `${name}: {\n${lines.join('\n')}\n};` : `${name}: Record<never, never>;`;

  /** The two ids of a salesperson, which the compiler keeps apart. */
  const personOf = ({ table, name }: Column): string | null => {
    // If `(company, seller)` refers to `(company_id, id)`, `seller` is at position 1 and matches
    // `id`, while `company` does not. A column outside the link has index -1, which yields
    // undefined and no match.
    const isSalesperson =
      (table === 'vendedores' && name === 'id') ||
      relationships.some(
        (link) =>
          link.table === table &&
          link.target === 'vendedores' &&
          link.target_columns[link.columns.indexOf(name)] === 'id',
      );
    // This must come before the test by name: a column called `vendedor_id` that refers to
    // `vendedores.id` is a `VendedorId`, and a `LoginId` only without such a link.
    if (isSalesperson) return 'VendedorId';
    const isLogin = name === 'vendedor_id' || (table === 'vendedores' && name === 'user_id');
    return isLogin ? 'LoginId' : null;
  };
  const tableBlock = ({ name, is_view }: (typeof tables)[number]) => {
    const own = byName(columns.filter(({ table }) => table === name));
    const nullable = (column: Column) =>
      `${personOf(column) ?? typeOf(column.type)}${column.nullable ? ' | null' : ''}`;
    // A generated column stays listed as `?: never`, so giving it a value fails to compile.
    // `Insert` asks whether each column is optional; `Update` makes them all so.
    const written = (isOptional: (column: Column) => boolean) =>
      own.map((column) =>
        column.generated
          ? `${column.name}?: never;`
          : `${column.name}${isOptional(column) ? '?' : ''}: ${nullable(column)};`,
      );
    const links = byName(relationships.filter(({ table }) => table === name)).map(
      (link) => `{
        foreignKeyName: '${link.name}';
        columns: ${quoted(link.columns)};
        isOneToOne: ${link.one_to_one};
        referencedRelation: '${link.target}';
        referencedColumns: ${quoted(link.target_columns)};
      },`,
    );
    return block(name, [
      block(
        'Row',
        own.map((column) => `${column.name}: ${nullable(column)};`),
      ),
      ...(is_view
        ? []
        : [
            block(
              'Insert',
              written(({ optional }) => optional),
            ),
            block(
              'Update',
              written(() => true),
            ),
          ]),
      links.length > 0 ? `Relationships: [\n${links.join('\n')}\n];` : 'Relationships: [];',
    ]);
  };

  // Arguments also take null, because PostgreSQL has no not-null declaration for them.
  const functionBlock = (fn: SqlFunction) => {
    const args = (fn.arguments ?? []).map(
      ({ name, type, optional }) => `${name}${optional ? '?' : ''}: ${typeOf(type)} | null;`,
    );
    // Returned columns come first: a function that returns a table of several columns has the type
    // `record`, which `typeOf` would turn into `string`.
    const one = fn.returned_columns
      ? `{ ${fn.returned_columns.map(({ name, type }) => `${name}: ${typeOf(type)};`).join(' ')} }`
      : fn.returned_table
        ? `Database['public']['Tables']['${fn.returned_table}']['Row']`
        : typeOf(fn.returned_type);
    return block(fn.name, [
      args.length > 0 ? `Args: { ${args.join(' ')} };` : 'Args: never;',
      `Returns: ${fn.is_set ? `(${one})[]` : one};`,
      ...(fn.returned_table
        ? [
            `SetofOptions: { from: '*'; to: '${fn.returned_table}'; isOneToOne: ${!fn.is_set}; isSetofReturn: ${fn.is_set} };`,
          ]
        : []),
    ]);
  };

  // The blocks arrive unevenly indented, which `indented` corrects. This text is part of the
  // comparison, so an edit here makes `--check` fail until the file is written again.
  return indented(`// Written by \`npm run types\` from the tables in local-backend/schema. Changes belong there.
import type { LoginId, VendedorId } from '@/shared/ids';

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];

export type Database = {
  __InternalSupabase: { PostgrestVersion: '13' };
  public: {
    ${block('Tables', byName(tables.filter(({ is_view }) => !is_view)).map(tableBlock))}
    ${block('Views', byName(tables.filter(({ is_view }) => is_view)).map(tableBlock))}
    ${block('Functions', byName(functions).map(functionBlock))}
    ${block(
      'Enums',
      byName(enums).map(({ name, values }) => `${name}: ${values.map((value) => `'${value}'`).join(' | ')};`),
    )}
    CompositeTypes: Record<never, never>;
  };
};

type Tables = Database['public']['Tables'];
/** A row as it is read, as it is inserted, and as a part of it is changed. */
export type Row<T extends keyof Tables> = Tables[T]['Row'];
export type Insert<T extends keyof Tables> = Tables[T]['Insert'];
export type Update<T extends keyof Tables> = Tables[T]['Update'];
`);
}

/** Two spaces for each open bracket, counted over whole lines. */
function indented(text: string): string {
  let depth = 0;
  return text
    .split('\n')
    .map((line) => line.trim())
    .map((line) => {
      const opened = line.match(/[{[]/g)?.length ?? 0;
      const closed = line.match(/[}\]]/g)?.length ?? 0;
      // A line that starts with a closing bracket belongs one level out: at depth 2, `};` gets two
      // spaces and leaves depth 1. A line that opens and closes equally often leaves the depth as
      // it was.
      const own = /^[}\]]/.test(line) ? depth - 1 : depth;
      depth += opened - closed;
      return line && '  '.repeat(own) + line;
    })
    .join('\n');
}

async function run(check: boolean) {
  const { db } = await openDatabase();
  // Closes the database even if reading the catalog fails.
  const text = await databaseTypes(db).finally(() => db.close());
  // A missing file counts as empty text, so it is written, or reported under `--check`.
  const current = existsSync(typesFile) ? readFileSync(typesFile, 'utf8') : '';
  if (text === current) return;
  if (check) {
    console.error('src/backend/types.ts não corresponde ao esquema: execute "npm run types".');
    process.exitCode = 1;
    return;
  }
  writeFileSync(typesFile, text);
}

// Runs only when started directly, so importing `databaseTypes` neither opens a database nor
// writes the file.
if (process.argv[1] === fileURLToPath(import.meta.url)) await run(process.argv.includes('--check'));
