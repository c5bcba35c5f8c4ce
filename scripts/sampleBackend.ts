import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { endFormerPasses } from '../local-backend/functions/shared/masterPassword';
import { moveErp, serveErp } from '../local-backend/sample/erp';
import { fillSample, samplePassword } from '../local-backend/sample/index.ts';
import { moveSampleApi } from '../local-backend/sample/integration';
import { moveGateway } from '../local-backend/sample/messaging.ts';
import { createBackend } from '../local-backend/server/app.ts';
import { callRegularly } from '../local-backend/server/callRegularly';
import { openDatabase, readSqlFiles, schemaFolder } from '../local-backend/server/database.ts';
import { createFolderStore } from '../local-backend/server/fileStore.ts';
import { DataFolderError, lockFolder } from '../local-backend/server/folderLock.ts';
import { serveBackend } from '../local-backend/server/serveBackend.ts';

/** Companies, postal codes, positions, roads and maps of the sample come from it, too: nothing leaves the machine. */
export function sampleServices(url: string) {
  const lookups = `${url}/functions/v1/public-lookups`;
  return {
    VITE_CNPJ_LOOKUP_URL: lookups,
    VITE_CEP_LOOKUP_URL: lookups,
    VITE_GEOCODER_URL: lookups,
    VITE_ROUTING_URL: `${url}/functions/v1/road-routes`,
    VITE_MAP_TILES_URL: `${url}/functions/v1/map-tiles/{z}/{x}/{y}`,
  };
}

export type SampleBackend = {
  url: string;
  anonKey: string;
  /** After that its salespeople have nothing to do. */
  lastsUntil: Date;
  close: () => Promise<void>;
};

const serverFolder = join(schemaFolder, '../server');

/** Stands in place of the fingerprint until the sample is whole: nobody has worked with such data yet. */
const UNFINISHED = 'unfinished';

/** The visits of the sample reach this far ahead; after that its salespeople have nothing to do. */
const SAMPLE_LASTS_MS = 6 * 24 * 60 * 60_000;

/** Changes with every table and right, so that data made with others is recognised. */
const schemaFingerprint = () =>
  createHash('sha256')
    .update(
      [schemaFolder, serverFolder]
        .flatMap(readSqlFiles)
        .map(({ name, hash }) => name + hash)
        .join(),
    )
    .digest('hex');

/** The secret outlives `--fresh`, so that a browser that is still signed in is not refused as a forger. */
function readSecret(folder: string): string {
  const file = join(folder, 'secret.key');
  if (!existsSync(file)) writeFileSync(file, randomBytes(48).toString('base64url'), { mode: 0o600 });
  const secret = readFileSync(file, 'utf8').trim();
  if (secret.length >= 32) return secret;
  throw new DataFolderError(`A chave em ${file} está danificada. Apague esse arquivo: uma nova será criada.`);
}

/**
 * Makes room for a new sample where the present one is unfinished or belongs to another schema. Only `fresh`
 * throws data away; otherwise it is put aside.
 */
export function prepareData(folder: string, fresh: boolean, say: (text: string) => void) {
  const database = join(folder, 'postgres');
  const files = join(folder, 'files');
  const note = join(folder, 'schema.sha256');
  const schema = schemaFingerprint();
  const release = lockFolder(database);
  try {
    const madeWith = existsSync(note) ? readFileSync(note, 'utf8') : null;
    if (fresh || madeWith !== schema) {
      const aside = join(folder, 'anterior');
      if (!fresh && madeWith !== UNFINISHED && existsSync(database)) {
        rmSync(aside, { recursive: true, force: true });
        mkdirSync(aside);
        renameSync(database, join(aside, 'postgres'));
        if (existsSync(files)) renameSync(files, join(aside, 'files'));
        say(`O banco de dados mudou com esta versão. Os dados anteriores ficaram em ${aside}.`);
      }
      for (const path of [database, files]) rmSync(path, { recursive: true, force: true });
      writeFileSync(note, UNFINISHED);
    }
  } finally {
    release();
  }
  return {
    database,
    files,
    markFilled: () => writeFileSync(note, schema),
    lastsUntil: () => new Date(statSync(note).mtimeMs + SAMPLE_LASTS_MS),
  };
}

/** The local backend on the data of this folder, filled with the sample company when it is new. */
export async function startSampleBackend(options: {
  folder: string;
  port: number;
  fresh: boolean;
  say: (text: string) => void;
}): Promise<SampleBackend> {
  const { folder, port, fresh, say } = options;
  process.env.SUPER_ADMIN_PASSWORD ||= samplePassword;
  try {
    mkdirSync(folder, { recursive: true });
  } catch (error) {
    throw new DataFolderError(`A pasta ${folder} não pode ser usada: ${(error as Error).message}`);
  }
  const secret = readSecret(folder);
  const { database, files, markFilled, lastsUntil } = prepareData(folder, fresh, say);
  const { db, isNew } = await openDatabase({ folder: database });
  try {
    if (isNew) {
      say('Criando a empresa de exemplo…');
      await fillSample(db);
      markFilled();
    } else if (lastsUntil() < new Date()) {
      say('A empresa de exemplo já tem alguns dias. "npm start -- --fresh" a refaz com as datas de hoje.');
    }
    const url = `http://127.0.0.1:${port}`;
    await moveGateway(db, url);
    await moveSampleApi(db, url);
    const erp = await serveErp();
    await moveErp(db, erp.port);
    const backend = await createBackend({ db, secret, publicUrl: url, files: createFolderStore(files) });
    await endFormerPasses(db, backend.context.serviceRoleKey);
    const { close } = await serveBackend(backend, port);
    const endCalls = callRegularly({ fetch: backend.fetch, url, key: backend.context.serviceRoleKey });
    return {
      url,
      anonKey: backend.context.anonKey,
      lastsUntil: lastsUntil(),
      close: async () => {
        endCalls();
        await close();
        await erp.close();
        await db.close();
      },
    };
  } catch (error) {
    await db.close();
    throw error;
  }
}
