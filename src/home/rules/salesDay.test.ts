import { expect, test } from 'vitest';
import { figuresOnDay, goalProgress, isVisitOverdue, percentChange, salesFigures } from './salesDay';

const at = (hour: string) => new Date(`2026-03-01T${hour}:00`);

test('the figures follow the local day, and goods given away are no sale', () => {
  const order = (data_pedido: string, valor_total: number, valor_bonificacao: number | null = null) => ({
    data_pedido,
    valor_total,
    valor_bonificacao,
  });
  const orders = [
    order('2026-03-01T00:30:00-03:00', 100, 30),
    order('2026-03-01T09:00:00-03:00', 50, 50),
    // Already March in Greenwich, still February here.
    order('2026-03-01T02:00:00Z', 200),
    order('2026-02-27T12:00:00-03:00', 999),
  ];
  expect(salesFigures(orders, at('10:00'))).toEqual({
    vendasHoje: 70,
    pedidosHoje: 1,
    vendasOntem: 200,
    pedidosOntem: 1,
    vendasMes: 70,
  });
});

test.each([
  { today: '2026-03-31', vendasHoje: 70, vendasOntem: 20, vendasMes: 500 },
  { today: '2026-04-01', vendasHoje: 0, vendasOntem: 70, vendasMes: 0 },
  { today: '2026-04-02', vendasHoje: 0, vendasOntem: 0, vendasMes: 0 },
])('figures saved on 31 March, seen on $today', ({ today, ...expected }) => {
  const saved = { vendasHoje: 70, pedidosHoje: 1, vendasOntem: 20, pedidosOntem: 1, vendasMes: 500 };
  expect(figuresOnDay({ ...saved, dia: '2026-03-31' }, today)).toMatchObject(expected);
});

test.each([
  [10, 0, 100],
  [0, 0, 0],
  [50, 200, -75],
])('today %d after yesterday %d is %d %%', (today, yesterday, change) =>
  expect(percentChange(today, yesterday)).toBe(change),
);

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
