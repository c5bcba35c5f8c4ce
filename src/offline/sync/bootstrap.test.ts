/*
 * Runs the bootstrap against a catalog that is a single variable: null means no usable catalog,
 * and a number serves as its readiness stamp. The table of cases crosses what the device held
 * before with what the load leaves behind and checks phase, flag and reported phases. The last
 * test overlaps two starts for the same user and tenant, so that the second first joins the
 * failing run and then makes one of its own.
 */
import { expect, test, vi } from 'vitest';
import { type BootPhase, runBootstrapAnew, runOfflineBootstrap } from './bootstrap';

vi.spyOn(console, 'error').mockReturnValue();

/** `loads` is the catalog that the download leaves behind, by its time of completion; null fails it. */
async function bootWith({ stored, loads }: { stored: number | null; loads: number | null }) {
  let catalog = stored;
  const phases: BootPhase[] = [];
  const { phase, usingPreviousSnapshot } = await runOfflineBootstrap({
    userId: 'ana',
    tenantId: 'loja',
    runCriticalSync: async () => {
      if (loads === null) throw new Error('Failed to fetch');
      catalog = loads;
    },
    isCatalogUsable: () => catalog !== null,
    getReadinessStamp: () => catalog,
    runComplementary: async () => {},
    onPhase: (next) => phases.push(next),
  });
  expect(phases).toEqual(['running', 'finalizing', phase]);
  return { phase, usingPreviousSnapshot };
}

// With 1 stored and 1 loaded the stamp is the same before and after, so a load that didn't throw
// still counts as `stale`.
test.each([
  { name: 'first load', stored: null, loads: 2, phase: 'ready', previous: false },
  { name: 'newer load', stored: 1, loads: 2, phase: 'ready', previous: false },
  { name: 'incomplete load keeps the old catalog', stored: 1, loads: 1, phase: 'stale', previous: true },
  { name: 'failed load keeps the old catalog', stored: 1, loads: null, phase: 'stale', previous: true },
  { name: 'failed load without an old catalog', stored: null, loads: null, phase: 'failed', previous: false },
])('preparation: $name', async ({ stored, loads, phase, previous }) =>
  expect(await bootWith({ stored, loads })).toEqual({ phase, usingPreviousSnapshot: previous }),
);

test('a load that lost the signal is made up for by the start that follows it', async () => {
  let catalog: number | null = null;
  let loseSignal = () => {};
  const input = {
    userId: 'ana',
    tenantId: 'loja',
    isCatalogUsable: () => catalog !== null,
    getReadinessStamp: () => catalog,
    runComplementary: async () => {},
  };
  const first = runOfflineBootstrap({
    ...input,
    runCriticalSync: () =>
      new Promise((_, reject) => {
        loseSignal = () => reject(new Error('Failed to fetch'));
      }),
  });
  const load = async () => {
    catalog = 1;
  };
  // It must begin while the first still runs: it joins that one, gets `failed`, and starts again
  // with `load` because the callback says it is still wanted.
  const second = runBootstrapAnew({ ...input, runCriticalSync: load }, () => true);
  loseSignal();
  expect((await first).phase).toBe('failed');
  expect((await second).phase).toBe('ready');
});
