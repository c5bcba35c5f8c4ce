/*
 * Checks the day rules at their edges: the turn of a month, figures saved on an earlier day,
 * division by zero, an almost reached goal and the minute a visit becomes overdue. Cases that
 * depend on a day or clock pass it in, so the real date doesn't matter.
 */
import { expect, test } from 'vitest';
import { figuresOnDay, goalProgress, isVisitOverdue, percentChange, salesFigures } from './salesDay';

/**
 * Without a time zone the text is read as local time, which is what getHours gives back in
 * isVisitOverdue.
 */
const at = (hour: string) => new Date(`2026-03-01T${hour}:00`);

test('on the first of a month yesterday counts, but not for the month, and tomorrow of a fast clock for today', () => {
  // Today's 75 is 70 + 5. The 200 of 28 February count as yesterday's but belong to another month,
  // and 27 February counts nowhere.
  const days = [
    { date: '2026-02-27', total: 999, count: 9 },
    { date: '2026-02-28', total: 200, count: 2 },
    { date: '2026-03-01', total: 70, count: 1 },
    { date: '2026-03-02', total: 5, count: 1 },
  ];
  expect(salesFigures(days, '2026-03-01')).toEqual({
    vendasHoje: 75,
    pedidosHoje: 2,
    vendasOntem: 200,
    pedidosOntem: 2,
    vendasMes: 75,
  });
});

test.each([
  { today: '2026-03-31', vendasHoje: 70, vendasOntem: 20, vendasMes: 500 },
  { today: '2026-04-01', vendasHoje: 0, vendasOntem: 70, vendasMes: 0 },
  { today: '2026-04-02', vendasHoje: 0, vendasOntem: 0, vendasMes: 0 },
])('figures saved on 31 March, seen on $today', ({ today, ...expected }) => {
  const saved = { vendasHoje: 70, pedidosHoje: 1, vendasOntem: 20, pedidosOntem: 1, vendasMes: 500 };
  // toMatchObject leaves the order counts and dia unchecked.
  expect(figuresOnDay({ ...saved, dia: '2026-03-31' }, today)).toMatchObject(expected);
});

test.each([
  [10, 0, 100],
  [0, 0, 0],
  [50, 200, -75],
])('today %d after yesterday %d is %d %%', (today, yesterday, change) =>
  expect(percentChange(today, yesterday)).toBe(change),
);

// 997 of 1000 is 99.7 percent and must stay 99, since 100 would claim a reached goal.
test.each([
  { name: 'on the way', sold: 250, target: 1000, expected: { missing: 750, percent: 25 } },
  { name: 'a few reais short', sold: 997, target: 1000, expected: { missing: 3, percent: 99 } },
  { name: 'above the goal', sold: 1500, target: 1000, expected: { missing: 0, percent: 100 } },
  { name: 'no goal set', sold: 500, target: 0, expected: null },
])('goal: $name', ({ sold, target, expected }) => expect(goalProgress(sold, target)).toEqual(expected));

test.each([
  ['09:30:00', '09:30', false],
  ['09:30:00', '09:31', true],
  [null, '17:59', false],
  [null, '18:00', true],
])('a visit for %s is overdue at %s: %s', (hour, clock, overdue) =>
  expect(isVisitOverdue(hour, at(clock))).toBe(overdue),
);
