/*
 * Checks the cart rules on plain data: reading a stored cart, adding up to the stock, taking out
 * what was ordered, and pricing with no kits or campaigns.
 */
import { expect, test } from 'vitest';
import { addToCart, type LojaCartItem, type LojaProduct, priceCart, readCart, withoutOrdered } from './cart';

const good = (id: string, changes: Partial<LojaProduct> = {}): LojaProduct => ({
  id,
  vitrine_id: 'loja',
  tipo: 'externo',
  nome: id,
  descricao: '',
  preco: 10,
  estoque: 12,
  imagem_url: null,
  categoria: null,
  destaque: false,
  ...changes,
});
const [bread, honey] = [good('pão'), good('mel')];
const unitsOf = (cart: readonly LojaCartItem[]) =>
  cart.map(({ produto, quantidade }) => [produto.id, produto.combo_id ?? null, quantidade]);

// `x` fails to parse, `{}` parses but is no array, and the last case loses its lines one by one.
test.each([
  null,
  'x',
  'null',
  '5',
  '{}',
  '[null,{"produto":{"id":"a"}},{"produto":{"id":"a"},"quantidade":-1}]',
])('what is no cart counts as an empty one: %s', (stored) => expect(readCart(stored)).toEqual([]));

test('a product added again takes its newest record, up to the stock; in a kit it is another line', () => {
  // 2 + 2 units are capped at 3, the whole part of 3.5.
  const cart = addToCart(addToCart([], bread, 2), good('pão', { preco: 11, estoque: 3.5 }), 2);
  expect(cart).toMatchObject([{ produto: { preco: 11 }, quantidade: 3 }]);
  expect(unitsOf(addToCart(cart, { ...bread, combo_id: 'café' }, 1))).toEqual([
    ['pão', null, 3],
    ['pão', 'café', 1],
  ]);
});

test('what an order that arrived did not hold stays in the cart', () => {
  const cart = [
    { produto: { ...bread, combo_id: 'café' }, quantidade: 1 },
    { produto: bread, quantidade: 3 },
    { produto: honey, quantidade: 1 },
  ];
  // The kit line takes 1 of the 2 ordered and goes; the other line gives up the remaining 1, so 3
  // become 2.
  expect(unitsOf(withoutOrdered(cart, [{ id: 'pão', quantidade: 2 }]))).toEqual([
    ['pão', null, 2],
    ['mel', null, 1],
  ]);
});

test('the cart is priced for what the shop has today, and nothing more is ordered', () => {
  const cart = [
    { produto: good('pão', { preco: 1 }), quantidade: 5 },
    { produto: honey, quantidade: 1 },
  ];
  // Bread has 2 whole units for the 5 wanted, at 10 instead of the stored 1; honey is not among
  // the goods, so it gets 0.
  const { priced, lines } = priceCart(cart, [good('pão', { estoque: 2.5 })], [], []);
  expect(priced).toMatchObject([
    { wanted: 5, quantidade: 2, parts: [{ quantidade: 2, preco: 10 }] },
    { wanted: 1, quantidade: 0, parts: [] },
  ]);
  expect(lines).toEqual([{ id: 'pão', combo_id: null, quantidade: 2 }]);
});
