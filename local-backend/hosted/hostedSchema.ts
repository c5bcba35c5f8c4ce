import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { readSqlFiles, schemaFolder } from '../server/database';

const read = (name: string) => readFileSync(fileURLToPath(new URL(name, import.meta.url)), 'utf8');

const TABLES_AT_ONCE = 25;

/** In small steps: each dropped table takes dozens of the locks that one transaction may hold. */
const throwAway = `${Array.from(
  { length: 16 },
  () => `begin;
do $$ declare old regclass; begin
  for old in
    select oid from pg_class
    where relnamespace in (to_regnamespace('descarte'), to_regnamespace('descarte_private')) and relkind in ('r', 'p')
    limit ${TABLES_AT_ONCE}
  loop
    execute format('drop table %s cascade', old);
  end loop;
end $$;
commit;`,
).join('\n')}
drop schema if exists descarte_private cascade;
drop schema if exists descarte cascade;`;

/**
 * The tables are filled anew and nobody has counted their rows yet: until then the first reads take minutes. Days
 * begin and end in Brazil for everybody, and a project's clock stands elsewhere.
 */
const afterwards = `
analyze;
reset client_min_messages;
reset statement_timeout;
do $$ begin
  execute format('alter database %I set timezone to %L', current_database(), 'America/Sao_Paulo');
end $$;`;

/**
 * One script that gives a hosted project the present tables, whether it is empty or holds the rows of an earlier
 * version. All of it happens or nothing does.
 */
export const hostedSchema = () =>
  [
    'set statement_timeout = 0;',
    'set client_min_messages = error;',
    '-- A run that was cut off at its end may have left something.',
    throwAway,
    'begin;',
    'set local client_min_messages = warning;',
    'set local search_path = public, extensions;',
    read('./setAside.sql'),
    ...readSqlFiles(schemaFolder).map(({ name, text }) => `-- ${name}\n${text}`),
    read('./bringBack.sql'),
    'commit;',
    throwAway,
    afterwards,
  ].join('\n\n');
