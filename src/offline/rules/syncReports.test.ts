/*
 * Checks the texts and averages of the sync reports, with the ages and durations chosen at the
 * edges where the unit changes.
 */
import { expect, test } from 'vitest';
import { aggregateSyncSteps, formatDurationMs, formatElapsed } from './syncReports';

const SECOND = 1000;
const HOUR = 3600 * SECOND;

test.each([
  [59 * SECOND, 'há 59s'],
  [60 * SECOND, 'há 1min'],
  [HOUR - 1, 'há 59min'],
  [HOUR, 'há 1h'],
  [24 * HOUR - 1, 'há 23h'],
])('%d ms ago reads "%s"', (age, text) => expect(formatElapsed(0, age)).toBe(text));

test.each([
  [999, '999ms'],
  [1000, '1.0s'],
  [61_234, '61.2s'],
])('%d ms lasts "%s"', (ms, text) => expect(formatDurationMs(ms)).toBe(text));

test('the slowest step of several loads comes first, its failures counted', () => {
  const step = (name: string, durationMs: number, ok = true) => ({ step: name, durationMs, rows: 3, ok });
  const loads = [
    { steps: [step('clientes', 500), step('produtos', 1000)] },
    { steps: [step('produtos', 2001, false)] },
    { steps: null },
  ];
  // The two produtos runs took 1000 and 2001 ms, so their mean of 1500.5 rounds up to 1501. The
  // load with null steps adds nothing.
  expect(aggregateSyncSteps(loads)).toEqual([
    { step: 'produtos', avgMs: 1501, avgRows: 3, runs: 2, errors: 1 },
    { step: 'clientes', avgMs: 500, avgRows: 3, runs: 1, errors: 0 },
  ]);
});
