import { createHash, randomUUID } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { connect, type Database, openDatabase, schemaFolder } from './database';
import { createDatabaseOn, type TestDatabaseOptions } from './testServer';

const localBackendFolder = fileURLToPath(new URL('..', import.meta.url));
const LONGEST_BUILD_MS = 120_000;
/** Each change of the schema leaves a dump of 40 MB that nothing will ask for again. */
const KEPT_FOR_MS = 60 * 60_000;

/**
 * A database of its own for a test file, restored from a dump that the first test to ask for it makes.
 * Close it in `afterAll`: an open one keeps the process alive. With `DATABASE_URL` set it lies on that server.
 */
export async function createTestDatabase(options: TestDatabaseOptions = {}): Promise<Database> {
  const server = process.env.DATABASE_URL;
  if (server) return createDatabaseOn(server, fingerprint(options), options);
  const dump = join(tmpdir(), 'forca-de-vendas-tests', `${fingerprint(options)}.tar`);
  if (!existsSync(dump)) await buildOnce(dump, options);
  return connect({ loadDataDir: new Blob([await readFile(dump)]) });
}

/** Every test file unpacks the dump: without the templates and the old log it is half as large. */
const leaveOutWhatNobodyReads = [
  'update pg_database set datistemplate = false',
  'drop database template1',
  'drop database template0',
  `alter system set min_wal_size = '32MB'`,
  'select pg_reload_conf()',
  'select pg_switch_wal()',
  'checkpoint',
];

/** Test files start at the same moment: one builds, the others wait for its dump. */
async function buildOnce(dump: string, { schema, fill }: TestDatabaseOptions): Promise<void> {
  const lock = `${dump}.lock`;
  await mkdir(join(dump, '..'), { recursive: true });
  while (!(await tryLock(lock))) {
    await new Promise((done) => setTimeout(done, 100));
    if (existsSync(dump)) return;
  }
  try {
    if (existsSync(dump)) return;
    const { db } = await openDatabase({ schema });
    try {
      await fill?.(db);
      await db.exec('analyze');
      for (const step of leaveOutWhatNobodyReads) await db.query(step);
      const content = Buffer.from(await (await db.dumpDataDir('none')).arrayBuffer());
      await removeOldDumps(join(dump, '..'));
      const unfinished = `${dump}.${randomUUID()}`;
      await writeFile(unfinished, content);
      await rename(unfinished, dump);
    } finally {
      await db.close();
    }
  } finally {
    await rm(lock, { recursive: true, force: true });
  }
}

async function removeOldDumps(folder: string): Promise<void> {
  for (const name of readdirSync(folder)) {
    const path = join(folder, name);
    const age = Date.now() - (statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? Date.now());
    if (age > KEPT_FOR_MS) await rm(path, { recursive: true, force: true });
  }
}

async function tryLock(lock: string): Promise<boolean> {
  try {
    await mkdir(lock);
    return true;
  } catch {
    const since = existsSync(lock) ? statSync(lock).mtimeMs : Date.now();
    if (Date.now() - since > LONGEST_BUILD_MS) await rm(lock, { recursive: true, force: true });
    return false;
  }
}

/** The sample's dates are relative to today, so a dump lasts for one day. */
function fingerprint({ schema = schemaFolder, fill }: TestDatabaseOptions): string {
  const hash = createHash('sha256').update(new Date().toDateString()).update(String(fill));
  const folders = [schema, join(localBackendFolder, 'server')];
  if (fill) folders.push(join(localBackendFolder, 'sample'));
  for (const folder of folders) {
    if (!existsSync(folder)) continue;
    const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort();
    for (const name of names) {
      const path = join(folder, name);
      const counts = folder.endsWith('sample') || /\.sql$|^(test)?database\.ts$/i.test(name);
      if (counts && statSync(path).isFile()) hash.update(name).update(readFileSync(path));
    }
  }
  return hash.digest('hex').slice(0, 32);
}
