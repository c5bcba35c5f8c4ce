/*
 * Searches the catalogue of a new test database for SQL or set-returning functions, and public
 * views, that call current_tenant_id() bare. The lookbehind lets a call pass right after "select "
 * or ":= "; a name that the query returns fails the test.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Database } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
beforeAll(async () => {
  db = await createTestDatabase();
});
afterAll(() => db?.close());

test('reads ask for the caller\'s company once, not for each row: write "(select current_tenant_id())"', async () => {
  const { rows } = await db.query(`
    select p.oid::regprocedure::text as name from pg_proc p join pg_language l on l.oid = p.prolang
    where p.pronamespace in ('public'::regnamespace, 'private'::regnamespace)
      and (l.lanname = 'sql' or p.proretset) and p.prosrc ~* '(?<!select |:= )\\mcurrent_tenant_id\\(\\)'
    union all select viewname from pg_views
    where schemaname = 'public' and definition ~* '(?<!select |:= )\\mcurrent_tenant_id\\(\\)'`);
  expect(rows).toEqual([]);
});
