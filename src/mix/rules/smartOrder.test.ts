/*
 * Checks how suggestions are priced, totalled and sorted into tabs.
 */
import { expect, test } from 'vitest';
import { isInTab, pricedSuggestions, type SmartOrderSuggestion, suggestedTotal } from './smartOrder';

/**
 * The cast lets a test name just the fields that it needs.
 */
const suggestion = (produto_id: string, fields: Partial<SmartOrderSuggestion> = {}) =>
  ({
    produto_id,
    preco_venda: 10,
    quantidade_sugerida: 2,
    tipo_sugestao: 'recorrente',
    ...fields,
  }) as SmartOrderSuggestion;

test('the order decides on the price, and without any price a product is not offered', () => {
  // The price function knows a and c and otherwise hands back the suggestion's own price. So b
  // stays at 0 and drops out, while c gets 5 and is kept.
  const shown = pricedSuggestions(
    [
      suggestion('a'),
      suggestion('b', { preco_venda: 0 }),
      suggestion('c', { preco_venda: 0 }),
      suggestion('d'),
    ],
    (id, price) => ({ a: 12, c: 5 })[id] ?? price,
  );
  expect(shown.map(({ produto_id, preco_venda }) => [produto_id, preco_venda])).toEqual([
    ['a', 12],
    ['c', 5],
    ['d', 10],
  ]);
  // One a at 12, then the suggested two of c at 5 and of d at 10: 42.
  expect(suggestedTotal(shown, { a: 1 })).toBe(12 + 10 + 20);
});

test.each([
  ['reativacao', 'recorrente', true],
  ['ruptura', 'recorrente', false],
  ['nbo_upsell', 'nbo', true],
  ['mix_ideal', 'nbo', false],
  ['mix_ideal', 'todos', true],
] as const)('a suggestion of kind %s stands in the tab %s: %s', (tipo_sugestao, tab, isThere) => {
  expect(isInTab(suggestion('a', { tipo_sugestao }), tab)).toBe(isThere);
});
