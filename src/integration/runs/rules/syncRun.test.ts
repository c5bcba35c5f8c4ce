/*
 * Checks which runs withoutStaleRuns leaves in the list when a running one stands beside another
 * run. The cases vary time, source and table one by one.
 */
import { expect, test } from 'vitest';
import { withoutStaleRuns } from './syncRun';

/**
 * The minute must be a single digit, because a 0 is put before it. An explicit null source stays
 * null, as defaults replace undefined alone.
 */
const run = (
  id: string,
  status: string,
  minute: number,
  source: string | null = 's',
  target = 'clientes',
) => ({
  id,
  status,
  source_id: source,
  source_name: 'ERP',
  target_table: target,
  started_at: `2026-12-25T10:0${minute}:00+00:00`,
});

// Each row holds a case name, the runs and the ids expected to remain, in input order. Equal start
// times count as later, so 'stale' goes.
test.each([
  ['a run that ended later', [run('later', 'success', 2), run('stale', 'running', 1)], ['later']],
  ['one of the same moment', [run('same', 'error', 1), run('stale', 'running', 1)], ['same']],
  ['one that ended earlier', [run('now', 'running', 2), run('before', 'success', 1)], ['now', 'before']],
  ['another source', [run('other', 'success', 2, 't'), run('now', 'running', 1)], ['other', 'now']],
  [
    'the same name and table without an id',
    [run('later', 'failed', 2, null), run('x', 'running', 1)],
    ['later'],
  ],
  [
    'the same name, another table',
    [run('o', 'success', 2, null, 'produtos'), run('now', 'running', 1)],
    ['o', 'now'],
  ],
])('a running run next to %s', (_case, runs, shown) =>
  expect(withoutStaleRuns(runs).map(({ id }) => id)).toEqual(shown),
);
