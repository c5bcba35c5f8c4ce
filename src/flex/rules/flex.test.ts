/*
 * Checks the rules of the budget on literal figures, without a backend: how movements are shown,
 * ranked and charted, who may transfer how much, and how stored settings are completed. The tests
 * share no state, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { monthlyFlow } from './figures';
import { halfYearUntil } from './months';
import { mapFlexTransactionUiType } from './movementView';
import { rankMonth } from './ranking';
import { flexRulesOf } from './settings';
import { amountFault, mayTransfer } from './transfer';

// Each row holds the stored kind and amount, then the kind and amount shown. The sign decides for
// a REVERSAL, and zero counts as neither direction. An unknown kind falls through to ADJUSTMENT
// and loses its sign, so -3 is shown as 3.
test.each([
  ['CREDIT', 12, 'CREDIT_SHARE', 12],
  ['DEBIT', 30, 'TRANSFER_OUT', -30],
  ['REVERSAL', 10, 'TRANSFER_IN', 10],
  ['REVERSAL', -10, 'TRANSFER_OUT', -10],
  ['REVERSAL', 0, 'ADJUSTMENT', 0],
  ['ADJUSTMENT', -5, 'TRANSFER_OUT', -5],
  ['ADJUSTMENT', 5, 'ADJUSTMENT', 5],
  ['MONTH_CARRYOVER', 8, 'MONTH_CARRYOVER', 8],
  ['outro', -3, 'ADJUSTMENT', 3],
])('%s of %d is shown as %s of %d', (stored, amount, type, shown) => {
  expect(mapFlexTransactionUiType(stored, amount)).toEqual({ type, amount: shown });
});

test('the ranking nets each salesperson, and leaves out leaders, people who have gone, and zeros', () => {
  const movement = (name: string, transaction_type: string, amount: number, more = {}) => ({
    vendedor_id: asVendedorId(name),
    transaction_type,
    amount,
    vendedor: { nome: name, codigo: null, cargo: 'vendedor', ativo: true, ...more },
  });
  // Ana has two movements that add up: -30 and -10 make -40. Davi's 0.3 - 0.1 - 0.2 leaves a tiny
  // negative rest in floating point, which would put him among the negatives if it weren't
  // rounded. Eva's cargo has a capital letter on purpose of the comparison in lower case.
  const { positive, negative } = rankMonth([
    movement('Ana', 'DEBIT', 30),
    movement('Ana', 'REVERSAL', -10),
    movement('Bia', 'CREDIT', 5),
    movement('Caio', 'CREDIT', 50),
    movement('Davi', 'CREDIT', 0.3),
    movement('Davi', 'DEBIT', 0.1),
    movement('Davi', 'DEBIT', 0.2),
    movement('Eva', 'CREDIT', 99, { cargo: 'Gerente' }),
    movement('Fábio', 'CREDIT', 99, { ativo: false }),
  ]);
  expect(positive.map(({ id, current_balance }) => [id, current_balance])).toEqual([
    ['Caio', 50],
    ['Bia', 5],
  ]);
  expect(negative.map(({ id, current_balance }) => [id, current_balance])).toEqual([['Ana', -40]]);
});

test('a month without stored rules for transfers lets leaders send what they have, and no more', () => {
  // Null rules fall back to transfers being on and reserved for leaders. The third case below
  // shows that switching transfers off stops leaders, too.
  expect([mayTransfer(null, true), mayTransfer(null, false)]).toEqual([true, false]);
  expect(mayTransfer({ flex_allow_transfers: true, flex_only_managers_transfer: false }, false)).toBe(true);
  expect(mayTransfer({ flex_allow_transfers: false, flex_only_managers_transfer: false }, true)).toBe(false);
  // The whole balance of 25 may go; one cent more may not. The expected text has a non-breaking
  // space after the currency sign.
  expect([null, 0, 25, 25.01].map((amount) => amountFault(amount, 25))).toEqual([
    'O valor deve ser maior que zero',
    'O valor deve ser maior que zero',
    null,
    'Valor máximo: R$\u00a025,00',
  ]);
});

test('half a year of charts crosses the new year, each month with its own figures', () => {
  const months = halfYearUntil('2027-02');
  expect(months).toEqual(['2026-09', '2026-10', '2026-11', '2026-12', '2027-01', '2027-02']);
  // Totals arrive as signed text. The last two are both reversals, but only the second belongs to
  // orders.
  const totals = [
    { mes: '2026-12', tipo: 'CREDIT', tipo_usuario: 'CREDIT_SHARE', de_pedido: true, total: '40.10' },
    { mes: '2026-12', tipo: 'DEBIT', tipo_usuario: 'TRANSFER_OUT', de_pedido: true, total: '-15' },
    { mes: '2026-12', tipo: 'REVERSAL', tipo_usuario: 'TRANSFER_OUT', de_pedido: false, total: '-5' },
    { mes: '2026-12', tipo: 'REVERSAL', tipo_usuario: 'TRANSFER_IN', de_pedido: true, total: '4' },
  ];
  // Index 3 is "2026-12". The 4 that orders gave back lowers the 15 they took to 11; the reversal
  // of -5 without an order is left out.
  expect(monthlyFlow(totals, months, false)[3]).toEqual({ month: 'Dez', credits: 40.1, debits: 11 });
  // For the own account that reversal counts as well: 11 + 5 = 16.
  expect(monthlyFlow(totals, months, true)[3]).toEqual({ month: 'Dez', credits: 40.1, debits: 16 });
});

test('stored rules keep an empty list of policies, and what is missing gets its usual value', () => {
  // The cast lets an incomplete row through the types. The empty list survives because only null
  // and undefined are replaced.
  const stored = { flex_margin_percent: '1.5', flex_policy_types_excluded: [] } as never;
  expect(flexRulesOf(stored)).toMatchObject({
    flex_enabled: false,
    flex_margin_percent: 1.5,
    flex_policy_types_excluded: [],
    flex_generate_credit_above_base: true,
  });
});
