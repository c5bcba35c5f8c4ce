/*
 * Ten thousand generated products, with prices alternating between 0 and 1, are indexed once and
 * searched with different options. The test fixes the order, the two limits and the count of
 * unpriced matches.
 */
import { expect, test } from 'vitest';
import { product } from '../fixture';
import { indexProducts, searchProducts } from './productSearch';

const products = Array.from({ length: 10_000 }, (_, index) =>
  product(`p${index}`, { nome: `Biscoito ${index}`, codigo: `C${index}`, preco_base: index % 2 }),
);
const index = indexProducts(products, (_id, base) => base);
const nothing = new Map<string, number>();
const find = (search: string, options = {}) => {
  const all = { search, onlyPriced: true, bought: nothing };
  return searchProducts(index, { ...all, ...options });
};

test('what the customer bought leads the first five hundred, and what has no price is counted', () => {
  const { shown, hiddenCount } = find('biscoito', {
    bought: new Map([
      ['C901', 1],
      ['C1001', 1],
    ]),
  });
  // The first 500 priced matches are C1, C3 and so on up to C999. C901 is among them and moves to
  // the front; C1001 is the 501st, so it gains nothing from having been bought.
  expect(shown.slice(0, 2).map(({ product: { codigo } }) => codigo)).toEqual(['C901', 'C1']);
  expect([shown.length, hiddenCount]).toEqual([150, 5000]);
  expect(find('c9999').shown).toHaveLength(1);
  expect(find('   ').shown).toHaveLength(150);
  expect(find('c9999 biscoito').shown).toHaveLength(1);
  expect(find('C2', { onlyPriced: false }).hiddenCount).toBe(0);
});
