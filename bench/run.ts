import { readdir } from 'node:fs/promises';
import { loadavg } from 'node:os';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { createServer } from 'vite';
import { findWholeBrowser } from '../scripts/browser.mjs';
import { type BenchApp, startBenchApp } from './app.ts';
import type { BenchHouse, Measure } from './measure.ts';

/**
 * `npm run bench` takes every measure in `bench/measures/`; `npm run bench -- catalog` those whose file name
 * contains the word, and `--small` with a tenth of the rows, for a quick look while working on one. Aims that
 * compare two ways do so within one run, so the machine's speed doesn't matter.
 */
const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: { small: { type: 'boolean', default: false } },
});
const share = options.small ? 0.1 : 1;
const folder = new URL('./measures/', import.meta.url);
const files = (await readdir(folder))
  .filter((name) => positionals.length === 0 || positionals.some((word) => name.includes(word)))
  .sort();
if (files.length === 0) throw new Error(`No measure is called "${positionals.join(' ')}".`);

// What users get is React without its checks for developers.
process.env.NODE_ENV = 'production';
// Pages that import parts of the app need an address to name, though these measures never call it.
process.env.VITE_SUPABASE_URL ??= 'http://localhost:1';
process.env.VITE_SUPABASE_ANON_KEY ??= 'bench';
// Maps stand on an empty ground: a tile server would be measured with them.
process.env.VITE_MAP_TILES_URL ??= 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>';
const server = await createServer({
  root: fileURLToPath(new URL('..', import.meta.url)),
  logLevel: 'error',
  // Apart from the packages that the development server has prepared with those checks.
  cacheDir: 'node_modules/.vite-bench',
  // A package found only later would reload the page in the middle of a measure.
  optimizeDeps: { entries: ['index.html', 'bench/pages/*.{ts,tsx}'] },
  server: { port: 5290, strictPort: false, hmr: false, watch: null },
});
await server.listen();
const executable = findWholeBrowser() ?? undefined;
const browser = await chromium.launch({ executablePath: executable });

let app: Promise<BenchApp> | undefined;
const house: BenchHouse = {
  browser,
  executable,
  share,
  address: server.resolvedUrls!.local[0]!.replace(/\/$/, ''),
  app: () => {
    app ??= startBenchApp(share);
    return app;
  },
};

type Outcome = { verdict: 'reached' | 'MISSED' | 'FAILED'; what: string; figure: string; aim: string };

async function take(measure: Measure): Promise<Outcome> {
  const { what, unit } = measure;
  const aim = `${measure.aim}${unit}`;
  try {
    const { value, detail } = await measure.take(house);
    // Not the other way round: what isn't a number has reached nothing.
    const verdict = value <= measure.aim ? 'reached' : 'MISSED';
    const figure = `${value.toFixed(value < 10 ? 2 : 0)}${unit}`;
    console.log(`${what}: ${figure}\n    ${detail}`);
    return { verdict, what, figure, aim };
  } catch (error) {
    console.error(`${what}:`, error);
    return { verdict: 'FAILED', what, figure: '–', aim };
  }
}

const outcomes: Outcome[] = [];
const loadBefore = loadavg()[0]!;
try {
  for (const file of files) {
    const { measure } = (await import(new URL(file, folder).href)) as { measure: Measure | Measure[] };
    for (const one of [measure].flat()) outcomes.push(await take(one));
  }
} finally {
  await browser.close();
  await server.close();
  await app?.then(({ close }) => close()).catch(() => {});
}

const width = (field: keyof Outcome) => Math.max(...outcomes.map((outcome) => outcome[field].length));
const [whatWidth, figureWidth, aimWidth] = [width('what'), width('figure'), width('aim')];
console.log(`\nLoad of the machine: ${loadBefore.toFixed(1)} before, ${loadavg()[0]!.toFixed(1)} after`);
if (options.small) console.log('With a tenth of the rows: the aims are meant for all of them.');
for (const { verdict, what, figure, aim } of outcomes) {
  console.log(
    `${verdict.padEnd(7)}  ${what.padEnd(whatWidth)}  ${figure.padStart(figureWidth)}  (at most ${aim.padStart(aimWidth)})`,
  );
}
// Connections of the database and the browser may linger: the verdict is final.
process.exit(outcomes.every(({ verdict }) => verdict === 'reached') ? 0 : 1);
