import type { Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';

type Tools = typeof import('../pages/board.tsx');

const DEALS = 2_000;
const ROUNDS = 3;
const MOVES = 8;

export const measure: Measure = {
  what: 'a frame while a card is taken, moved and dropped among 2,000 deals',
  aim: 33,
  unit: ' ms',
  take: ({ browser, address, share }) =>
    quietestRound(ROUNDS, async () => {
      const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
      await page.goto(`${address}/bench/pages/blank.html`);
      const url = `${address}/bench/pages/board.tsx`;
      const show = async ({ url, count }: { url: string; count: number }) =>
        ((await import(url)) as Tools).showBoard(count);
      await page.evaluate(show, { url, count: DEALS * share });
      const columns = await page
        .getByRole('region')
        .filter({ has: page.getByRole('heading') })
        .all();
      await page.waitForTimeout(500);
      const count = columns[0]!.getByRole('heading');
      const before = await count.textContent();
      const frames = await page.evaluateHandle(
        async (url) => ((await import(url)) as Tools).watchFrames(),
        url,
      );
      for (let move = 0; move < MOVES; move++) {
        const grip = columns[0]!.getByRole('button', { name: /^Mover/ }).first();
        const from = (await grip.boundingBox())!;
        const to = (await columns[1 + (move % 4)]!.boundingBox())!;
        await page.mouse.move(from.x + 10, from.y + 10);
        await page.mouse.down();
        await page.mouse.move(to.x + 100, to.y + 250, { steps: 40 });
        await page.mouse.up();
        await page.waitForTimeout(200);
      }
      const times = await frames.evaluate(({ stop }) => stop());
      if ((await count.textContent()) === before) throw new Error('No card has moved.');
      await page.close();
      return times;
    }),
};
