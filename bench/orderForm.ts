import type { Page } from '@playwright/test';
import type { BenchHouse, MeasureResult } from './measure.ts';
import { quietestRound } from './rounds.ts';

type Tools = typeof import('./pages/orderForm.tsx');

const ROUNDS = 3;

/** Opens the form of an order of 100 lines on a phone, and takes the times that `run` measures on the page. */
export const timeOnOrderForm = (
  { browser, address }: BenchHouse,
  run: (page: Page, paintedTools: string) => Promise<number[]>,
): Promise<MeasureResult> =>
  quietestRound(ROUNDS, async () => {
    const page = await browser.newPage({ viewport: { width: 360, height: 780 } });
    await page.goto(`${address}/bench/pages/blank.html`);
    const url = `${address}/bench/pages/orderForm.tsx`;
    await page.evaluate(async (url) => ((await import(url)) as Tools).showOrderForm(), url);
    await page.getByText('100 itens').waitFor();
    const times = await run(page, `${address}/bench/pages/painted.ts`);
    await page.close();
    return times;
  });
