import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import type { Database } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';
import { hostedSchema } from './hostedSchema';

let db: Database;
afterAll(() => db?.close());

/** Every row of every table, and the rights and rules that stand over them. */
async function inventory() {
  const { rows: tables } = await db.query<{ name: string }>(
    `select format('%I.%I', schemaname, tablename) as name from pg_tables
     where schemaname in ('public', 'private', 'storage', 'auth') order by 1`,
  );
  const content: Record<string, unknown> = {};
  for (const { name } of tables) {
    const { rows } = await db.query(
      `select count(*), md5(string_agg(md5(to_jsonb(t)::text), '' order by md5(to_jsonb(t)::text))) from ${name} t`,
    );
    content[name] = rows[0];
  }
  const { rows: rules } = await db.query(`
    select 'policy' as kind, format('%s %s %s %s %s', tablename, policyname, cmd, qual, with_check) as text from pg_policies
    union all select 'trigger', pg_get_triggerdef(oid) from pg_trigger where not tgisinternal
    union all select 'constraint', conrelid::regclass || ' ' || pg_get_constraintdef(oid) || convalidated
      from pg_constraint where connamespace = 'public'::regnamespace
    union all select 'published', tablename from pg_publication_tables
    union all select 'grant', relname || relacl::text from pg_class where relnamespace = 'public'::regnamespace
    order by 1, 2`);
  return { content, rules };
}

test('an empty project takes the tables, and a filled one of an earlier version keeps its rows', async () => {
  db = await createTestDatabase({ schema: mkdtempSync(join(tmpdir(), 'nothing-')) });
  await db.exec(hostedSchema());
  await fillSample(db);
  const before = await inventory();

  // The earlier version lacked a table, a column and a rule, and kept a code as a number.
  await db.exec(`
    drop table public.sugestoes_mix_log;
    alter table public.clientes drop column complemento cascade;
    drop policy only_drafts_and_cancelled on public.pedidos;
    alter table public.erp_export_log alter pedido_numero type integer using 7;
    create table public.abandonada (id integer);
    insert into public.abandonada values (1);`);
  const countLocks = `select count(*)::int as locks from (
    select distinct locktype, database, relation, classid, objid, objsubid from pg_locks) held;`;
  const script = hostedSchema();
  const end = script.indexOf('commit;', script.indexOf('notify pgrst'));
  const results = await db.exec(script.slice(0, end) + countLocks + script.slice(end));
  const counted = results.flatMap(({ rows }) => rows).find((row) => 'locks' in row);
  // The smallest projects, of sixty connections, have room for some seven thousand.
  expect(counted?.locks).toBeGreaterThan(1000);
  expect(counted?.locks).toBeLessThan(6000);
  const after = await inventory();
  expect(after.rules).toEqual(before.rules);
  expect(after.content).toEqual(before.content);
  expect((await db.query('select * from anterior.abandonada')).rows).toEqual([{ id: 1 }]);
  const zone = `select setconfig from pg_db_role_setting where setrole = 0
    and setdatabase = (select oid from pg_database where datname = current_database())`;
  expect((await db.query(zone)).rows).toEqual([{ setconfig: ['TimeZone=America/Sao_Paulo'] }]);

  await db.query(`insert into campanhas_comerciais (tenant_id) select id from tenants limit 1`);
  await expect(db.exec(hostedSchema())).rejects.toThrow('look through it');
  await db.exec('rollback');

  await db.exec(`drop schema anterior cascade;
    alter table produtos drop constraint finite_values;
    alter table produtos disable trigger user;
    update produtos set estoque_disponivel = 'NaN', data_fim_promocao = 'infinity' where codigo = '1219';`);
  await expect(db.exec(hostedSchema())).rejects.toThrow(
    /data_fim_promocao = infinity \(id .*\n.*estoque_disponivel = NaN \(id /,
  );
  await db.exec('rollback');
}, 120_000);
