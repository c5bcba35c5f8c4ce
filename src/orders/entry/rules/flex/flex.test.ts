/*
 * Checks the FLEX budget at three levels: the result of a single line, the sum of an order against
 * its balance, and a draft driven by events. The first two build their inputs by hand from a
 * shared line and shared settings, so a case names only what differs. The last goes through the
 * form, where the policy and the margin of a line are worked out from the draft.
 */
import { expect, test } from 'vitest';
import { market, openForm } from '../fixture';
import { calcItemFlex, type FlexItemInput, type FlexRuleSettings } from './itemFlex';
import { orderFlex, summarizeOrderFlex } from './orderFlex';

/**
 * With a margin of 2 %, a reference price of 100 gives a floor of 98, on which the amounts below
 * rest.
 */
const settings: FlexRuleSettings = {
  flex_enabled: true,
  flex_margin_percent: 2,
  flex_exclude_items_with_commercial_policy: false,
  flex_policy_types_excluded: [],
  flex_generate_credit_above_base: true,
};
/**
 * Sold at its reference price and under no policy, so it moves nothing until a case changes it.
 */
const line = (fields: Partial<FlexItemInput>): FlexItemInput => ({
  productId: 'a',
  productName: 'A',
  basePrice: 100,
  price: 100,
  quantity: 1,
  policyType: null,
  margemProduto: null,
  ...fields,
});

/**
 * In order: the name, what changes in the line, what changes in the settings, the expected type
 * and the expected amount.
 */
type Case = [string, Partial<FlexItemInput>, Partial<FlexRuleSettings>, string, number];
// At 97 a line is 1 below the floor of 98, times 3 units makes 3. A product margin of 5 replaces
// the general 2: the floor is 95, the net price 90, the debit 5. A gift costs its full price
// without any margin, 12.5 * 3 = 37.5. A volume discount is left out only when the switch is on
// and its type is listed; otherwise 98 - 90 = 8 is charged.
test.each<Case>([
  ['inside the margin', { price: 99 }, {}, 'NONE', 0],
  ['below it', { price: 97, quantity: 3 }, {}, 'DEBIT', 3],
  ['above the reference', { price: 105 }, {}, 'CREDIT', 5],
  ['above it without credits', { price: 105 }, { flex_generate_credit_above_base: false }, 'NONE', 0],
  ['discounted below the margin of the product', { discountPercent: 10, margemProduto: 5 }, {}, 'DEBIT', 5],
  ['given away', { price: 12.5, quantity: 3, isBonificado: true }, {}, 'DEBIT', 37.5],
  ['given away in a combo', { policyType: 'COMBO', isBonificado: true }, {}, 'EXCLUDED', 0],
  ['with a volume discount', { policyType: 'ESCALONADO', discountPercent: 10 }, {}, 'DEBIT', 8],
  [
    'with an excluded volume discount',
    { policyType: 'ESCALONADO', discountPercent: 10 },
    { flex_exclude_items_with_commercial_policy: true, flex_policy_types_excluded: ['ESCALONADO'] },
    'EXCLUDED',
    0,
  ],
  [
    'with a volume discount that is not among the excluded',
    { policyType: 'ESCALONADO', discountPercent: 10 },
    { flex_exclude_items_with_commercial_policy: true, flex_policy_types_excluded: ['COMBO'] },
    'DEBIT',
    8,
  ],
  [
    'with a volume discount while nothing is excluded',
    { policyType: 'ESCALONADO', discountPercent: 10 },
    { flex_policy_types_excluded: ['ESCALONADO'] },
    'DEBIT',
    8,
  ],
  ['with FLEX off', { price: 50 }, { flex_enabled: false }, 'NONE', 0],
])('a line %s', (_name, fields, rules, type, amount) => {
  const result = calcItemFlex(line(fields), { ...settings, ...rules });
  expect(result.flexType).toBe(type);
  // Compared loosely, because the amounts come from binary fractions and are not rounded at this
  // level.
  expect(result.flexAmount).toBeCloseTo(amount);
});

// Amounts are summed in cents: 50.004 counts as 50.00 and just fits, 50.006 as 50.01 and is one
// cent short. The second line earns a credit of 400, which must not help, since credits do not
// raise the projected balance.
test.each([
  [50.004, true],
  [50.006, false],
])('a balance of 50 carries a use of %d: %s', (price, canProceed) => {
  const summary = summarizeOrderFlex([line({ price, isBonificado: true }), line({ price: 500 })], {
    settings,
    balance: 50,
    isLoading: false,
  });
  expect(summary.canProceed).toBe(canProceed);
  if (!canProceed) expect(summary.blockReason).toContain('Faltam: R$ 0.01');
});

// What the earlier month paid covers the use up to 200. So 204 takes 4 of the 5 and leaves 1,
// while 206 takes 6 and is refused, being also more than the 200 already booked.
test.each([
  [190, 5, true],
  [204, 1, true],
  [206, -1, false],
])('an order that an earlier month paid 200 for now uses %d: %d are left of 5', (price, left, canProceed) => {
  const budget = { settings, balance: 5, paidEarlier: 200, isLoading: false };
  expect(summarizeOrderFlex([line({ price, isBonificado: true })], budget, 200)).toMatchObject({
    projectedBalance: left,
    canProceed,
  });
});

// The earlier payment covers only use beyond the first 150, and at most 50. At 190 it covers 40,
// and 150 + 40 - 190 leaves 0; at 100 it covers nothing, and 150 - 100 leaves 50.
test.each([
  [190, 0],
  [100, 50],
])('an order of 200 from a month that ended 50 in debt is cut to %d: %d come back', (price, left) => {
  const budget = { settings, balance: 150, paidEarlier: 50, paidEarlierBeyond: 150, isLoading: false };
  expect(summarizeOrderFlex([line({ price, isBonificado: true })], budget, 200).projectedBalance).toBe(left);
});

test('a discount typed on top of that of the quantity spends the budget', () => {
  const faixas_desconto = [
    { id: 't', quantidade_minima: 10, quantidade_maxima: null, percentual_desconto: 7 },
  ];
  // Both fields are needed for the first expectation: without the exclusion, the 7 % alone would
  // fall below the margin and cost something.
  const rules = {
    flex_exclude_items_with_commercial_policy: true,
    flex_policy_types_excluded: ['ESCALONADO'],
  };
  const form = openForm(
    market({
      policies: [{ id: 'p', nome: 'Volume', produto_id: 'a', faixas_desconto }] as never,
      flex: { settings: { ...settings, ...rules }, balance: 100, isLoading: false },
    }),
  );
  form.add('a', 10);
  expect(orderFlex(form.draft).totalConsumed).toBe(0);
  // At 9 % the line exceeds its volume discount of 7 %, so it loses that policy and its exclusion.
  // The whole reduction then counts: the floor is 9.80, the net price 9.10, and 0.70 * 10 units
  // makes 7.
  form.send({ type: 'discountEntered', lineId: form.line('a').id, percent: 9 });
  expect(orderFlex(form.draft).totalConsumed).toBeCloseTo(7);
});
