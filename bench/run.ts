import { readdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { chromium } from '@playwright/test';
import { createServer } from 'vite';
import { findBrowser } from '../scripts/browser.mjs';
import type { Measure } from './measure.ts';

/**
 * `npm run bench` takes every measure in `bench/measures/`; `npm run bench -- catalog` those whose file name
 * contains the word. Aims that compare two ways do so within one run, so the machine's speed doesn't matter.
 */
const folder = new URL('./measures/', import.meta.url);
const wanted = process.argv[2] ?? '';
const files = (await readdir(folder)).filter((name) => name.includes(wanted)).sort();
if (files.length === 0) throw new Error(`No measure is called "${wanted}".`);

// What users get is React without its checks for developers.
process.env.NODE_ENV = 'production';
// Pages that import parts of the app need an address to name, though these measures never call it.
process.env.VITE_SUPABASE_URL ??= 'http://localhost:1';
process.env.VITE_SUPABASE_ANON_KEY ??= 'bench';
const server = await createServer({
  root: fileURLToPath(new URL('..', import.meta.url)),
  logLevel: 'error',
  // Apart from the packages that the development server has prepared with those checks.
  cacheDir: 'node_modules/.vite-bench',
  server: { port: 5290, strictPort: false, hmr: false, watch: null },
});
await server.listen();
const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });

let missed = 0;
try {
  const address = server.resolvedUrls!.local[0]!.replace(/\/$/, '');
  for (const file of files) {
    const { measure } = (await import(new URL(file, folder).href)) as { measure: Measure };
    const { value, detail } = await measure.take({ browser, address });
    const isReached = value <= measure.aim;
    if (!isReached) missed += 1;
    const figures = `${value.toFixed(2)}${measure.unit} (aim: at most ${measure.aim}${measure.unit})`;
    console.log(`${isReached ? 'reached' : 'MISSED '}  ${measure.what}: ${figures}\n         ${detail}`);
  }
} finally {
  await browser.close();
  await server.close();
}
process.exitCode = missed ? 1 : 0;
