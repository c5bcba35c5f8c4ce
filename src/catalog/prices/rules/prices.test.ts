/*
 * Checks the arithmetic of prices and units: what a sale unit costs, how much stock it takes, and
 * what a product costs in a price table.
 */
import { expect, test } from 'vitest';
import { saleUnitPrice, toBaseUnits } from './saleUnits';
import { priceInTable } from './tablePrice';

// A price of 0 or null falls back to the base price times the factor, 10 * 12 = 120.
test.each([
  { name: 'own price of the box', factor: 12, price: 110, expected: 110 },
  { name: 'box without a price', factor: 12, price: null, expected: 120 },
  { name: 'box with price 0', factor: 12, price: 0, expected: 120 },
  { name: 'no factor counts as 1', factor: 0, price: null, expected: 10 },
])('price of a sale unit: $name', ({ factor, price, expected }) => {
  expect(saleUnitPrice(10, { fator_conversao: factor, preco: price })).toBe(expected);
});

test('three boxes of twelve take 36 from the stock', () => {
  expect(toBaseUnits(3, { fator_conversao: 12 })).toBe(36);
});

// Here, unlike for sale units, 0 is a price of its own. Without one, 10 with an adjustment of -5
// gives 10 * 0.95 = 9.5, compared loosely because of floating point.
test.each([
  { name: 'own price', own: 8, adjustment: 10, expected: 8 },
  { name: 'own price 0 is a price', own: 0, adjustment: 10, expected: 0 },
  { name: 'adjusted base price', own: undefined, adjustment: -5, expected: 9.5 },
])('price in a table: $name', ({ own, adjustment, expected }) => {
  expect(priceInTable(10, own, adjustment)).toBeCloseTo(expected);
});
