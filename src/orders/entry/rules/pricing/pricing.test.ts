/*
 * Drives an order form through the events a user would cause and reads back its lines, to pin down
 * table prices, payment surcharges, stock limits, volume discounts and ceilings. Each test builds
 * its own market and opens a form on it, so no state passes between tests. Events go in through
 * `form.send`, and prices that arrive only after a header change are handed over with `form.read`.
 * The order of the calls is the point in many tests: the same quantity or discount gives another
 * result depending on what was entered before.
 */
import { describe, expect, test } from 'vitest';
import type { DiscountPolicy } from '@/catalog/discounts/rules/volumePolicy';
import { formatMoney } from '@/shared/money';
import { orderChecks } from '../checks/orderChecks';
import { orderTotals } from '../checks/totals';
import { company, customer, market, openForm, pricesOf, product, unit } from '../fixture';
import { overriddenDiscount } from '../lineKinds';
import { linePayload } from '../saving/payload';

/**
 * The condition `p0` exists but has no row in the table's terms, so it adds nothing to the prices.
 * `p5` and `p2` add 5 and 2 percent.
 */
const terms = {
  conditions: [0, 5, 2].map((percent) => ({
    id: `p${percent}`,
    codigo: String(percent),
    descricao: `${percent}%`,
    parcelas: 1,
    valor_minimo_parcela: null,
  })),
  tableTerms: {
    tableCode: '1',
    rows: [5, 2].map((percent) => ({
      condicao_pagamento_codigo: String(percent),
      pr_acrescimo: percent,
      vl_faixa_min: null,
    })),
  },
};
const condition = (id: string) => ({ type: 'headerChanged', changes: { paymentConditionId: id } }) as const;

test('a box costs twelve units with the surcharge of the condition, and follows another condition', () => {
  const form = openForm(market({ ...terms, prices: pricesOf('t1', { a: 10 }) }));
  form.send(condition('p5'));
  form.add('a', 1, [unit('cx', 12)]);
  expect(form.line('a').basePrice).toBeCloseTo(10.5);
  // 10 × 1.05 = 10.5 for one unit, and 12 × 10.5 = 126 for the box.
  expect(form.line('a').price).toBeCloseTo(126);

  // The new surcharge replaces the old one and is not put on top of it: 10 × 1.02 × 12 = 122.4.
  // The reference moves along, so the line carries no discount from the change.
  form.send(condition('p2'));
  expect(form.line('a').price).toBeCloseTo(122.4);
  expect(form.line('a').precoReferencia).toBeCloseTo(122.4);
  // Leaving the price field as it is keeps the price of the box.
  form.send({ type: 'priceEntered', lineId: form.line('a').id, price: 122.4 });
  expect(form.line('a').price).toBeCloseTo(122.4);
});

test('a price is rounded once, and the total is what its lines show', () => {
  // Both prices have a third decimal, so the moment of rounding shows. For `a`, 0.333 becomes 0.33
  // and then 1000 × 0.33 = 330; rounding only at the end would give 333.
  const prices = pricesOf('t1', { a: 0.333, b: 3.335 });
  const form = openForm(market({ ...terms, prices }));
  form.add('a', 1000);
  form.add('b', 29);
  expect(form.line('a')).toMatchObject({ price: 0.33, precoReferencia: 0.33, finalValue: 330 });
  // The values are summed as they are stored, and the total must equal that sum exactly, hence
  // `toBe` and not a tolerance.
  const sum = form.draft.items.reduce((total, line) => total + linePayload(line).valor_total, 0);
  expect(orderTotals(form.draft).orderTotal).toBe(sum);

  // 0.333 + 2 % is 0.34; from the rounded 0.35 of 5 % the way back would not always lead there.
  form.send(condition('p5'), condition('p2'), condition('p5'));
  // 0.333 × 1.05 = 0.34965, shown as 0.35. The step through `p2` in between leaves no trace.
  expect(form.line('a').price).toBe(0.35);
  form.send(condition('p0'));
  expect(form.line('a').price).toBe(0.33);
});

test('another table prices boxes anew as soon as its prices are there, and leaves gifts alone', () => {
  const form = openForm(
    market({
      tables: [1, 2].map((n) => ({ id: `t${n}`, codigo: String(n), nome: '', percentual_ajuste: -10 })),
      products: [product('a', { preco_base: 8 }), product('b')],
      company: { ...company, tabela_preco_bonificacao_id: 't9' },
      bonusPrices: pricesOf('t9', { b: 3 })!.byProduct,
      sellerCeilings: { customerId: 'c1', byProduct: { a: 5 } },
    }),
  );
  // No price has been given for `a` in the first table, so its base price counts with the table's
  // adjustment: 8 less 10 % is 7.2.
  form.add('a', 1, [unit('cx', 12)]);
  expect(form.line('a').basePrice).toBeCloseTo(7.2);
  form.send({ type: 'bonusProductAdded', product: form.draft.market.products.get('b')! });

  form.send({ type: 'priceTableChosen', priceTableId: 't2' });
  // The table is chosen but its prices and terms are not there yet. Until they are, the order
  // counts as still loading.
  expect(orderChecks(form.draft).rulesLoading).toBe(true);
  form.read({ prices: pricesOf('t2', { a: 10 }), tableTerms: { tableCode: '2', rows: [] } });
  // A price that stands in the table is taken without the adjustment of -10 %, so the box costs 12
  // × 10 = 120 and not 108. The gift keeps its 3, which comes from the table of bonuses.
  expect(form.line('a')).toMatchObject({ price: 120, precoReferencia: 120, percentualFlexibilidade: 0 });
  expect(form.line('b').price).toBe(3);
  expect(orderChecks(form.draft).rulesLoading).toBe(false);

  // The seller's ceiling for this customer is 5 %, so the 30 % typed here is cut down to it.
  form.send({ type: 'discountEntered', lineId: form.line('a').id, percent: 30 });
  expect(form.line('a').discountPercent).toBe(5);
});

// A row with `null` differs from a missing row: it gives 0, while a missing row falls back to the
// base price, as the last test shows.
test('an empty price in the table is no price', () => {
  const form = openForm(market({ prices: pricesOf('t1', { a: null }) }));
  form.add('a');
  expect(form.line('a').price).toBe(0);
});

describe('without sales beyond the stock', () => {
  // Selling beyond the stock is switched off explicitly, and the stock is given in base units,
  // whatever unit the line is sold in.
  const limited = (stock: number) =>
    openForm(
      market({
        products: [product('a', { estoque_disponivel: stock })],
        own: { ...market().own!, permitir_venda_sem_estoque: false },
      }),
    );

  test('a line is held to what is there, and a second one is not made', () => {
    const form = limited(5);
    form.add('a', 3);
    // Adding the same product again leaves the line at 3 and only gives the first of the two
    // notices below. The second one comes from typing 9 against a stock of 5.
    form.add('a', 3);
    expect(form.draft.items).toHaveLength(1);
    form.send({ type: 'quantityEntered', lineId: form.line('a').id, quantity: 9 });
    expect(form.line('a').quantity).toBe(5);
    expect(form.texts()).toEqual([
      'Produto já adicionado — edite a quantidade ou o preço',
      'Quantidade excede o estoque disponível (5)',
    ]);
  });

  test('boxes take the units that they hold', () => {
    const form = limited(30);
    // 30 / 12 = 2.5, and only whole boxes count, so 5 boxes become 2.
    form.add('a', 5, [unit('cx', 12), unit('un', 1)]);
    expect(form.line('a').quantity).toBe(2);
  });

  test('less than a box is sold by the piece, or not at all', () => {
    const form = limited(5);
    // Five pieces don't fill a box of 12. The line goes over to the piece and takes all 5.
    form.add('a', 1, [unit('cx', 12), unit('un', 1)]);
    expect(form.line('a')).toMatchObject({ unidadeId: 'un', quantity: 5 });
    // Choosing the box afterwards must fail as well, leaving unit and quantity as they were.
    form.send({ type: 'unitChosen', lineId: form.line('a').id, unidadeId: 'cx' });
    expect(form.line('a')).toMatchObject({ unidadeId: 'un', quantity: 5 });

    const boxesOnly = limited(5);
    boxesOnly.add('a', 1, [unit('cx', 12)]);
    expect(boxesOnly.draft.items).toEqual([]);
    // With a pack of 4 on offer 5 / 4 gives one whole pack, so the line is made after all. With
    // the box alone there was none.
    boxesOnly.add('a', 1, [unit('cx', 12), unit('fd', 4)]);
    expect(boxesOnly.line('a')).toMatchObject({ unidadeId: 'fd', quantity: 1 });
  });

  test('of boxes that are no longer there fewer can be ordered, and no more', () => {
    const form = limited(36);
    form.add('a', 3, [unit('cx', 12)]);
    const { id: lineId } = form.line('a');
    // Puts a lower stock straight into the line, as if others had bought the goods since. Three
    // boxes hold 36 units, and now only 5 are left.
    form.draft = { ...form.draft, items: [{ ...form.line('a'), estoqueDisponivel: 5 }] };
    form.send({ type: 'quantityEntered', lineId, quantity: 4 });
    expect(form.line('a').quantity).toBe(3);
    // Two boxes still need 24 units, more than the 5 there are, yet going down from 3 is accepted.
    // Only an increase is refused.
    form.send({ type: 'quantityEntered', lineId, quantity: 2 });
    expect(form.line('a').quantity).toBe(2);
  });

  test('nothing there, nothing sold', () => {
    const form = limited(0);
    form.add('a');
    expect(form.draft.items).toEqual([]);
    expect(form.texts()).toEqual(['Produto "Produto a" não possui estoque disponível']);
  });
});

describe('discounts', () => {
  // The one tier starts at 10 and has no upper end. Only the fields these tests need are filled
  // in, hence the cast.
  const policy = {
    id: 'd1',
    nome: 'Volume',
    produto_id: 'a',
    faixas_desconto: [{ id: 'x', quantidade_minima: 10, quantidade_maxima: null, percentual_desconto: 7 }],
  } as unknown as DiscountPolicy;

  test('a tier replaces a typed discount, and takes its own away when it is left', () => {
    const form = openForm(market({ policies: [policy] }));
    form.add('a', 5);
    const { id: lineId } = form.line('a');
    form.send(
      { type: 'discountEntered', lineId, percent: 3 },
      { type: 'quantityEntered', lineId, quantity: 10 },
    );
    expect(form.line('a')).toMatchObject({ discountPercent: 7, volumePolicyName: 'Volume' });
    // At 9 the tier no longer applies, and the 3 % typed earlier does not come back: the discount
    // is 0.
    form.send({ type: 'quantityEntered', lineId, quantity: 9 });
    expect(form.line('a').discountPercent).toBe(0);
  });

  test('a typed discount that the quantity lowers is remembered, until another one is typed', () => {
    const form = openForm(market({ policies: [policy] }));
    form.add('a', 5);
    const { id: lineId } = form.line('a');
    // The 8 % gives way to the tier's 7 % at 10. The step to 12 stays within the tier and must not
    // wipe out the memory of the 8.
    form.send(
      { type: 'discountEntered', lineId, percent: 8 },
      { type: 'quantityEntered', lineId, quantity: 10 },
      { type: 'quantityEntered', lineId, quantity: 12 },
    );
    expect(overriddenDiscount(form.line('a'))).toBe(8);
    form.send({ type: 'discountEntered', lineId, percent: 3 });
    expect(overriddenDiscount(form.line('a'))).toBeNull();
  });

  test('a discount left as it is shown keeps the price that was typed', () => {
    const form = openForm(market({ prices: pricesOf('t1', { a: 1012 }) }));
    form.add('a');
    const { id: lineId } = form.line('a');
    form.send({ type: 'priceEntered', lineId, price: 950 });
    // 950 out of 1012 is a discount of 6.126 %, shown as 6.13. Calculating from 6.13 would give
    // 949.96, so the shown figure must not count as a new entry.
    form.send({ type: 'discountEntered', lineId, percent: 6.13 });
    expect(form.line('a').finalValue).toBe(950);
  });

  test('a ceiling spares the volume discount, not what is typed on top of it', () => {
    const form = openForm(
      market({ policies: [policy], sellerCeilings: { customerId: 'c1', byProduct: { a: 5 } } }),
    );
    form.add('a', 10);
    // The volume discount of 7 % is above the ceiling of 5 and still raises no objection.
    expect(orderChecks(form.draft).overSellerCeiling).toBe(false);
    form.send({ type: 'generalDiscountEntered', text: '10,5' });
    // The general discount waits for an answer, so the line keeps its 7 % until the question is
    // answered with yes.
    expect(form.line('a').discountPercent).toBe(7);
    form.send({ type: 'questionAnswered', yes: true });
    expect(form.line('a').discountPercent).toBe(10.5);
    expect(form.texts()).toEqual(['Desconto de 10,5% aplicado a 1 item']);
    expect(orderChecks(form.draft).overSellerCeiling).toBe(true);
  });

  // The table price is 10 in each row. A price of 7 means 30 %, which is cut to the ceiling of 20
  // with a notice. 7.99995 means 20.0005 %, which counts as 20 without one.
  test.each([
    [0.12, 100, 98.8, []],
    [7, 20, 20, ['Desconto máximo permitido: 20.00%. Preço ajustado ao limite.']],
    [7.99995, 20, 20, []],
    [10, 20, 0, []],
    [12, 20, 0, [`Preço acima da tabela não é aceito. Fica em ${formatMoney(10)}.`]],
  ])('a price of %d under a ceiling of %d%% is a discount of %d%%', (price, ceiling, discount, texts) => {
    const form = openForm(market({ products: [product('a', { desconto_maximo: ceiling })] }));
    form.add('a');
    form.send({ type: 'priceEntered', lineId: form.line('a').id, price });
    // A typed price is kept as a discount on the table's price, which itself stays at 10.
    expect(form.line('a').price).toBe(10);
    expect(form.line('a').discountPercent).toBeCloseTo(discount);
    expect(form.texts()).toEqual(texts);
  });
});

test("another customer's table prices the lines that stand there already", () => {
  const form = openForm(
    market({
      customers: [customer('c1'), customer('c2', { tabela_preco_id: 't2' })],
      tables: [1, 2].map((n) => ({ id: `t${n}`, codigo: String(n), nome: '', percentual_ajuste: 0 })),
    }),
  );
  form.add('a');
  // The second customer has a table of their own, so the choice changes the table too, and the
  // line already there has to follow it.
  form.send({ type: 'customerChosen', clientId: 'c2' });
  form.read({ prices: pricesOf('t2', { a: 15 }), tableTerms: { tableCode: '2', rows: [] } });
  expect(form.line('a').price).toBe(15);

  // One without a row for the goods goes by the base price, which is read with it.
  form.send({ type: 'customerChosen', clientId: 'c1' });
  const products = new Map([['a', product('a', { preco_base: 12 })]]);
  form.read({ products, prices: pricesOf('t1', {}), tableTerms: { tableCode: '1', rows: [] } });
  expect(form.line('a').price).toBe(12);
});
