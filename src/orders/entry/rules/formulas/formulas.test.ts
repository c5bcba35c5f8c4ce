/*
 * Pins the order formulas to worked figures, mostly at their limits: rounding, tax, color,
 * delivery day, weight and advance payment. The functions are called directly, without a draft or
 * a market.
 */
import { expect, test } from 'vitest';
import { dayKeyOf } from '@/shared/dates';
import { isCondicaoAntecipada } from './advancePayment';
import { calcDataEntregaPadrao } from './deliveryDate';
import { getFlexColor } from './flexColor';
import { roundAsErp } from './roundAsErp';
import { calcValorST } from './taxes';
import { calcPesoTotal, formatPeso } from './weight';

// First case: 1000 * 1.4 * 0.18 = 252, less 120 due already, is 132. In the second 300 is due
// already, and the tax stops at 0.
test.each([
  [1000, 40, 18, 12, 132],
  [1000, 40, 18, 30, 0],
  [1000, 40, 0, 0, 0],
])('ICMS-ST on %d with margin %d, rate %d, internal %d is %d', (value, mva, rate, internal, tax) =>
  expect(calcValorST(value, mva, rate, internal)).toBe(tax),
);

test.each([
  [0, 0, 'green'],
  [-5, 5, 'green'],
  [3, 7, 'yellow'],
  [3, 7.01, 'red'],
])('price cut %d%% and discount %d%% are %s', (flex, discount, color) =>
  expect(getFlexColor(flex, 10, discount)).toBe(color),
);

// 24 December 2026 is a Thursday, so one day later is a Friday and moves on to Monday the 28th.
// The late hour shows that days are counted in local time.
test.each([
  ['2026-12-24', 1, '2026-12-28'],
  ['2026-12-27', 1, '2026-12-28'],
  ['2026-12-21', 1, '2026-12-22'],
  ['2026-12-23', 2, '2026-12-28'],
])('ordered on %s with %d days, delivered on %s', (from, days, delivery) =>
  expect(dayKeyOf(calcDataEntregaPadrao(days, new Date(`${from}T23:30:00`)))).toBe(delivery),
);

// Three boxes of 12 at 2.5 kg per base unit make 90.
test('weight counts the base units of boxes and names what has none', () => {
  const lines = [
    { produtoId: 'a', quantidade: 3, fatorConversao: 12 },
    { produtoId: 'b', quantidade: 1 },
  ];
  expect(calcPesoTotal(lines, (id) => (id === 'a' ? 2.5 : undefined))).toEqual({
    pesoTotal: 90,
    itensSemPeso: 1,
    temPeso: true,
  });
  expect(formatPeso(1234.5)).toBe('1.234,5 kg');
});

test.each([
  ['À  Vista 30 dias', true],
  ['Pagamento antecipado', true],
  ['30/60/90', false],
])('%s is paid in advance: %s', (text, expected) => expect(isCondicaoAntecipada(text)).toBe(expected));

// 1.005 * 100 lies just below 100.5 in binary, so it rounds down.
test.each([
  [0.125, 0.13],
  [1.005, 1],
])('%d is stored as %d', (value, cents) => expect(roundAsErp(value)).toBe(cents));
