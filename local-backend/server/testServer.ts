import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { hostedSchema } from '../hosted/hostedSchema';
import { type Database, readSqlFiles, schemaFolder } from './database';
import { connectServer } from './serverDatabase';

export type TestDatabaseOptions = {
  /** A folder of SQL files to use in place of the app's own schema. */
  schema?: string;
  /** Fills the new tables, for instance with the sample company; runs once for all tests. */
  fill?: (db: Database) => Promise<unknown>;
};

/**
 * What a hosted project's owner is and has: no superuser, and rights over the platform's own tables. Owning them
 * stands in for the grants that let him write policies and triggers there.
 */
const projectOwner = (database: string) => `
  do $$ begin
    if to_regrole('project_owner') is null then create role project_owner createrole bypassrls; end if;
  end $$;
  grant anon, authenticated, service_role to project_owner with admin option;
  alter database ${database} owner to project_owner;
  alter schema public owner to project_owner;
  alter publication supabase_realtime owner to project_owner;
  alter table storage.objects owner to project_owner;
  alter table storage.buckets owner to project_owner;
  grant usage on schema extensions, auth, storage to project_owner;
  grant all on all tables in schema auth, storage to project_owner;
  alter default privileges for role project_owner in schema public
    grant all on tables to anon, authenticated, service_role;
  alter default privileges for role project_owner in schema public
    grant all on sequences to anon, authenticated, service_role;
  alter default privileges for role project_owner in schema public
    grant all on functions to anon, authenticated, service_role;`;

const addressOf = (server: string, database: string) => {
  const address = new URL(server);
  address.pathname = `/${database}`;
  return address.href;
};

async function build(address: string, name: string, { schema, fill }: TestDatabaseOptions) {
  const db = await connectServer(address, { sessions: 1 });
  try {
    await db.exec(readFileSync(new URL('./platform.sql', import.meta.url), 'utf8'));
    if (schema && schema !== schemaFolder) {
      for (const { text } of readSqlFiles(schema)) await db.exec(text);
    } else {
      await db.exec(projectOwner(name));
      await db.exec('set session authorization project_owner');
      await db.exec(hostedSchema());
      await db.exec('reset session authorization');
    }
    await fill?.(db);
    await db.exec('analyze');
  } finally {
    await db.close();
  }
}

/**
 * A test's database on the PostgreSQL server at `server`, whose login there has all rights. The schema comes as it
 * comes to a hosted project: by its script, from an owner without them.
 */
export async function createDatabaseOn(
  server: string,
  fingerprint: string,
  options: TestDatabaseOptions,
): Promise<Database & { address: string }> {
  const template = `test_${fingerprint}`;
  const admin = await connectServer(server, { sessions: 1 });
  const name = `test_${randomUUID().replaceAll('-', '')}`;
  try {
    // Test files start together: one builds, the others wait.
    await admin.query('select pg_advisory_lock(hashtext($1))', [template]);
    const { rows } = await admin.query('select from pg_database where datname = $1', [template]);
    if (rows.length === 0) {
      const unfinished = `${template}_unfinished`;
      await admin.query(`drop database if exists ${unfinished} with (force)`);
      await admin.query(`create database ${unfinished} template template0 encoding 'UTF8' locale 'C.UTF-8'`);
      await build(addressOf(server, unfinished), unfinished, options);
      await admin.query(`alter database ${unfinished} rename to ${template}`);
    }
    await admin.query(`create database ${name} template ${template}`);
  } finally {
    await admin.close();
  }
  const address = addressOf(server, name);
  const db = await connectServer(address, { sessions: 1 });
  const close = async () => {
    await db.close();
    const last = await connectServer(server, { sessions: 1 });
    await last.query(`drop database if exists ${name} with (force)`);
    await last.close();
  };
  return { ...db, close, address };
}
