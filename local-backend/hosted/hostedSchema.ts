import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { readSqlFiles, schemaFolder } from '../server/database';

const read = (name: string) => readFileSync(fileURLToPath(new URL(name, import.meta.url)), 'utf8');

/**
 * The tables are filled anew and nobody has counted their rows yet: until then the first reads take minutes. Days
 * begin and end in Brazil for everybody, and a project's clock stands elsewhere.
 */
const afterwards = `
set statement_timeout = 0;
set client_min_messages = error;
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
    'begin;',
    'set local statement_timeout = 0;',
    'set local client_min_messages = warning;',
    'set local search_path = public, extensions;',
    read('./setAside.sql'),
    ...readSqlFiles(schemaFolder).map(({ name, text }) => `-- ${name}\n${text}`),
    read('./bringBack.sql'),
    'commit;',
    afterwards,
  ].join('\n\n');
