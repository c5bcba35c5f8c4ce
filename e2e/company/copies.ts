import { once } from 'node:events';
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { build } from 'vite';
import { freePort } from '../../scripts/freePort.ts';
import { sampleServices, startSampleBackend } from '../../scripts/sampleBackend.ts';
import { createSiteServer } from '../../scripts/siteServer.ts';

/** Stands in the built site for the address of a backend, which each copy has of its own. */
const ANY_BACKEND = 'http://empresa.invalid';
const COMPANY = ['postgres', 'schema.sha256', 'secret.key'];

const say = () => {};

/** Builds the site and fills a sample company, both to be copied. */
async function prepare(folder: string) {
  const company = await startSampleBackend({ folder, port: await freePort(), fresh: true, say });
  await company.close();
  process.env.VITE_SUPABASE_URL = ANY_BACKEND;
  process.env.VITE_SUPABASE_ANON_KEY = company.anonKey;
  Object.assign(process.env, sampleServices(ANY_BACKEND));
  await build({ logLevel: 'warn', build: { outDir: join(folder, 'site'), emptyOutDir: true } });
}

/**
 * Serves a copy of both, and tells the process that asked for it where. On a busy machine thousands of files would wait
 * for their turn one by one, were they not copied in one go.
 */
async function serve(folder: string, name: string) {
  const own = join(folder, name);
  rmSync(own, { recursive: true, force: true });
  for (const part of [...COMPANY, 'site']) cpSync(join(folder, part), join(own, part), { recursive: true });
  const { url } = await startSampleBackend({ folder: own, port: await freePort(), fresh: false, say });
  const scripts = join(own, 'site/assets');
  for (const file of readdirSync(scripts)) {
    if (!file.endsWith('.js')) continue;
    const code = readFileSync(join(scripts, file), 'utf8');
    if (code.includes(ANY_BACKEND)) writeFileSync(join(scripts, file), code.replaceAll(ANY_BACKEND, url));
  }
  const site = createSiteServer(join(own, 'site'));
  await once(site.listen(0, 'localhost'), 'listening');
  process.send?.(`http://localhost:${(site.address() as AddressInfo).port}`);
  // Nobody needs the data any more.
  process.on('disconnect', () => process.exit());
}

const [folder, name] = process.argv.slice(2);
if (name) await serve(folder!, name);
else await prepare(folder!);
