import type { Page } from '@playwright/test';
import type { BenchHouse, MeasureResult } from './measure.ts';

type Tools = typeof import('./pages/orderForm.tsx');

const ROUNDS = 3;

const at = (part: number, sorted: readonly number[]) => sorted[Math.ceil(sorted.length * part) - 1]!;

/**
 * Opens the form of an order of 100 lines on a phone, and takes the times that `run` measures on the page. What
 * else the machine does can only add to them, so the quietest round counts.
 */
export async function timeOnOrderForm(
  { browser, address }: BenchHouse,
  run: (page: Page, pageTools: string) => Promise<number[]>,
): Promise<MeasureResult> {
  const rounds: number[][] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await browser.newPage({ viewport: { width: 360, height: 780 } });
    const tools = `${address}/bench/pages/orderForm.tsx`;
    await page.goto(`${address}/bench/pages/blank.html`);
    await page.evaluate(async (url) => ((await import(url)) as Tools).showOrderForm(), tools);
    await page.getByText('100 itens').waitFor();
    rounds.push((await run(page, tools)).sort((a, b) => a - b));
    await page.close();
  }
  rounds.sort((a, b) => at(0.95, a) - at(0.95, b));
  const [quietest = []] = rounds;
  return {
    value: at(0.95, quietest),
    detail: `half within ${at(0.5, quietest).toFixed(0)} ms, the slowest ${at(1, quietest).toFixed(0)} ms, of ${quietest.length}; other rounds ${rounds
      .slice(1)
      .map((times) => `${at(0.95, times).toFixed(0)} ms`)
      .join(' and ')}`,
  };
}
