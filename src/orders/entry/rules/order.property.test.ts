/*
 * Drives the order form with random sequences of events over one small shop and compares the
 * totals with those of the same order typed directly in its final state. The choices already made
 * decide what answersFor returns, and settleReads hands that over, either in the midst of the
 * events or at the end. The test therefore covers lines that were entered before their prices,
 * surcharges or ceilings were known. A second test holds that a changed quantity keeps the other
 * line objects identical.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import type { DiscountPolicy } from '@/catalog/discounts/rules/volumePolicy';
import { linesOverSellerCeiling } from './checks/lineChecks';
import { isSaveBlocked } from './checks/orderChecks';
import { orderTotals } from './checks/totals';
import type { OrderDraft } from './draft';
import { campaign, customer, market, openForm, pricesOf, product, unit } from './fixture';
import type { Market } from './market';

/**
 * Only these are added by the deeds; the shop also lists 'x', which no deed adds.
 */
const PRODUCTS = ['a', 'b', 'c'];
const CUSTOMERS = ['c1', 'c2'];
const TABLES = ['t1', 't2'];
/**
 * The last two ids must match the codes that answersFor builds from its percents, 5 giving p5 and
 * -3 giving p-3. No row is made for p0.
 */
const CONDITIONS = ['p0', 'p5', 'p-3'];
const UNITS = [unit('un', 1), unit('cx', 12), unit('pallet', 100, 777)];

/**
 * Makes a policy of a single tier without an upper bound. The cast is needed because only the
 * fields given here are filled in.
 */
const policy = (id: string, fields: object, minimum: number, percent: number) =>
  ({
    id,
    nome: id,
    ...fields,
    faixas_desconto: [
      { id, quantidade_minima: minimum, quantidade_maxima: null, percentual_desconto: percent },
    ],
  }) as unknown as DiscountPolicy;

/**
 * Customers and tables are paired by index, so c1 has t1 and c2 has t2. Base prices rise from 10
 * for a to 13 for x. One volume policy hangs on a product and the other on a customer, so that
 * changing either the quantity or the customer can move a discount.
 */
const shop = market({
  customers: CUSTOMERS.map((id, index) => customer(id, { tabela_preco_id: TABLES[index]! })),
  products: [...PRODUCTS, 'x'].map((id, index) => product(id, { preco_base: 10 + index })),
  tables: TABLES.map((id) => ({ id, codigo: id, nome: id, percentual_ajuste: id === 't2' ? 8 : 0 })),
  conditions: CONDITIONS.map((id) => ({
    id,
    codigo: id,
    descricao: id,
    parcelas: 1,
    valor_minimo_parcela: null,
  })),
  policies: [policy('a10', { produto_id: 'a' }, 10, 7), policy('c2', { cliente_id: 'c2' }, 5, 4)],
  campaigns: [campaign({ cd_produto_compra: 'A,B', vl_minimo_pedido: 150, vl_produto_ganha: 0.5 })],
});

/** What the backend would answer for the choices made. */
const answersFor = (draft: OrderDraft): Partial<Market> => ({
  prices: pricesOf(draft.priceTableId, draft.priceTableId === 't2' ? { a: 9.5 } : { a: 11, c: 7 }),
  tableTerms: {
    tableCode: draft.priceTableId,
    rows: [5, -3].map((percent) => ({
      condicao_pagamento_codigo: `p${percent}`,
      pr_acrescimo: percent,
      vl_faixa_min: null,
    })),
  },
  sellerCeilings: { customerId: draft.clientId, byProduct: draft.clientId === 'c1' ? { b: 6 } : { a: 15 } },
});

type Form = ReturnType<typeof openForm>;
type Deed = (form: Form) => void;

/**
 * The answers fit the draft as it stands at this moment. A later deed that changes the table or
 * the customer makes them stale until the next read.
 */
const settleReads = (form: Form) => form.read(answersFor(form.draft));

/**
 * The line is looked up when the deed runs, since its id doesn't exist while the list is
 * generated. A product that isn't in the order makes the deed do nothing, so every generated list
 * can be run.
 */
const onLine =
  (productId: string, deed: (lineId: string, form: Form) => void): Deed =>
  (form) => {
    const line = form.draft.items.find((each) => each.productId === productId && !each.campanhaId);
    if (line) deed(line.id, form);
  };

/**
 * Quantities up to 30 lie on both sides of the tiers at 10 and 5, and percents up to 40 go beyond
 * the seller ceilings of 6 and 15.
 */
const deeds: fc.Arbitrary<Deed> = fc.oneof(
  fc.record({ id: fc.constantFrom(...PRODUCTS), quantity: fc.integer({ min: 1, max: 30 }) }).map(
    ({ id, quantity }): Deed =>
      (form) =>
        form.add(id, quantity, UNITS),
  ),
  fc
    .record({ id: fc.constantFrom(...PRODUCTS), quantity: fc.integer({ min: 1, max: 30 }) })
    .map(({ id, quantity }) =>
      onLine(id, (lineId, form) => form.send({ type: 'quantityEntered', lineId, quantity })),
    ),
  fc
    .record({ id: fc.constantFrom(...PRODUCTS), percent: fc.integer({ min: 0, max: 40 }) })
    .map(({ id, percent }) =>
      onLine(id, (lineId, form) => form.send({ type: 'discountEntered', lineId, percent })),
    ),
  fc
    .record({ id: fc.constantFrom(...PRODUCTS), chosen: fc.constantFrom(...UNITS) })
    .map(({ id, chosen }) =>
      onLine(id, (lineId, form) => form.send({ type: 'unitChosen', lineId, unidadeId: chosen.unidade_id })),
    ),
  fc
    .constantFrom(...PRODUCTS)
    .map((id) => onLine(id, (lineId, form) => form.send({ type: 'lineRemoved', lineId }))),
  fc.constantFrom(...CUSTOMERS).map(
    (clientId): Deed =>
      (form) =>
        form.send({ type: 'customerChosen', clientId }),
  ),
  fc.constantFrom(...TABLES).map(
    (priceTableId): Deed =>
      (form) =>
        form.send({ type: 'priceTableChosen', priceTableId }),
  ),
  fc.constantFrom(...CONDITIONS).map(
    (id): Deed =>
      (form) =>
        form.send({ type: 'headerChanged', changes: { paymentConditionId: id } }),
  ),
  // Answers arrive whenever the network pleases.
  fc.constant<Deed>(settleReads),
);

/** The same order typed by somebody who knows from the start what it will be. */
function enteredAfresh({ items, ...header }: OrderDraft): Form {
  // The header comes before the lines, and the table after the customer, because a customer brings
  // a table of its own.
  const form = openForm(shop, header.clientId);
  form.send(
    { type: 'priceTableChosen', priceTableId: header.priceTableId },
    { type: 'headerChanged', changes: { paymentConditionId: header.paymentConditionId } },
  );
  // Must follow the header: the answers are computed from its table and customer.
  settleReads(form);
  // New lines go to the front, so typing from the last to the first restores the order. The filter
  // has made a new array, so reverse leaves the draft's own items alone.
  for (const line of items.filter((each) => !each.campanhaId).reverse()) {
    form.add(line.productId, line.quantity, UNITS);
    const { id: lineId, discountPercent } = form.line(line.productId);
    if (line.unidadeId) form.send({ type: 'unitChosen', lineId, unidadeId: line.unidadeId });
    // A discount that a volume tier has already given is not typed again.
    if (discountPercent !== line.discountPercent) {
      form.send({ type: 'discountEntered', lineId, percent: line.discountPercent });
    }
  }
  return form;
}

test('whatever the order of events, the order costs what it would cost entered afresh, and no ceiling is passed', () => {
  fc.assert(
    fc.property(fc.array(deeds, { maxLength: 25 }), (list) => {
      const form = openForm(shop);
      for (const deed of list) deed(form);
      // Without this last read the form could still hold prices of a table or ceilings of a
      // customer chosen earlier.
      settleReads(form);
      if (linesOverSellerCeiling(form.draft).length > 0) {
        // Another customer's ceiling is lower than the discount that was typed before.
        expect(isSaveBlocked(form.draft)).toBe(true);
        // The totals can't be compared here, because enterDiscount would clamp in the fresh form.
        // If b carries 10% when the customer becomes c1, typing it afresh gives only 6%.
        return;
      }
      const afresh = orderTotals(enteredAfresh(form.draft).draft);
      const totals = orderTotals(form.draft);
      // Compared with a tolerance because each change of condition multiplies prices by a factor,
      // which can leave other last binary digits than pricing once.
      expect(totals.orderTotal).toBeCloseTo(afresh.orderTotal, 6);
      expect(totals.grossTotal).toBeCloseTo(afresh.grossTotal, 6);
    }),
    { numRuns: 300 },
  );
});

test('a changed quantity leaves every other line as it is, so that only one is drawn again', () => {
  const form = openForm(shop);
  for (const id of PRODUCTS) form.add(id, 6, UNITS);
  const before = form.draft.items;
  form.send({ type: 'quantityEntered', lineId: form.line('a').id, quantity: 7 });
  // Compares by identity, not by content. The last product added stands first, so the lines begin
  // with c, b, a, and only the third may be a new object.
  expect(form.draft.items.map((line, index) => line === before[index])).toEqual([true, true, false, true]);
});
