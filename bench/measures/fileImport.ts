/*
 * Writes a large CSV file, brings it through the app's import dialog as an administrator, and
 * times the reading and the check while frames are watched. Both measures take their figures from
 * one import, kept in `times`. The app comes from the production build, but the frame watcher is
 * loaded from the sources' address.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { signIn } from '../app.ts';
import type { BenchHouse, Measure } from '../measure.ts';

const ROWS = 50_000;

/** On the disk: given by the test tool itself, its bytes would hold up the page. */
async function writeFileOf(rows: number): Promise<string> {
  // Semicolons part the fields, so the decimal comma in `1.500,50` needs no quotes. The order of
  // the values must follow the header below.
  const lines = Array.from(
    { length: rows },
    (_, n) =>
      `${n};Comércio de Alimentos ${n} Ltda;Mercearia ${n};(19) 99999-${n % 10_000};Rua das Flores;${n};Centro;Campinas;São Paulo;1.500,50`,
  );
  const header = 'codigo;razao_social;nome_fantasia;telefone;endereco;numero;bairro;cidade;uf;limite_credito';
  // Each file gets a new folder of its own, which lets the caller remove the whole folder
  // afterwards.
  const path = join(await mkdtemp(join(tmpdir(), 'bench-')), 'clientes.csv');
  await writeFile(path, [header, ...lines].join('\n'));
  return path;
}

type Times = { readMs: number; checkMs: number; longestFrameMs: number };

async function timeImport({ app, browser, share, address: sources }: BenchHouse): Promise<Times> {
  const path = await writeFileOf(ROWS * share);
  const { address } = await app();
  const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, locale: 'pt-BR' });
  const page = await signIn(context, address, 'admin@exemplo.com.br');
  await page.goto(`${address}/external-db?aba=files`);
  await page.getByRole('button', { name: 'Importar Arquivo CSV' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByText('Codificação do arquivo').waitFor();
  // What the device still fetches after signing in keeps the backend busy, and with it this very process.
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(1_000);
  // A handle keeps the watcher alive in the page, where `stop` is called later. It must start
  // before the file is chosen, or the frames of the reading would be missed.
  const frames = await page.evaluateHandle(
    async (url) => ((await import(url)) as typeof import('../pages/painted.ts')).watchFrames(),
    `${sources}/bench/pages/painted.ts`,
  );
  let start = performance.now();
  await dialog.locator('input[type=file]').setInputFiles(path);
  await dialog.getByText('registros encontrados').waitFor();
  const readMs = performance.now() - start;
  // Choosing the table falls between the two timings, so the test tool's clicks here don't count
  // as reading or checking; the frames are still watched.
  await dialog.getByLabel('Tabela de destino').click();
  await page.getByRole('option', { name: 'Clientes', exact: true }).click();
  start = performance.now();
  await dialog.getByRole('button', { name: 'Visualizar' }).click();
  await dialog.getByText('Total de').waitFor();
  const checkMs = performance.now() - start;
  // `stop` hands over the frame times, of which the longest counts.
  const longestFrameMs = Math.max(...(await frames.evaluate(({ stop }) => stop())));
  await context.close();
  await rm(dirname(path), { recursive: true });
  return { readMs, checkMs, longestFrameMs };
}

let times: Promise<Times> | undefined;

export const measure: Measure[] = [
  {
    what: 'a file of 50,000 customers read, checked and shown',
    aim: 3_000,
    unit: ' ms',
    async take(house) {
      // Whichever measure comes first starts the import, and the other waits for the same promise.
      times ??= timeImport(house);
      const { readMs, checkMs } = await times;
      return {
        value: readMs + checkMs,
        detail: `read in ${readMs.toFixed(0)} ms, checked in ${checkMs.toFixed(0)} ms`,
      };
    },
  },
  {
    what: 'the longest frame meanwhile',
    aim: 50,
    unit: ' ms',
    async take(house) {
      times ??= timeImport(house);
      const { longestFrameMs } = await times;
      return { value: longestFrameMs, detail: 'from choosing the file to its preview' };
    },
  },
];
