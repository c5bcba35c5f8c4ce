/*
 * Holds the table lists kept by hand against the SQL of the procedures in a test database. The
 * bodies come from the catalog, are searched for table names by pattern, and are followed through
 * the procedures that they call. Only tables missing from a list count as faults: one named there
 * without need passes.
 */
import { afterAll, expect, test } from 'vitest';
import { createTestDatabase } from '../../local-backend/server/testDatabase';
import { procedureReads } from './procedureReads';
import { procedures, tablesChangedBy } from './tableEffects';

const db = await createTestDatabase();
afterAll(() => db.close());

/** Who the caller is decides about the answer, too, but no screen waits for that to change. */
const RIGHTS = /^(user_roles|tenants|tenant_members|clientes_usuarios)$/;
/**
 * Calls to functions with these beginnings are not followed, so what they read is not demanded of
 * the lists.
 */
const HELPERS = /^(is_|has_|my_|current_|require_|check_)/;

/**
 * SQL comments are cut out first, so that a table mentioned only in one doesn't count as read or
 * written.
 */
const { rows: functions } = await db.query<{ name: string; body: string }>(
  `select proname as name, regexp_replace(regexp_replace(prosrc, '--[^\n]*', '', 'g'), '/\\*.*?\\*/', '', 'g') as body
   from pg_proc where pronamespace in ('public'::regnamespace, 'private'::regnamespace) and prokind = 'f'`,
);
const { rows: tables } = await db.query<{ name: string }>(
  `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind in ('r', 'p')`,
);
const bodies = new Map(functions.map(({ name, body }) => [name, body]));
const names = new Set(tables.map(({ name }) => name));

/** The tables behind these words in a procedure and in all that it calls. */
function tablesBehind(words: RegExp, name: string, seen = new Set<string>()): string[] {
  const body = bodies.get(name);
  // A word before a bracket that is no function here, such as `count(`, has no body and ends the
  // search. `seen` ends it for procedures that call each other in a circle.
  if (body === undefined || seen.has(name)) return [];
  seen.add(name);
  // The patterns also catch aliases and the names of `with` queries; only real tables stay.
  const own = [...body.matchAll(words)].map(([, table]) => table!).filter((table) => names.has(table));
  const called = [...body.matchAll(/(\w+)\s*\(/g)].map(([, word]) => word!);
  return [
    ...own,
    ...called.filter((one) => !HELPERS.test(one)).flatMap((one) => tablesBehind(words, one, seen)),
  ];
}
const missing = (found: string[], known: Iterable<string>) => {
  const listed = new Set(known);
  return [...new Set(found)].filter((table) => !listed.has(table) && !RIGHTS.test(table));
};

test('each procedure names all tables that it changes, and each that answers a query all that it reads', () => {
  const writes = /\b(?:insert into|update|delete from)\s+(?:public\.)?(\w+)/gi;
  const reads = /\b(?:from|join)\s+(?:public\.)?(\w+)/gi;
  const changed = Object.keys(procedures).map((name) => [
    name,
    missing(tablesBehind(writes, name), tablesChangedBy([name as keyof typeof procedures])),
  ]);
  const read = Object.entries(procedureReads).map(([name, known]) => [
    name,
    missing(tablesBehind(reads, name), known),
  ]);
  const faults = [...changed, ...read].filter(([, tables]) => tables!.length > 0);
  expect(Object.fromEntries(faults)).toEqual({});
});
