/*
 * Checks the cart's arithmetic and its rule of one line a product on two small lines, without a
 * provider or storage.
 */
import { expect, test } from 'vitest';
import { type B2BCartItem, cartItemCount, cartTotal, withItemAdded, withQuantity } from './cart';

const product = (produtoId: string, precoUnitario: number) => ({
  produtoId,
  precoUnitario,
  produtoCodigo: '1',
  produtoNome: produtoId,
  unidade: 'UN',
});
const arroz: B2BCartItem = { ...product('arroz', 10.5), quantidade: 3 };
const sal: B2BCartItem = { ...product('sal', 4), quantidade: 2 };

test('the cart counts units and adds up its lines', () => {
  expect(cartItemCount([arroz, sal])).toBe(5);
  // 3 × 10.5 + 2 × 4 = 39.5.
  expect(cartTotal([arroz, sal])).toBe(39.5);
});

test('a product stays on one line, and leaves with its last unit', () => {
  // No quantity counts as one, so 3 becomes 4. The line keeps its old price of 10.5, not the 12
  // passed in.
  const more = withItemAdded([arroz, sal], product('arroz', 12));
  expect(more).toEqual([{ ...arroz, quantidade: 4 }, sal]);
  expect(withQuantity(more, 'arroz', 0)).toEqual([sal]);
});
