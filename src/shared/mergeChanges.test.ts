/*
 * Checks a three-way merge: `seen` is the value both sides started from, `mine` the change made
 * here, `now` what stands there at present. Changes to different parts are joined; changes that
 * collide give no merged value.
 */
import { expect, test } from 'vitest';
import { mergeValue } from './mergeChanges';

/**
 * Kept apart from null, which is a valid merged result when a field was emptied here.
 */
const ASK = undefined;

// In the entry case, id 1 takes q 2 from here and p 5 from there; the new entries 2 and 3 both
// stay, the other side's first. In the key case, `c` was removed here and untouched there, so it
// stays out.
test.each([
  { what: 'untouched elsewhere', seen: 1, mine: 2, now: 1, merged: 2 },
  {
    what: 'the same moment, written otherwise',
    seen: '2026-01-05T12:00:00Z',
    mine: null,
    now: '2026-01-05T12:00:00+00:00',
    merged: null,
  },
  { what: 'an hour without its seconds', seen: '13:00', mine: '15:30', now: '13:00:00', merged: '15:30' },
  { what: 'both to different values', seen: 1, mine: 2, now: 3, merged: ASK },
  { what: 'emptied here, changed there', seen: 'a', mine: '', now: 'b', merged: ASK },
  { what: 'a term each', seen: ['a', 'b'], mine: ['a', 'b', 'c'], now: ['b', 'd'], merged: ['b', 'd', 'c'] },
  { what: 'a list in two orders', seen: ['a', 'b'], mine: ['b', 'a'], now: ['a', 'b', 'c'], merged: ASK },
  {
    what: 'a field of one entry each',
    seen: [{ id: 1, q: 1, p: 1 }],
    mine: [{ id: 1, q: 2, p: 1 }, { id: 3 }],
    now: [{ id: 1, q: 1, p: 5 }, { id: 2 }],
    merged: [{ id: 1, q: 2, p: 5 }, { id: 2 }, { id: 3 }],
  },
  { what: 'one entry in two versions', seen: [{ q: 1 }], mine: [{ q: 2 }], now: [{ q: 3 }], merged: ASK },
  {
    what: 'a key each',
    seen: { a: 1, b: 1, c: 1 },
    mine: { a: 2, b: 1 },
    now: { a: 1, b: 3, c: 1 },
    merged: { a: 2, b: 3 },
  },
  { what: 'the same key', seen: { a: 1 }, mine: { a: 2 }, now: { a: 3 }, merged: ASK },
])('two changes to $what', ({ seen, mine, now, merged }) =>
  expect(mergeValue(seen, mine, now)).toEqual(merged),
);
