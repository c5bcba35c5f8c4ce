import fc from 'fast-check';
import { afterAll, beforeAll, test, vi } from 'vitest';
import { anyHistory, type History } from './history';
import { openSalesDay } from './salesDay';
import { openShop } from './shop';

/**
 * The promise that sells this app: whatever the network, the battery and the fingers do, an order is never lost
 * and never doubled. `npm run test:faults -- --runs 5000` lives through the days that the unit suite has
 * no time for, and `--seed` repeats one that failed.
 */
const RUNS = Number(process.env.FAULT_RUNS || 50);
/** A history takes a second on a busy machine: what the time doesn't suffice for is not lived through. */
const SECONDS = Number(process.env.FAULT_SECONDS || 3000);
const SEED = process.env.FAULT_SEED ? Number(process.env.FAULT_SEED) : undefined;

let day: Awaited<ReturnType<typeof openSalesDay>>;

beforeAll(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  day = await openSalesDay(await openShop());
});

afterAll(() => day?.close());

test(`nothing is lost or doubled in ${RUNS} histories of faults`, {
  timeout: (SECONDS + 600) * 1000,
}, async () => {
  // The clock that the histories turn is not this one.
  let endsAt = performance.now() + SECONDS * 1000;
  let lived = 0;
  let hasFailed = false;
  const live = async (history: History) => {
    if (performance.now() > endsAt) return;
    try {
      await day.live(history);
    } catch (error) {
      // A failure is made smaller for a minute: that can go on for hours.
      if (!hasFailed) endsAt = performance.now() + 60_000;
      hasFailed = true;
      throw error;
    }
    if (!hasFailed) lived += 1;
  };
  const outcome = await fc.check(fc.asyncProperty(anyHistory, live), { numRuns: RUNS, seed: SEED });
  process.stdout.write(`faults: ${lived} histories, seed ${outcome.seed}\n`);
  if (outcome.failed) {
    const what = JSON.stringify(outcome.counterexample?.[0]);
    throw new Error(`seed ${outcome.seed}, ${what}`, { cause: outcome.errorInstance });
  }
});

test(
  'forty photos taken without signal arrive once, though the app is closed twice and the device full',
  {
    timeout: 120_000,
  },
  () =>
    day.live({
      hasLocks: true,
      moments: [
        [{ after: 0, deed: { do: 'trade-visit', tab: 0, photos: 40, ruptures: 3 } }],
        [{ after: 0, deed: { do: 'sync', tab: 0 } }],
        [{ after: 0, deed: { do: 'sync', tab: 0 } }],
      ],
      network: ['cut-before', 'none', 'none', 'cut-after'],
      kills: [25, 60],
      fullFor: 3,
    }),
);
