/*
 * Checks the merging of a list that was changed on two sides since the common state `[a, b]`. A
 * question arises only where both changed the same line; the handler registered here notes its
 * label and answers it.
 */
import { expect, test } from 'vitest';
import { answerBothChanged } from '@/shared/bothChanged';
import { overNewestLines } from './overNewest';

const line = (id: string, days = 1) => ({ id, days });
const [a, b, c, d] = ['a', 'b', 'c', 'd'].map((id) => line(id)) as [Line, Line, Line, Line];
type Line = ReturnType<typeof line>;

// Without `asked`, no question may come up. Lines added on both sides are both kept, those from
// `now` first: `[a, d, c]`.
test.each<{ what: string; mine: Line[]; now: Line[]; merged: Line[]; asked?: string }>([
  { what: 'an order here, a line there', mine: [b, a], now: [a, b, c], merged: [b, a, c] },
  { what: 'a line here, an order there', mine: [a, b, d], now: [b, a], merged: [b, a, d] },
  { what: 'the same line gone, another in its place', mine: [a, c], now: [a, d], merged: [a, d, c] },
  { what: 'a line added here, another taken out there', mine: [a, b, d], now: [a], merged: [a, d] },
  {
    what: 'the same line',
    mine: [a, line('b', 2)],
    now: [a, line('b', 3)],
    merged: [a, line('b', 3)],
    asked: 'b: Days',
  },
])('two change the lines of a list: $what', async ({ mine, now, merged, asked }) => {
  const labels: string[] = [];
  const stop = answerBothChanged(async (changes) => {
    labels.push(...changes.map(({ label }) => label));
    // With false the other side's value stays: `b` ends with 3 days, not with my 2.
    return false;
  });
  const result = await overNewestLines(
    [a, b],
    mine,
    now,
    ({ id }) => id,
    async ({ id }) => id,
  );
  stop();
  expect(result).toEqual(merged);
  expect(labels).toEqual(asked ? [asked] : []);
});
