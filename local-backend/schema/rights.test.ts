import { afterAll, beforeAll, expect, test } from 'vitest';
import { explainFailure } from '../../src/shared/errors';
import type { Database } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';
import { goneAlong, rights } from './rights.matrix';

/** The matrix speaks of the first five, in this order; the others own what is not theirs. */
const PEOPLE = ['admin', 'leader', 'seller', 'office', 'customer', 'colleague', 'otherCustomer'] as const;
type Person = (typeof PEOPLE)[number];
const ROLES = PEOPLE.slice(0, 5);
const SALESPEOPLE: readonly Person[] = ['leader', 'seller', 'colleague'];
const CUSTOMERS: readonly Person[] = ['customer', 'otherCustomer'];

const TENANT = '00000000-0000-4000-8000-0000000000ff';
const idOf = (person: Person) => `00000000-0000-4000-8000-00000000000${PEOPLE.indexOf(person) + 1}`;
/** Whose rows count as somebody's own. */
const ownOf = (person: Person): Person[] => (person === 'leader' ? ['leader', 'seller'] : [person]);

/** Tables that tell who somebody is hold rows of those only who are it. */
const holders: { [table: string]: readonly Person[] } = {
  vendedores: SALESPEOPLE,
  clientes_usuarios: CUSTOMERS,
  solicitacoes_b2b: CUSTOMERS,
  tenants: ['admin'],
};
const textFor: { [table: string]: (person: Person) => string } = {
  vendedores: (person) => (person === 'leader' ? 'gerente' : 'vendedor'),
  user_roles: (person) => (person === 'admin' ? 'admin' : CUSTOMERS.includes(person) ? 'cliente' : 'crm'),
  crm_company_members: () => 'attendant',
  pedidos: () => 'draft',
};

type Table = { name: string; columns: { name: string; type: string }[] };
let db: Database;
let tables: Table[];

function valueFor(table: Table, column: Table['columns'][number], person: Person): string {
  if (column.name === 'tenant_id' || table.name === 'tenants') {
    if (column.type === 'uuid') return `'${TENANT}'`;
  }
  const values: { [type: string]: string } = {
    uuid: `'${idOf(person)}'`,
    text: `'${textFor[table.name]?.(person) ?? 'pendente'}'`,
    bool: 'true',
    date: 'current_date',
    time: `'10:00'`,
    timestamptz: 'now()',
    json: `'{}'`,
    jsonb: `'{}'`,
  };
  return values[column.type] ?? (column.type.startsWith('_') ? `'{}'` : String(PEOPLE.indexOf(person) + 1));
}

/** Every id in the row is its owner's, so it names him and hangs on his row in every other table. */
const insertRowOf = (table: Table, person: Person) =>
  `insert into ${table.name} (${table.columns.map(({ name }) => name)})
   values (${table.columns.map((column) => valueFor(table, column, person))})`;

beforeAll(async () => {
  db = await createTestDatabase();
  tables = (
    await db.query<Table>(`
      select c.relname as name, jsonb_agg(jsonb_build_object('name', a.attname, 'type', t.typname)) as columns
      from pg_class c join pg_attribute a on a.attrelid = c.oid join pg_type t on t.oid = a.atttypid
      where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p')
        and a.attnum > 0 and not a.attisdropped and a.attgenerated = ''
      group by c.relname order by c.relname`)
  ).rows;
  // Rights alone are tried: equal texts, missing parents and triggers must not stand in their way.
  await db.exec(`
    set session_replication_role = replica;
    do $$ declare rule record; begin
      for rule in select conrelid::regclass as name, conname from pg_constraint
        where contype = 'u' and connamespace = 'public'::regnamespace
      loop execute format('alter table %s drop constraint %I cascade', rule.name, rule.conname); end loop;
      for rule in select indexrelid::regclass as name from pg_index join pg_class on pg_class.oid = indrelid
        where indisunique and not indisprimary and relnamespace = 'public'::regnamespace
      loop execute format('drop index %s', rule.name); end loop;
    end $$;
    ${tables
      .flatMap((table) =>
        (holders[table.name] ?? PEOPLE).map(
          (person) => `${insertRowOf(table, person)} on conflict do nothing;`,
        ),
      )
      .join('\n')}
    insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id)
    values ('${TENANT}', '${idOf('seller')}', '${idOf('leader')}');
    create function reached(statement text) returns text[] language plpgsql as $$
    declare
      keys text[];
    begin
      execute statement into keys;
      raise exception using errcode = 'UNDO0', message = coalesce(keys, '{}');
    exception
      when sqlstate 'UNDO0' then return sqlerrm::text[];
      when insufficient_privilege then return null;
    end $$;
    create function attempt(statement text) returns boolean language plpgsql as $$
    begin
      execute statement;
      raise exception using errcode = 'UNDO0';
    exception
      when sqlstate 'UNDO0' or unique_violation then return true;
      when insufficient_privilege then return false;
    end $$;`);
}, 180_000);
afterAll(() => db?.close());

/** `RCUD` for reading, creating, updating and deleting everybody's rows; a small letter for one's own, `-` for none. */
async function rightsOf(person: Person): Promise<Map<string, string>> {
  const tries = tables.map((table) => {
    const key = table.columns.some(({ name }) => name === 'id') ? 'id' : 'tenant_id';
    const column = table.columns.find(({ name }) => name === key)!;
    const owners = holders[table.name] ?? PEOPLE;
    const keyOf = (owner: Person) => valueFor(table, column, owner);
    const on = (rows: readonly Person[]) => {
      const theirs = `where ${key} in (${rows.map(keyOf)})`;
      return {
        r: `select array_agg(${key}::text) from ${table.name} ${theirs}`,
        u: `with done as (update ${table.name} set ${key} = ${key} ${theirs} returning ${key})
            select array_agg(${key}::text) from done`,
        d: `with done as (delete from ${table.name} ${theirs} returning ${key}) select array_agg(${key}::text) from done`,
      };
    };
    return { table, owners, keyOf, on };
  });
  return db.transaction(async (tx) => {
    await tx.query(
      `select set_config('request.jwt.claims', $1, true), set_config('role', 'authenticated', true)`,
      [JSON.stringify({ sub: idOf(person), role: 'authenticated' })],
    );
    async function ask<Answer>(call: string, statements: string[]): Promise<Answer[]> {
      const { rows } = await tx.query<{ answer: Answer }>(
        `select ${call}(statement) as answer from unnest($1::text[]) with ordinality t (statement, n) order by n`,
        [statements],
      );
      return rows.map(({ answer }) => answer);
    }

    const letters = new Map<string, string>();
    for (const { table, owners, keyOf, on } of tries) {
      const letterFor = (verb: string, allowed: readonly Person[]) => {
        if (allowed.length === 0) return '-';
        if (allowed.length === owners.length) return verb.toUpperCase();
        return allowed.every((owner) => ownOf(person).includes(owner)) ? verb : '?';
      };
      const created = await ask<boolean>(
        'attempt',
        owners.map((owner) => insertRowOf(table, owner)),
      );
      const inserts = letterFor(
        'c',
        owners.filter((_, index) => created[index]),
      );
      const verbs = ['r', 'u', 'd'] as const;
      const together = await ask<string[] | null>('reached', Object.values(on(owners)));
      const found: string[] = [];
      for (const [index, verb] of verbs.entries()) {
        // One forbidden row refuses the whole statement: then each is tried alone.
        const keys =
          together[index] ??
          (
            await ask<string[] | null>(
              'reached',
              owners.map((owner) => on([owner])[verb]),
            )
          ).flat();
        found.push(
          letterFor(
            verb,
            owners.filter((owner) => keys.includes(keyOf(owner).replaceAll("'", ''))),
          ),
        );
      }
      letters.set(table.name, [found[0], inserts, found[1], found[2]].join(''));
    }
    return letters;
  });
}

test('everybody may do in each table what the matrix says, and no more', async () => {
  const found: Map<string, string>[] = [];
  for (const person of ROLES) found.push(await rightsOf(person));
  const matrix = Object.fromEntries(
    tables.map(({ name }) => [name, found.map((ofPerson) => ofPerson.get(name)).join(' ')]),
  );
  expect(matrix).toEqual(rights);
}, 180_000);

test('a deletion takes along only what the list names, and says what it is refused for', async () => {
  const { rows } = await db.query<{
    parent: string;
    link: string;
    child: string;
    goes: boolean;
    off: boolean;
  }>(`
    with links as materialized (
      select f.conrelid, f.confrelid, f.confdeltype, a.attname
      from pg_constraint f join pg_attribute a on a.attrelid = f.conrelid and a.attnum = f.conkey[1]
      where f.contype = 'f' and f.connamespace = 'public'::regnamespace and f.confrelid::regclass::text !~ '\\.')
    select confrelid::regclass as parent, conrelid::regclass as child, conrelid::regclass || '.' || attname as link,
      confdeltype in ('c', 'n') as goes, private.has_column(confrelid, 'ativo') as off
    from links
    -- A row without a company of its own is a part of the one that it belongs to.
    where private.has_column(conrelid, 'tenant_id') or confdeltype <> 'c'
      or (private.parent_of(conrelid)).column_name <> attname
    order by 1, 3`);
  const links = rows.filter(({ parent }) => /d/i.test(rights[parent] ?? ''));
  const found: { [table: string]: string } = {};
  for (const { parent, link, goes } of links) {
    if (goes) found[parent] = found[parent] ? `${found[parent]} ${link}` : link;
  }
  expect(found).toEqual(goneAlong);

  const badlyTold = links.filter(({ parent, child, goes, off }) => {
    const refusal = `update or delete on table "${parent}" violates foreign key constraint "x" on table "${child}"`;
    return !goes && (!off || /outros registros|foreign/.test(explainFailure(refusal)));
  });
  expect(badlyTold).toEqual([]);
});
