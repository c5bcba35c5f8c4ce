/*
 * Measures the inbox in two ways: frames while a list is scrolled by the wheel, and the time from
 * a typed key to the painted result. The scrolling runs through `framesWhileMoving`; the typing
 * opens its own page, as it needs times for each key.
 */
import type { Page } from '@playwright/test';
import type { Measure } from '../measure.ts';
import { framesWhileMoving } from '../moving.ts';
import { quietestRound } from '../rounds.ts';
import { timeTypingInto } from '../typing.ts';

const MESSAGES = 5_000;
const TURNS = 40;

async function scroll(page: Page, region: string, by: number) {
  const box = page.getByRole('region', { name: region, exact: true });
  const from = await box.evaluate((element) => element.scrollTop);
  // Wheel events go to whatever lies under the mouse, so the region must be hovered first.
  await box.hover();
  for (let turn = 0; turn < TURNS; turn++) {
    await page.mouse.wheel(0, by);
    await page.waitForTimeout(30);
  }
  if ((await box.evaluate((element) => element.scrollTop)) === from) throw new Error('Nothing has scrolled.');
}

/**
 * A negative `by` scrolls up, as for the messages.
 */
const scrolled = (what: string, region: string, by: number) =>
  framesWhileMoving(what, 'inbox.tsx', MESSAGES, (page) => scroll(page, region, by));

export const measure: Measure[] = [
  scrolled('2,000 talks are scrolled', 'Lista de conversas', 600),
  scrolled('a talk of 5,000 messages is scrolled', 'Mensagens', -600),
  {
    what: "a key typed in the inbox's search over 2,000 talks, to the painted result",
    aim: 25,
    unit: ' ms',
    take: ({ browser, address, share }) =>
      quietestRound(3, async () => {
        // Each round draws the inbox on a new page, so no search text is left from the round
        // before.
        const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
        const pages = `${address}/bench/pages`;
        await page.goto(`${pages}/blank.html`);
        await page.evaluate(async ({ url, count }) => (await import(url)).show(count), {
          url: `${pages}/inbox.tsx`,
          count: MESSAGES * share,
        });
        const times = await timeTypingInto(
          page.getByRole('searchbox', { name: 'Buscar' }),
          `${pages}/painted.ts`,
          ['ana', 'moura', 'bran', '5519', 'guerra 1'],
        );
        await page.close();
        return times;
      }),
  },
];
