/**
 * Writes records from outside into a company's table: the one way for databases, REST sources and webhooks.
 *
 *   const importer = await openImport(context, { tenantId, table, fields, keys });
 *   const { inserted, updated, errors } = await importer.write(records);   // as often as records come
 *   const deactivated = await importer.deactivateAbsent(allRecords);       // only once the source was read whole
 *   const result = await importer.replace(context, allRecords, check);     // in place of `write`: empties first
 *   const { rows, errors } = await importer.preview(records);              // writes nothing
 *   await runPostImportSql(context, tenantId, sql);                        // throws words for the administrator
 *
 * What `deactivateAbsent` has switched off comes back when it is written again.
 *
 * It works with the rights of an administrator of that company, so row security keeps it inside. Of the tables it
 * knows those of `private.importable_tables()` only. A record that fails is told in `errors`, and the others go on; what
 * `openImport` throws as `ImportRefused` are words for the administrator, too.
 */
import { importedDate, importedValue, truthOf } from '../../../src/integration/rules/importedValue';
import { groupBy } from '../../../src/shared/groupBy';
import { refusedColumn } from '../../../src/shared/refusedColumn';
import { valueText } from '../../../src/shared/text';
import type { FunctionContext, RowsOf } from '../../server/functionRoutes';
import { quoteName } from '../../server/rest/sql';
import { explainQueryError, queryableOf } from './readTypedQuery';
import { judgeChanges, QueryRefused } from './typedQuery';

export type SourceRecord = Readonly<Record<string, unknown>>;
export type Lookup = { lookup_table: string; match_column: string; return_column: string };

export type ImportField = {
  /** The record's own field, or a path into it such as "endereco.cidade". */
  source: string;
  /** A column of the table, or with `isCustom` the key of an own field kept in `campos_custom`. */
  target: string;
  isCustom?: boolean;
  lookup?: Lookup;
};

export type ImportPlan = {
  tenantId: string;
  /** Whose rights are used where he still administers the company. */
  userId?: string | null;
  /** `estoque` stands for stock in `produtos`: it changes products and makes none. */
  table: string;
  fields: readonly ImportField[];
  /** The columns that recognise a row. Without any, the table's own key is taken. */
  keys?: readonly string[];
  /** What is known already is skipped with `ignore`. */
  strategy?: 'upsert' | 'ignore';
  /** What a code without its row does: leave the column as it is and tell, fail the record, or make the row. */
  onMissingLookup?: 'warn' | 'fail' | 'create';
};

/** `updated` counts every known record that now stands as in the source. */
export type ImportResult = { inserted: number; updated: number; errors: string[] };

export class ImportRefused extends Error {}

type Column = { name: string; type: string; required: boolean; standard: string | null };
type MappedRow = { values: Record<string, unknown>; name: string; identity: string };

const ROWS_AT_ONCE = 500;

/** In `situacao_codigo`. */
const CANCELLED_IN_ERP = 261;

/** Somebody whose rights reach exactly this company: the given person if he may, else its first administrator. */
async function administratorOf(
  { asService }: Pick<FunctionContext, 'asService'>,
  tenantId: string,
  userId?: string | null,
): Promise<string> {
  const [admin] = await asService<{ user_id: string }>(
    `select m.user_id
     from tenant_members m join profiles p on p.id = m.user_id
     where m.tenant_id = $1 and m.ativo and p.aprovado and p.ativo
       and exists (select from user_roles r where r.user_id = m.user_id and r.role = 'admin')
       and m.id = (select id from tenant_members where user_id = m.user_id and ativo order by created_at, id limit 1)
     order by m.user_id::text = $2 desc nulls last, m.created_at, m.id
     limit 1`,
    [tenantId, userId ?? null],
  );
  if (!admin) throw new ImportRefused('A empresa não tem administrador ativo em nome de quem importar');
  return admin.user_id;
}

export function valueAt(record: SourceRecord, path: string): unknown {
  if (path in record) return record[path];
  let value: unknown = record;
  for (const part of path.split('.')) value = (value as SourceRecord | null | undefined)?.[part];
  return value;
}

/** What Brazilian systems write and the database would refuse, or take for another day or amount. */
export function asColumnValue(value: unknown, type: string): unknown {
  if (value === undefined || value === null) return null;
  if (typeof value !== 'string') return value instanceof Date ? value.toISOString() : value;
  const text = value.trim();
  if (text === '') return null;
  if (type === 'boolean') return truthOf(text) ?? text;
  if (/^(numeric|integer|bigint|smallint|double|real)/.test(type)) {
    const number = text.includes(',') ? text.replaceAll('.', '').replace(',', '.') : text;
    return /^(integer|bigint|smallint)/.test(type) ? number.replace(/\.0+$/, '') : number;
  }
  if (type === 'json' || type === 'jsonb') {
    try {
      return JSON.parse(text);
    } catch {
      return text;
    }
  }
  if (/^(date|timestamp)/.test(type)) return importedDate(text);
  return text;
}

/** A source may lag behind: an order that was cancelled, here or there, stays so. */
function unlessCancelled(column: string, value: string): string {
  if (column === 'status')
    return `case when lower(t.status) in ('cancelled', 'cancelado') then 'cancelled' else ${value} end`;
  if (column === 'situacao_codigo')
    return `case t.situacao_codigo when ${CANCELLED_IN_ERP} then t.situacao_codigo else ${value} end`;
  return value;
}

/** A pair that was linked anew has several links, and one active one at most: the last stands for it. */
const IS_LAST_LINK = `and not exists (
  select from clientes_vendedores l where (l.cliente_id, l.vendedor_id) = (t.cliente_id, t.vendedor_id)
    and (l.ativo, l.data_vinculo, l.id) > (t.ativo, t.data_vinculo, t.id))`;

const DEADLOCK = '40P01';
const MOST_TRIES = 5;

const reasons: { readonly [code: string]: string } = {
  '23503': 'refere-se a um registro que não existe nesta empresa',
  '23505': 'já existe outro registro com este código',
  '42501': 'o administrador da empresa não pode gravar este registro',
};

const emptyColumn = /^null value in column "(.+?)"/;

/** Only what the database says about the row itself; a lost connection is no fault of the record. */
function refusalOf(error: unknown, row?: MappedRow['values'], table = ''): string | null {
  const { code, message = '' } = error as { code?: unknown; message?: string };
  if (typeof code !== 'string' || !/^(22|23|42501|P0001)/.test(code)) return null;
  const empty = emptyColumn.exec(message)?.[1];
  if (empty) return `falta ${empty}`;
  if (reasons[code]) return reasons[code];
  const column = refusedColumn(message, row ?? {}, table);
  if (!column) return code === '23514' ? 'um dos valores está fora do permitido' : explainQueryError(error);
  return `o valor ${valueText(row![column])} não é permitido em ${column}`;
}

/** Within a transaction: a statement that fails is undone alone, and the others go on. */
const eachByItself =
  (run: RowsOf): RowsOf =>
  async <Row>(sql: string, values?: unknown[]) => {
    try {
      return await run<Row>(sql, values, 'savepoint statement');
    } catch (error) {
      await run('rollback to statement');
      throw error;
    } finally {
      await run('release statement');
    }
  };

export async function openImport(context: Pick<FunctionContext, 'asService' | 'asPerson'>, plan: ImportPlan) {
  const { asService } = context;
  const table = plan.table === 'estoque' ? 'produtos' : plan.table;
  const person = await administratorOf(context, plan.tenantId, plan.userId);
  const rows: RowsOf = context.asPerson(person);
  const columnsOf = async (name: string) =>
    asService<Column>('select * from private.importable_columns($1)', [name]);
  const known = new Map((await columnsOf(table)).map((column) => [column.name, column]));
  if (known.size === 0) throw new ImportRefused(`A tabela "${table}" não recebe importações`);

  const fields = plan.fields.filter(({ target }) => target);
  const closed = fields.find(({ target, isCustom }) => !known.has(isCustom ? 'campos_custom' : target));
  if (closed) throw new ImportRefused(`A coluna "${closed.target}" de ${table} não recebe importações`);
  if (fields.length === 0) throw new ImportRefused('Nenhum campo está mapeado');
  const targets = new Set(fields.filter(({ isCustom }) => !isCustom).map(({ target }) => target));

  const keys = [...(plan.keys ?? [])].filter((name) => name !== 'tenant_id');
  if (keys.length === 0) {
    const own = await asService<{ columns: string[] }>('select columns from private.import_keys($1)', [
      table,
    ]);
    keys.push(...(own.find(({ columns }) => columns.every((name) => targets.has(name)))?.columns ?? []));
  }
  if (keys.length === 0) throw new ImportRefused('Escolha a chave que identifica cada registro');
  const unmapped = keys.find((name) => !targets.has(name));
  if (unmapped) throw new ImportRefused(`A chave "${unmapped}" não está mapeada`);

  const neededByNew = [...known.values()].filter(
    ({ name, required, standard }) => required && standard === null && !targets.has(name),
  );
  const makesNew = plan.table !== 'estoque' && neededByNew.length === 0;

  /** By lookup, then by code. A code without a row stays missing until the next run. */
  const found = new Map<string, Map<string, unknown>>();
  const lookupName = ({ lookup_table, match_column, return_column }: Lookup) =>
    `${lookup_table}.${match_column}.${return_column}`;

  async function findCodes(lookup: Lookup, codes: readonly string[], mayCreate: boolean) {
    const name = lookupName(lookup);
    const cache = found.get(name) ?? new Map<string, unknown>();
    found.set(name, cache);
    const open = [...new Set(codes)].filter((code) => !cache.has(code));
    if (open.length === 0) return;
    const columns = await asService<{ column_name: string }>(
      // Goals and visits name their salesperson by the login.
      `select column_name from get_table_columns($1)
       union select 'user_id' where $1 = 'vendedores'`,
      [lookup.lookup_table],
    );
    for (const column of [lookup.match_column, lookup.return_column])
      if (!columns.some(({ column_name }) => column_name === column))
        throw new ImportRefused(`A busca em "${lookup.lookup_table}.${column}" não é possível`);
    const [from, match, returned] = [lookup.lookup_table, lookup.match_column, lookup.return_column].map(
      quoteName,
    );
    // Who has no login yet is found by his own id.
    const returnedValue = lookup.return_column === 'user_id' ? 'coalesce(user_id, id)' : returned;
    const read = async (wanted: readonly string[]) => {
      const matches = await rows<{ code: string; value: unknown }>(
        `select ${match}::text as code, to_jsonb(${returnedValue}) as value from ${from} where ${match}::text = any ($1::text[])`,
        [wanted],
      );
      for (const { code, value } of matches) cache.set(code, value);
    };
    await read(open);
    const missing = open.filter((code) => !cache.has(code));
    if (missing.length > 0 && mayCreate && plan.onMissingLookup === 'create') {
      // The code stands in for names until somebody gives them.
      const filled = (await columnsOf(lookup.lookup_table)).filter(
        (column) =>
          column.name === lookup.match_column ||
          (column.required && column.standard === null && column.type === 'text'),
      );
      for (const code of missing) {
        const names = filled.map((column) => quoteName(column.name)).join(', ');
        const values = filled.map(() => '$1').join(', ');
        await rows(`insert into ${from} (${names}) values (${values})`, [code]).catch((error) => {
          if (!refusalOf(error)) throw error;
        });
      }
      await read(missing);
    }
    for (const code of missing) if (!cache.has(code)) cache.set(code, undefined);
  }

  async function map(
    records: readonly SourceRecord[],
    errors: string[],
    { mayCreate = false, only = fields } = {},
  ) {
    for (const { lookup, source } of only) {
      if (!lookup) continue;
      const codes = records.map((record) => valueAt(record, source)).filter((value) => value != null);
      await findCodes(lookup, codes.map((code) => valueText(code).trim()).filter(Boolean), mayCreate);
    }
    const mapped: MappedRow[] = [];
    const unknownCodes = new Map<string, { first: string; count: number }>();
    eachRecord: for (const record of records) {
      const values: Record<string, unknown> = {};
      const custom: Record<string, unknown> = {};
      const notes: string[] = [];
      for (const { source, target, isCustom, lookup } of only) {
        const given = valueAt(record, source);
        if (given === undefined) continue;
        const type = isCustom ? '' : known.get(target)!.type;
        let value = asColumnValue(given, lookup ? 'text' : type);
        if (lookup && value !== null) {
          const code = valueText(value);
          value = found.get(lookupName(lookup))?.get(code);
          if (value === undefined) {
            notes.push(`${target}: "${code}" não existe em ${lookup.lookup_table}`);
            continue;
          }
        }
        // An empty state says nothing: the record keeps the stored one, or gets the usual one.
        if (value === null && !isCustom && ['ativo', 'status'].includes(target)) continue;
        if (!isCustom) value = importedValue(table, target, value);
        if (isCustom) custom[target] = value;
        else values[target] = value;
      }
      if (table === 'pedidos' && Number(values.situacao_codigo) === CANCELLED_IN_ERP)
        values.status = 'cancelled';
      if (Object.keys(custom).length > 0) values.campos_custom = custom;
      if (notes.length > 0 && plan.onMissingLookup === 'fail') {
        errors.push(`${nameOf(record)}: ${notes.join('; ')}`);
        continue;
      }
      for (const note of notes) {
        const known = unknownCodes.get(note) ?? { first: nameOf(record), count: 0 };
        unknownCodes.set(note, { ...known, count: known.count + 1 });
      }
      for (const key of keys)
        if (values[key] === undefined || values[key] === null) {
          if (notes.length === 0) errors.push(`${nameOf(record)}: falta ${key}`);
          continue eachRecord;
        }
      const identity = JSON.stringify(keys.map((key) => String(values[key])));
      mapped.push({ values, name: nameOf(record), identity });
    }
    // One code that is missing says the same of a thousand records.
    for (const [note, { first, count }] of unknownCodes)
      errors.push(`${first}${count > 1 ? ` e mais ${count - 1}` : ''}: ${note}`);
    return mapped;
  }

  /** By what the source calls it, since an id tells nobody which record it was. */
  const keyFields = fields.filter(({ target, isCustom }) => !isCustom && keys.includes(target));
  const nameOf = (record: SourceRecord) =>
    keyFields
      .map(({ source, target }) => `${target} ${valueText(valueAt(record, source) ?? 'vazio')}`)
      .join(', ');

  const isSame = keys.map((name) => `t.${quoteName(name)} = i.${quoteName(name)}`).join(' and ');

  /** The same record may come twice at once, and not every key is held unique by the database. */
  const oneAtATime = `select pg_advisory_xact_lock(hashtextextended('import ${table} ${plan.tenantId}', 0))`;

  /** One statement for rows that fill the same columns. Rows that would not change are left alone. */
  async function writeGroup(
    run: RowsOf,
    group: readonly MappedRow[],
    result: ImportResult,
    tries = 1,
  ): Promise<void> {
    const columns = Object.keys(group[0]!.values).map((name) => known.get(name)!);
    const changed = columns.filter(({ name }) => !keys.includes(name));
    const incoming = ({ name, required }: Column, otherwise: string | null) =>
      name === 'campos_custom'
        ? `coalesce(${otherwise ?? 'null'}, '{}'::jsonb) || i.campos_custom`
        : required && otherwise !== null
          ? `coalesce(i.${quoteName(name)}, ${otherwise})`
          : `i.${quoteName(name)}`;
    const updates = changed.map((column) => {
      const value = incoming(column, `t.${quoteName(column.name)}`);
      return [quoteName(column.name), table === 'pedidos' ? unlessCancelled(column.name, value) : value];
    });
    const update =
      plan.strategy === 'ignore' || updates.length === 0
        ? ''
        : `, updated as (
             update ${quoteName(table)} t set ${updates.map(([name, value]) => `${name} = ${value}`).join(', ')}
             from incoming i
             where ${isSame} ${table === 'clientes_vendedores' ? IS_LAST_LINK : ''}
               and (${updates.map(([name]) => `t.${name}`).join(', ')})
               is distinct from (${updates.map(([, value]) => value).join(', ')}))`;
    const insert = makesNew
      ? `, inserted as (
           insert into ${quoteName(table)} (${columns.map(({ name }) => quoteName(name)).join(', ')})
           select ${columns.map((column) => incoming(column, column.standard)).join(', ')}
           from incoming i where not exists (select from ${quoteName(table)} t where ${isSame})
           returning 1)`
      : '';
    const given = JSON.stringify(group.map(({ values }) => values));
    try {
      const [counts] = await run<{ absent: number[]; inserted: number }>(
        `with incoming as materialized (
           select record.*, given.place
           from jsonb_array_elements($1::jsonb) with ordinality given (value, place)
           cross join lateral jsonb_populate_record(null::${quoteName(table)}, given.value) record
           where ${table === 'pedidos' ? 'private.mark_facts()' : 'true'}
         ) ${update} ${insert}
         select ${makesNew ? '(select count(*) from inserted)' : '0'}::int as inserted,
           array(select place::int from incoming i where not exists (select from ${quoteName(table)} t where ${isSame})) as absent`,
        [given],
        oneAtATime,
      );
      const { absent = [], inserted = 0 } = counts ?? {};
      const hasKnown = absent.length < group.length;
      if (
        hasKnown &&
        table === 'produtos' &&
        'estoque_disponivel' in group[0]!.values &&
        plan.strategy !== 'ignore'
      )
        await run(
          `select note_imported_stock(array_agg(t.id))
           from jsonb_populate_recordset(null::produtos, $1::jsonb) i join produtos t on ${isSame}`,
          [given],
        );
      if (hasKnown)
        await run('select private.reactivate_present($1, $2::text[], $3::jsonb, $4)', [
          table,
          keys,
          given,
          makesNew,
        ]);
      result.inserted += inserted;
      if (plan.strategy !== 'ignore') result.updated += group.length - absent.length;
      if (makesNew) return;
      const missing = neededByNew.map(({ name }) => name).join(', ');
      for (const place of absent)
        result.errors.push(
          `${group[place - 1]!.name}: não existe em ${table}${missing && `, e falta ${missing} para criar`}`,
        );
    } catch (error) {
      // Orders take the same goods in another sequence. The group is written whole or not at all.
      if ((error as { code?: string }).code === DEADLOCK && tries < MOST_TRIES)
        return await writeGroup(run, group, result, tries + 1);
      const refusal = refusalOf(error, group[0]!.values, table);
      if (!refusal) throw error;
      if (group.length > 1) return await halve(run, group, result);
      result.errors.push(`${group[0]!.name}: ${refusal}`);
    }
  }

  async function halve(run: RowsOf, group: readonly MappedRow[], result: ImportResult) {
    const middle = group.length >> 1;
    await writeGroup(run, group.slice(0, middle), result);
    await writeGroup(run, group.slice(middle), result);
  }

  async function groupsOf(batch: readonly SourceRecord[], errors: string[]) {
    // Of one row that comes twice the later state counts, as if they had come one after the other.
    const latest = new Map<string, MappedRow>();
    for (const row of await map(batch, errors, { mayCreate: true })) {
      if (table === 'pedidos' && latest.get(row.identity)?.values.status === 'cancelled') continue;
      latest.set(row.identity, row);
    }
    return [...groupBy([...latest.values()], ({ values }) => Object.keys(values).sort().join()).values()];
  }

  const inBatches = async (
    records: readonly SourceRecord[],
    run: (batch: readonly SourceRecord[]) => Promise<void>,
  ) => {
    for (let from = 0; from < records.length; from += ROWS_AT_ONCE)
      await run(records.slice(from, from + ROWS_AT_ONCE));
  };

  return {
    /** The columns that recognise a row. */
    keys: keys as readonly string[],

    async write(records: readonly SourceRecord[]): Promise<ImportResult> {
      const result: ImportResult = { inserted: 0, updated: 0, errors: [] };
      await inBatches(records, async (batch) => {
        for (const group of await groupsOf(batch, result.errors)) await writeGroup(rows, group, result);
      });
      return result;
    },

    async preview(records: readonly SourceRecord[]) {
      const errors: string[] = [];
      const preview = await map(records, errors);
      return { rows: preview.map(({ values }) => values), errors };
    },

    /** Takes every record that the source has, also those that could not be written. */
    async deactivateAbsent(records: readonly SourceRecord[], errors: string[] = []): Promise<number> {
      // A record without its key may be any of those that seem to be absent. Half a pair says that the other is nobody.
      const isNamed = (record: SourceRecord) =>
        keyFields.some(({ source }) => valueText(valueAt(record, source) ?? '').trim() !== '');
      if (!records.every(isNamed)) {
        errors.push(`Nada foi desativado, pois há registros sem ${keys.join(' e ')}`);
        return 0;
      }
      const present: unknown[] = [];
      await inBatches(records, async (batch) => {
        for (const { values } of await map(batch, [], { only: keyFields }))
          present.push(Object.fromEntries(keys.map((key) => [key, values[key]])));
      });
      const [answer] = await rows<{ changed: number }>(
        'select private.deactivate_absent($1, $2::text[], $3::jsonb, $4) as changed',
        [table, keys, JSON.stringify(present), makesNew],
      );
      return answer?.changed ?? 0;
    },

    /**
     * Empties the table and writes the records, in one transaction. The old rows stay where others refer to one of
     * them, where no record could be written, and where `check`, which is asked last, throws.
     */
    async replace(
      { atOnceAsPerson }: Pick<FunctionContext, 'atOnceAsPerson'>,
      records: readonly SourceRecord[],
      check: (run: RowsOf) => Promise<unknown>,
    ): Promise<ImportResult> {
      const result: ImportResult = { inserted: 0, updated: 0, errors: [] };
      const groups: MappedRow[][] = [];
      await inBatches(records, async (batch) => {
        groups.push(...(await groupsOf(batch, result.errors)));
      });
      await atOnceAsPerson(person)(async (run) => {
        await run(`delete from ${quoteName(table)}`, [], oneAtATime).catch((error) => {
          throw refusalOf(error)
            ? new ImportRefused(`A tabela ${table} não pôde ser esvaziada: outros registros usam os dela`)
            : error;
        });
        for (const group of groups) await writeGroup(eachByItself(run), group, result);
        if (result.inserted + result.updated === 0) {
          const reason = result.errors[0] ? ` (${result.errors[0]})` : '';
          throw new ImportRefused(`Nenhum registro válido${reason}: a tabela não foi esvaziada`);
        }
        await check(run);
      });
      return result;
    },
  };
}

/** One or more statements that change the company's own rows after an import. */
export async function runPostImportSql(
  context: Pick<FunctionContext, 'asService' | 'changeAsPerson'>,
  tenantId: string,
  typed: string,
  userId?: string | null,
): Promise<void> {
  const tables = await context.asService<{ name: string }>(
    'select unnest(private.importable_tables()) as name',
  );
  const statements = await judgeChanges(
    typed,
    await queryableOf(context),
    new Set(tables.map(({ name }) => name)),
  ).catch((error) => {
    throw error instanceof QueryRefused ? new ImportRefused(error.message) : error;
  });
  const person = await administratorOf(context, tenantId, userId);
  for (const statement of statements)
    await context.changeAsPerson(person, statement).catch((error) => {
      throw new ImportRefused(explainQueryError(error));
    });
}
