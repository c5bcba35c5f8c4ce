import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

const OWNER = '00000000-0000-4000-8000-00000000000a';
const STRANGER = '00000000-0000-4000-8000-00000000000b';

let db: Database;
let tables: { name: string; columns: { name: string; type: string }[] }[];

/**
 * One row in every table, without triggers and foreign keys. All ids are the owner's, so each row belongs to
 * him and hangs on the row beside it; all texts say "admin", which makes him one.
 */
const sampleValue = (type: string, id: string, text: string) =>
  ({
    uuid: `'${id}'`,
    text: `'${text}'`,
    bool: 'true',
    date: 'current_date',
    time: `'10:00'`,
    timestamptz: 'now()',
    json: `'{}'`,
    jsonb: `'{}'`,
    _text: `'{}'`,
    _uuid: `'{}'`,
    _int4: `'{}'`,
  })[type] ?? '1';

const insertInto = ({ name, columns }: (typeof tables)[number], id: string, text = 'admin') =>
  `insert into ${name} (${columns.map((column) => column.name)})
   values (${columns.map((column) => sampleValue(column.type, id, text))})`;

beforeAll(async () => {
  db = await createTestDatabase();
  tables = (
    await db.query<(typeof tables)[number]>(`
      select c.relname as name, jsonb_agg(jsonb_build_object('name', a.attname, 'type', t.typname)) as columns
      from pg_class c join pg_attribute a on a.attrelid = c.oid join pg_type t on t.oid = a.atttypid
      where c.relnamespace = 'public'::regnamespace and c.relkind = 'r'
        and a.attnum > 0 and not a.attisdropped and a.attgenerated = ''
      group by c.relname order by c.relname`)
  ).rows;
  const strangers = { tenants: 'other', profiles: 'other', tenant_members: 'admin', user_roles: 'admin' };
  await db.exec(`
    set session_replication_role = replica;
    ${tables.map((table) => insertInto(table, OWNER)).join(';')};
    ${Object.entries(strangers)
      .map(([name, text]) => insertInto(tables.find((table) => table.name === name)!, STRANGER, text))
      .join(';')};
    set session_replication_role = origin;`);
});
afterAll(() => db?.close());

/** How many rows the statement saw or changed, or the code of its refusal. */
const attempt = (sub: string | undefined, sql: string) =>
  withClaims(db, { sub }, sub ? 'authenticated' : 'anon', async (tx) => {
    const result = await tx.query(sql);
    await tx.rollback();
    return result.affectedRows || result.rows.length;
  }).catch((error: { code?: string }) => error.code ?? String(error));

test('nobody reads or writes a row of another company, in any table', async () => {
  const leaks: string[] = [];
  for (const table of tables) {
    const { name, columns } = table;
    const key = columns.some((column) => column.name === 'id') ? 'id' : 'tenant_id';
    const value = columns.find((column) => column.name === key)!.type === 'uuid' ? `'${OWNER}'` : '1';
    const theirs = `where ${key} = ${value}`;
    const expectations: [string | undefined, string, string | number][] = [
      [OWNER, `select from ${name} ${theirs}`, 1], // Proves that there is something to hide.
      [STRANGER, `select from ${name} ${theirs}`, 0],
      [STRANGER, `update ${name} set ${key} = ${key} ${theirs}`, 0],
      [STRANGER, `delete from ${name} ${theirs}`, 0],
      [STRANGER, insertInto(table, OWNER), '42501'],
      [undefined, `select ${key} from ${name}`, name === 'empresa_configuracoes' ? 1 : '42501'],
    ];
    for (const [who, sql, expected] of expectations) {
      const outcome = await attempt(who, sql);
      if (outcome !== expected) leaks.push(`${sql.slice(0, 70)} → ${outcome}`);
    }
  }
  expect(tables.length).toBeGreaterThan(80);
  expect(leaks).toEqual([]);
});
