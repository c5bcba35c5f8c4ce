import { expect, test, vi } from 'vitest';
import { type BootPhase, runOfflineBootstrap } from './bootstrap';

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

test.each([
  { name: 'first load', stored: null, loads: 2, phase: 'ready', previous: false },
  { name: 'newer load', stored: 1, loads: 2, phase: 'ready', previous: false },
  { name: 'incomplete load keeps the old catalog', stored: 1, loads: 1, phase: 'stale', previous: true },
  { name: 'failed load keeps the old catalog', stored: 1, loads: null, phase: 'stale', previous: true },
  { name: 'failed load without an old catalog', stored: null, loads: null, phase: 'failed', previous: false },
])('preparation: $name', async ({ stored, loads, phase, previous }) =>
  expect(await bootWith({ stored, loads })).toEqual({ phase, usingPreviousSnapshot: previous }),
);
