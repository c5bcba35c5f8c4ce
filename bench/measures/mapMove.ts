import type { Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';

type Tools = typeof import('../pages/map.tsx');

const CUSTOMERS = 3_000;
const ROUNDS = 3;
const DRAGS = 12;

export const measure: Measure = {
  what: 'a frame while the map of 3,000 customers is dragged and zoomed',
  aim: 33,
  unit: ' ms',
  take: ({ browser, address, share }) =>
    quietestRound(ROUNDS, async () => {
      const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
      await page.goto(`${address}/bench/pages/blank.html`);
      const url = `${address}/bench/pages/map.tsx`;
      const show = async ({ url, count }: { url: string; count: number }) =>
        ((await import(url)) as Tools).showMap(count);
      await page.evaluate(show, { url, count: CUSTOMERS * share });
      await page.locator('canvas').waitFor();
      await page.waitForTimeout(500);
      const frames = await page.evaluateHandle(
        async (url) => ((await import(url)) as Tools).watchFrames(),
        url,
      );
      for (let drag = 0; drag < DRAGS; drag++) {
        const way = drag % 2 ? -1 : 1;
        await page.mouse.move(700 - way * 250, 350 - way * 100);
        await page.mouse.down();
        await page.mouse.move(700 + way * 250, 350 + way * 100, { steps: 25 });
        await page.mouse.up();
        if (drag % 4 === 3) await page.mouse.wheel(0, way * 240);
        await page.waitForTimeout(300);
      }
      const times = await frames.evaluate(({ stop }) => stop());
      await page.close();
      return times;
    }),
};
