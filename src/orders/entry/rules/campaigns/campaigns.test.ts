/*
 * Runs the campaign rules at two levels. The table calls the engine directly with one campaign and
 * plain quantities, so each row isolates one condition or one way of counting. The later tests
 * open an order form and send it events, to see how gift lines come, change and go beside the
 * purchase. There the order of events matters, since each call works on the draft that the last
 * one left.
 */
import { expect, test } from 'vitest';
import { campaign, company, market, openForm, pricesOf, product } from '../fixture';
import { applyCampanhasComerciais } from './engine';

const lines = (quantities: Record<string, number>) =>
  Object.entries(quantities).map(([productCode, quantity]) => ({ productCode, quantity }));

/**
 * Name, campaign fields that differ from the fixture's, quantities bought by product code, the
 * order's circumstances, and the number of gifts expected.
 */
type Case = [
  string,
  Parameters<typeof campaign>[0],
  Record<string, number>,
  { uf?: string; seller?: string; value?: number },
  number,
];
/**
 * The space after the comma belongs to the case: codes are trimmed before they are compared.
 */
const either = { cd_produto_compra: 'A, B' };

test.each<Case>([
  ['once per ten', either, { A: 6, B: 5 }, {}, 1],
  ['twice for twenty', either, { A: 12, B: 9 }, {}, 2],
  ['in proportion', { ...either, id_opcao_qtd: 1 }, { A: 12, B: 9 }, {}, 2],
  ['in proportion, exactly', { qt_produto_compra: 49, id_opcao_qtd: 1 }, { A: 49 }, {}, 1],
  ['for ten by weight', { cd_produto_compra: 'A,B,C' }, { A: 0.1, B: 8.2, C: 1.7 }, {}, 1],
  ['for each fifth of a kilogram', { qt_produto_compra: 0.2 }, { A: 0.6 }, {}, 3],
  ['a fixed gift', { ...either, id_opcao_qtd: 3 }, { A: 35 }, {}, 1],
  ['in a listed state', { sg_uf: 'SP,RJ' }, { A: 10 }, { uf: 'RJ' }, 1],
  ['not in another state', { sg_uf: 'SP,RJ' }, { A: 10 }, { uf: 'MG' }, 0],
  ['not without a state', { sg_uf: 'SP,RJ' }, { A: 10 }, {}, 0],
  ['for unknown salespeople', { cd_vendedores: '7, 8' }, { A: 10 }, {}, 1],
  ['not for another salesperson', { cd_vendedores: '7, 8' }, { A: 10 }, { seller: '9' }, 0],
  ['not below the order value', { vl_minimo_pedido: 500 }, { A: 10 }, { value: 480 }, 0],
  [
    'a single unit is no variety',
    { ...either, qt_produto_compra: 5, nr_produtos_minimo: 2 },
    { A: 5, B: 1 },
    {},
    0,
  ],
  ['every required product', { cd_produtos_minimos: 'A,B', qt_produto_minimo: 2 }, { A: 10, B: 1 }, {}, 0],
])('campaign %s', (_name, fields, bought, { uf, seller, value = 1000 }, gifts) => {
  const earned = applyCampanhasComerciais([campaign(fields)], lines(bought), uf, seller, value);
  // With one campaign there is at most one gift; none at all reads as 0.
  expect(earned[0]?.quantity ?? 0).toBe(gifts);
});

test('the gift follows the purchase, also down to nothing', () => {
  const form = openForm(
    market({ products: [product('a'), product('x')], campaigns: [campaign({ vl_produto_ganha: 0.01 })] }),
  );
  const buy = (quantity: number) =>
    form
      .send({ type: 'quantityEntered', lineId: form.line('a').id, quantity })
      .items.map((line) => [line.productCode, line.quantity]);
  form.add('a', 10);
  expect(form.line('x')).toMatchObject({ quantity: 1, finalValue: 0.01, campanhaId: 1 });
  expect(buy(20)).toEqual([
    ['A', 20],
    ['X', 2],
  ]);
  // Five no longer meet the condition, so the gift line goes instead of staying at zero.
  expect(buy(5)).toEqual([['A', 5]]);
  buy(10);
  expect(form.send({ type: 'lineRemoved', lineId: form.line('a').id }).items).toEqual([]);
});

test('a campaign of other salespeople stays out of an order opened for a visit', () => {
  const form = openForm(
    market({ campaigns: [campaign({ cd_vendedores: '77' })], sellerCodes: new Map([['v1', '12']]) }),
    '',
  );
  // An unknown salesperson would pass the campaign's list. That no gift appears shows that code 12
  // was found through the customer chosen here.
  form.send({ type: 'customerPreselected', clientId: 'c1' });
  expect(form.add('a', 10).items).toHaveLength(1);
});

test('a gift that the user takes out stays out until the purchase changes', () => {
  const form = openForm(market({ products: [product('a'), product('x')], campaigns: [campaign({})] }));
  form.add('a', 10);
  form.send({ type: 'lineRemoved', lineId: form.line('x').id });
  // Gift lines are no part of the remembered purchase, so taking one out doesn't make the
  // campaigns run again.
  expect(form.read({ isAdmin: true }).items).toHaveLength(1);
  form.send({ type: 'quantityEntered', lineId: form.line('a').id, quantity: 11 });
  expect(form.line('x').quantity).toBe(1);
});

test('a line that was sold never turns into the gift that it earns', () => {
  const form = openForm(
    market({ campaigns: [campaign({ cd_produto_ganha: 'A', qt_produto_ganha: 10, vl_produto_ganha: 10 })] }),
  );
  // Marking the sold line as the gift would leave no purchase to earn it, so a second line is
  // added.
  form.add('a', 10);
  expect(form.draft.items.map((line) => [line.quantity, line.campanhaId])).toEqual([
    [10, undefined],
    [10, 1],
  ]);
});

test("a bonus line at the price of a campaign's gift stays one", () => {
  const products = [product('a'), product('x')];
  const form = openForm(
    market({
      products,
      campaigns: [campaign({ vl_produto_ganha: 10 })],
      company: { ...company, tabela_preco_bonificacao_id: 't9' },
      bonusPrices: pricesOf('t9', { x: 10 })!.byProduct,
    }),
  );
  form.send({ type: 'bonusProductAdded', product: products[1]! });
  const gifts = form.add('a', 10).items.filter((line) => line.productId === 'x');
  expect(gifts.map((line) => [!!line.isBonificado, line.campanhaId])).toEqual([
    [true, undefined],
    [false, 1],
  ]);
});
