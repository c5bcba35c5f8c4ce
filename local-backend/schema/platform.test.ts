/*
 * Removes one sample company through private.remove_company and compares the row counts of a
 * second company taken before and after.
 */
import { expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

/** How many rows each company has, table by table. */
async function rowsOf(db: Database, slug: string) {
  // query_to_xml runs one count for every public table with a tenant_id column, so a table added
  // later is covered without a change here.
  const { rows } = await db.query<{ counted: Record<string, number> }>(
    `select jsonb_object_agg(c.relname, (xpath('/row/n/text()', query_to_xml(format(
         'select count(*) as n from %s where tenant_id = %L', c.oid::regclass, t.id), false, true, '')))[1]::text::int) as counted
     from pg_class c cross join tenants t
     where t.slug = $1 and c.relnamespace = 'public'::regnamespace and c.relkind = 'r'
       and private.has_column(c.oid, 'tenant_id')`,
    [slug],
  );
  return rows[0]?.counted;
}

test('a company goes with all that it has, and takes nothing of another with it', async () => {
  const db = await createTestDatabase({ fill: fillSample });
  const other = await rowsOf(db, 'outra');
  const { rows } = await db.query<{ id: string }>(`select id from tenants where slug = 'serra-azul'`);
  await withClaims(db, {}, 'service_role', (tx) =>
    tx.query('select * from private.remove_company($1)', [rows[0]!.id]),
  );
  // With its tenants row gone the join is empty, and jsonb_object_agg over no rows gives null, not
  // a set of zeros.
  expect(await rowsOf(db, 'serra-azul')).toBeNull();
  expect(await rowsOf(db, 'outra')).toEqual(other);
  await db.close();
}, 60_000);
