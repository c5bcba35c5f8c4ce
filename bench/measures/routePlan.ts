/*
 * Has a blank page group customers into days and weeks, and reports from `suggest` either the
 * times of the grouping or the frames drawn meanwhile. Each measure makes its own three rounds of
 * five suggestions, so neither uses the other's figures.
 */
import type { BenchHouse, Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';

type Plans = typeof import('../pages/routePlan.ts');
type Frames = typeof import('../pages/painted.ts');

/**
 * At a share of 0.1 the page groups 200 customers.
 */
const CUSTOMERS = 2_000;
const ROUNDS = 3;
const REPEATS = 5;

/** The times of the suggestions, and of all frames that the page drew meanwhile. */
async function suggest({ browser, address, share }: BenchHouse) {
  const page = await browser.newPage();
  await page.goto(`${address}/bench/pages/blank.html`);
  const found = await page.evaluate(
    async ({ plans, painted, count, repeats }) => {
      const { timeSuggestion } = (await import(plans)) as Plans;
      const { watchFrames } = (await import(painted)) as Frames;
      // The first one also fetches the worker's script.
      await timeSuggestion(10);
      // Watching starts after the small first suggestion, so fetching the script doesn't show in
      // the frames.
      const frames = watchFrames();
      const times: number[] = [];
      // One after another, so that no suggestion competes with the next for the processor.
      for (let n = 0; n < repeats; n++) times.push(await timeSuggestion(count));
      return { times, frames: frames.stop() };
    },
    {
      plans: `${address}/bench/pages/routePlan.ts`,
      painted: `${address}/bench/pages/painted.ts`,
      count: CUSTOMERS * share,
      repeats: REPEATS,
    },
  );
  await page.close();
  return found;
}

export const measure: Measure[] = [
  {
    what: '2,000 customers grouped into days and weeks',
    aim: 1_000,
    unit: ' ms',
    take: (house) => quietestRound(ROUNDS, async () => (await suggest(house)).times),
  },
  {
    what: 'a frame while they are grouped',
    aim: 33,
    unit: ' ms',
    take: (house) => quietestRound(ROUNDS, async () => (await suggest(house)).frames),
  },
];
