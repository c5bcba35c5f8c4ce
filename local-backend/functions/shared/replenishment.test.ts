/*
 * Each table row turns a purchase history, perhaps with a shelf reading, into one call of
 * replenishment, and the need it gives for 'cola' is compared with the row. A separate test checks
 * how inPackages rounds.
 */
import { expect, test } from 'vitest';
import { inPackages, type Purchase, replenishment, type ShelfReading } from './replenishment';

/**
 * Safety stock and lead time are zero and no order weighs more, so five orders of 10 over 50 days
 * give 1 a day, and 10 units for a 10-day interval.
 */
const rules = {
  modo_historico: 'pedidos',
  num_pedidos_historico: 5,
  dias_historico: 90,
  peso_recencia: false,
  percentual_estoque_seguranca: 0,
  lead_time_padrao: 0,
  visitInterval: 7,
  daysUntilForgotten: 30,
};

/** One order each `every` days, the newest `last` days ago. */
const orders = (last: number, every: number, times: number, units = 10): Purchase[] =>
  Array.from({ length: times }, (_, index) => ({
    produto_id: 'cola',
    order: index + 1,
    daysAgo: last + every * index,
    units,
  }));

type Case = {
  name: string;
  purchases: Purchase[];
  reading?: ShelfReading;
  /**
   * Laid over the shared rules for this row only.
   */
  changed?: Partial<typeof rules>;
  /**
   * Undefined means that the map holds no entry for 'cola'; otherwise only the keys given here are
   * compared.
   */
  expected: object | undefined;
};

// In the fifth row, 30 units came after the count and about 3.06 a day were used for two days:
// some 23.9 remain, 7.8 days' worth, longer than the 7 until the next visit.
test.each<Case>([
  {
    name: 'what is bought every ten days and runs out now is needed in its usual quantity',
    purchases: orders(10, 10, 5),
    expected: { kind: 'recorrente', units: 10, risk: null },
  },
  { name: 'what was bought yesterday can wait', purchases: orders(1, 12, 5), expected: undefined },
  {
    name: 'an empty shelf is a rupture, whatever was bought yesterday',
    purchases: orders(1, 12, 5),
    reading: { units: 0, daysAgo: 0 },
    expected: { kind: 'ruptura', risk: 'critico', daysLeft: 0 },
  },
  {
    name: 'a full shelf needs nothing',
    purchases: orders(10, 10, 5),
    reading: { units: 40, daysAgo: 0 },
    expected: undefined,
  },
  {
    name: 'what came after the count stands on the shelf, too',
    purchases: orders(1, 12, 5, 30),
    reading: { units: 0, daysAgo: 2 },
    expected: undefined,
  },
  {
    name: 'an old count is passed over',
    purchases: orders(10, 10, 5),
    reading: { units: 0, daysAgo: 31 },
    expected: { risk: null },
  },
  {
    name: 'what he stopped buying is offered again',
    purchases: [{ produto_id: 'outro', order: 1, daysAgo: 2, units: 1 }, ...orders(70, 5, 4)],
    expected: { kind: 'reativacao' },
  },
  {
    name: 'orders before the period don’t count towards the consumption',
    purchases: [...orders(10, 10, 4), { produto_id: 'cola', order: 5, daysAgo: 300, units: 900 }],
    changed: { modo_historico: 'dias' },
    expected: { units: 10 },
  },
])('$name', ({ purchases, reading, changed, expected }) => {
  const readings = new Map(reading ? [['cola', reading]] : []);
  const need = replenishment(purchases, readings, { ...rules, ...changed }).get('cola');
  if (!expected) expect(need).toBeUndefined();
  else expect(need).toMatchObject(expected);
});

// 16 is nearest to one box of 12, and 30 is 2.5 boxes, rounded up to 36. 5 is under half of 30, so
// it stays single units.
test('whole boxes are proposed, but not thirty for five', () => {
  expect([inPackages(16, 12), inPackages(5, 30), inPackages(0.2, 1), inPackages(30, 12)]).toEqual([
    12, 5, 1, 36,
  ]);
});
