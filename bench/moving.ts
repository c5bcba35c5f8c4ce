/*
 * Turns a page file and a movement into a measure of frame times. Each round opens a fresh page,
 * has the file's `show` draw its things, and watches frames only around `move`, so that loading
 * stays out of the times.
 */
import type { Page } from '@playwright/test';
import type { Measure } from './measure.ts';
import { quietestRound } from './rounds.ts';

const ROUNDS = 3;
const SETTLE_MS = 500;

/** One skipped refresh of the screen lasts 33.3 ms. */
const ONE_SKIPPED_MS = 34;

/** The frames while something is moved on a page of `bench/pages/` that shows so many things. */
export const framesWhileMoving = (
  what: string,
  file: string,
  things: number,
  move: (page: Page) => Promise<void>,
): Measure => ({
  what: `a frame while ${what}`,
  aim: ONE_SKIPPED_MS,
  unit: ' ms',
  take: ({ browser, address, share }) =>
    quietestRound(ROUNDS, async () => {
      const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
      const pages = `${address}/bench/pages`;
      await page.goto(`${pages}/blank.html`);
      await page.evaluate(async ({ url, count }) => (await import(url)).show(count), {
        url: `${pages}/${file}`,
        count: things * share,
      });
      await page.locator('canvas, h2, h3').first().waitFor();
      // The first canvas or heading can be there before the rest is drawn; frames of that work
      // must not count.
      await page.waitForTimeout(SETTLE_MS);
      const frames = await page.evaluateHandle(
        async (url) => ((await import(url)) as typeof import('./pages/painted.ts')).watchFrames(),
        `${pages}/painted.ts`,
      );
      await move(page);
      // `stop` is a function inside the page and can't be handed to Node, so it is called there
      // and only the numbers come back.
      const times = await frames.evaluate(({ stop }) => stop());
      await page.close();
      return times;
    }),
});
