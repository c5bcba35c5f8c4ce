import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { readSqlFiles, schemaFolder } from '../server/database';

const read = (name: string) => readFileSync(fileURLToPath(new URL(name, import.meta.url)), 'utf8');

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
  ].join('\n\n');
