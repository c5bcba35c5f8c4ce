import { expect, test } from 'vitest';
import { type B2BCartItem, cartItemCount, cartTotal, withItemAdded, withQuantity } from './cart';

const arroz: B2BCartItem = { produtoId: 'arroz', precoUnitario: 10.5, quantidade: 3 };
const sal: B2BCartItem = { produtoId: 'sal', precoUnitario: 4, quantidade: 2 };

test('the cart counts units and adds up its lines', () => {
  expect(cartItemCount([arroz, sal])).toBe(5);
  expect(cartTotal([arroz, sal])).toBe(39.5);
});

test('a product stays on one line, and leaves with its last unit', () => {
  const more = withItemAdded([arroz, sal], { produtoId: 'arroz', precoUnitario: 10.5 });
  expect(more.map(({ quantidade }) => quantidade)).toEqual([4, 2]);
  expect(withQuantity(more, 'arroz', 0)).toEqual([sal]);
});
