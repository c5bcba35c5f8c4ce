/*
 * Checks how stored shares are matched to the lines in use, when a sum of shares may be saved, and
 * what a new line starts with.
 */
import { expect, test } from 'vitest';
import { lineEntries, sumOfShares } from './idealMix';
import { newLine } from './productLine';

/**
 * The null quantity is there to show the default of 1 being filled in.
 */
const stored = { linha_produto_id: 'b', percentual_ideal: 60, quantidade_sugerida: null, tipo_item: 'BASE' };

test('each line in use has its entry, in their order; others are passed over', () => {
  expect(
    lineEntries([{ id: 'a' }, { id: 'b' }], [{ ...stored, linha_produto_id: 'antiga' }, stored]),
  ).toEqual([
    { linha_produto_id: 'a', percentual_ideal: 0, quantidade_sugerida: 1, tipo_item: 'COMPLEMENTAR' },
    { linha_produto_id: 'b', percentual_ideal: 60, quantidade_sugerida: 1, tipo_item: 'BASE' },
  ]);
});

test.each([
  [[40, 35, 25], true],
  [[40, 35, 30], false],
  [[0, 0], true],
])('shares of %j can be saved: %s', (shares, isValid) => {
  // Takes the default entry of a line with nothing stored and replaces its share; 40 + 35 + 30 is
  // 105 and fails.
  const entries = shares.map((percentual_ideal) => ({
    ...lineEntries([{ id: 'a' }], [])[0]!,
    percentual_ideal,
  }));
  expect(sumOfShares(entries).isValid).toBe(isValid);
});

// Count 9 reaches the last of ten colours; count 10 is past the end and gets the fallback.
test('new lines take the palette’s colours in turn', () => {
  expect([0, 9, 10].map((count) => newLine(count).cor)).toEqual(['#22c55e', '#14b8a6', '#6366f1']);
  expect(newLine(10).ordem).toBe(11);
});
