import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { PGlite, type Transaction as PGliteTransaction } from '@electric-sql/pglite';
import { pg_trgm } from '@electric-sql/pglite/contrib/pg_trgm';
import { unaccent } from '@electric-sql/pglite/contrib/unaccent';
import type { Claims, DatabaseRole } from './claims';
import { DataFolderError, lockFolder } from './folderLock';

/**
 * One session that answers one call after the other. Inside `transaction` use only the transaction that it
 * hands over: a call on the database itself would wait for its own end.
 */
export type Database = Pick<PGlite, 'query' | 'exec' | 'transaction' | 'listen' | 'close'>;
export type Transaction = Pick<PGliteTransaction, 'query' | 'exec' | 'rollback'>;

export type SqlFile = { name: string; text: string; hash: string };

export type OpenedDatabase = {
  db: PGlite;
  /** The tables were made just now and are empty: time to fill in a sample. */
  isNew: boolean;
};

export const schemaFolder = fileURLToPath(new URL('../schema', import.meta.url));
const platformFile = fileURLToPath(new URL('./platform.sql', import.meta.url));

export async function openDatabase({
  folder,
  schema = schemaFolder,
}: {
  folder?: string;
  schema?: string;
} = {}): Promise<OpenedDatabase> {
  if (!folder) return applySchema(await connect({}), schema);

  const path = resolve(folder);
  if (existsSync(path) && readdirSync(path).length > 0 && !existsSync(join(path, 'PG_VERSION'))) {
    throw new DataFolderError(
      `A pasta ${path} não contém um banco de dados. Nada foi alterado nela: escolha outra pasta.`,
    );
  }
  const release = lockFolder(path);
  let db: PGlite | undefined;
  try {
    db = await connect({ dataDir: path });
    const opened = await applySchema(db, schema);
    const close = db.close.bind(db);
    db.close = () => close().finally(release);
    return opened;
  } catch (error) {
    await db?.close().catch(() => undefined); // The first failure is the one worth telling.
    release();
    if (error instanceof SchemaError) throw error;
    throw new DataFolderError(
      `Os dados em ${path} estão danificados e não puderam ser abertos. Nada foi apagado: guarde uma cópia da pasta e comece de novo com "npm start -- --fresh".`,
      { cause: error },
    );
  }
}

export async function connect(options: { dataDir?: string; loadDataDir?: Blob }): Promise<PGlite> {
  const db = await PGlite.create({ ...options, extensions: { pg_trgm, unaccent } });
  await db.exec(`set timezone = 'America/Sao_Paulo'; set search_path = public, extensions;`);
  return db;
}

/** Runs work as one of the roles, so that row security and `auth.uid()` see who is asking. */
export function withClaims<T>(
  db: Database,
  claims: Partial<Claims>,
  role: DatabaseRole,
  run: (tx: Transaction) => Promise<T>,
): Promise<T> {
  return db.transaction(async (tx) => {
    const { headers = {}, ...token } = claims;
    await tx.query(
      `select set_config('request.jwt.claims', $1, true), set_config('request.headers', $2, true),
         set_config('role', $3, true)`,
      [JSON.stringify({ ...token, role }), JSON.stringify(headers), role],
    );
    return run(tx);
  });
}

/** `first` runs before the statement, in the same transaction: what it waits for is seen by the statement. */
export type RowsOf = <Row = Record<string, unknown>>(
  sql: string,
  values?: unknown[],
  first?: string,
) => Promise<Row[]>;

/** Several statements in one transaction: where `work` throws, none of them has happened. */
export type AtOnce = <T>(work: (rows: RowsOf) => Promise<T>) => Promise<T>;

export const atOnceAs =
  (db: Database, claims: Partial<Claims>, role: DatabaseRole): AtOnce =>
  (work) =>
    withClaims(db, claims, role, (tx) =>
      work(async <Row>(sql: string, values?: unknown[], first?: string) => {
        if (first) await tx.query(first);
        return (await tx.query<Row>(sql, values)).rows;
      }),
    );

export const rowsAs =
  (db: Database, claims: Partial<Claims>, role: DatabaseRole): RowsOf =>
  async <Row>(sql: string, values?: unknown[], first?: string) =>
    atOnceAs(db, claims, role)((rows) => rows<Row>(sql, values, first));

class SchemaError extends Error {}

/**
 * In one transaction, so that an interrupted first start leaves nothing half built. Data that is there keeps
 * the schema it was made with: the rights of all tables are decided together, at the end of the last file.
 */
async function applySchema(db: PGlite, folder: string): Promise<OpenedDatabase> {
  const known = await db.query<{ found: boolean }>(`select to_regnamespace('auth') is not null as found`);
  if (known.rows[0]?.found) return { db, isNew: false };

  await db.transaction(async (tx) => {
    await tx.exec(readFileSync(platformFile, 'utf8'));
    for (const file of readSqlFiles(folder)) {
      try {
        await tx.exec(file.text);
      } catch (error) {
        throw new SchemaError(`${join(folder, file.name)}: ${(error as Error).message}`, { cause: error });
      }
    }
  });
  return { db, isNew: true };
}

export function readSqlFiles(folder: string): SqlFile[] {
  if (!existsSync(folder)) return [];
  return readdirSync(folder)
    .filter((name) => name.endsWith('.sql'))
    .sort()
    .map((name) => {
      const text = readFileSync(join(folder, name), 'utf8');
      return { name, text, hash: createHash('sha256').update(text).digest('hex') };
    });
}
