/*
 * Pins the edge cases of the stock rules: status against the minimum, filtering by letter and
 * group, withdrawals, and periods at a month's end.
 */
import { expect, test } from 'vitest';
import { movementPeriod, stockAfter } from './movements';
import { availableLetters, filterStock } from './stockFilter';
import { getEstoqueStatus, isRunningLow } from './stockStatus';

// The row with -2 shows where the two functions part: it is labelled low, being no more than the
// minimum of 0, yet it isn't running low, as nothing is left to sell.
test.each([
  { quantity: 0, minimum: 0, label: 'Sem Estoque', low: false },
  { quantity: 0.5, minimum: 0, label: 'Normal', low: false },
  { quantity: 3, minimum: 3, label: 'Estoque Baixo', low: true },
  { quantity: -2, minimum: 0, label: 'Estoque Baixo', low: false },
  { quantity: null, minimum: null, label: 'Sem Estoque', low: false },
])('stock $quantity with minimum $minimum is "$label"', ({ quantity, minimum, label, low }) => {
  const product = { estoque_disponivel: quantity, estoque_minimo: minimum };
  expect(getEstoqueStatus(product).label).toBe(label);
  expect(isRunningLow(product)).toBe(low);
});

// Accents aren't folded: "Água" offers no letter and isn't found under A, while the small "agenda"
// is.
test('letters and groups', () => {
  const rows = [
    { nome: 'Água', grupo_id: 'b' },
    { nome: 'agenda', grupo_id: null },
  ];
  expect(availableLetters(rows)).toBe('A');
  expect(filterStock(rows, 'all', 'A')).toEqual([rows[1]]);
  expect(filterStock(rows, 'sem-grupo', null)).toEqual([rows[1]]);
  expect(filterStock(rows, 'b', null)).toEqual([rows[0]]);
});

test('a withdrawal never leaves less than nothing', () => {
  expect(stockAfter('entrada', 10, 5)).toBe(15);
  expect(stockAfter('saida', 3, 4)).toBe(0);
});

test.each([
  { period: 'todos', start: null, end: null },
  { period: 'hoje', start: '2026-03-31', end: '2026-03-31' },
  { period: 'ultima_semana', start: '2026-03-24', end: '2026-03-31' },
  { period: 'ultimo_mes', start: '2026-02-28', end: '2026-03-31' },
  { period: 'ultimos_3_meses', start: '2025-12-31', end: '2026-03-31' },
] as const)('movements of "$period"', ({ period, start, end }) => {
  // This moment is already 1 April in UTC, so the expected days hold only if they are taken from
  // the local calendar.
  expect(movementPeriod(period, new Date('2026-03-31T23:30:00-03:00'))).toEqual({ start, end });
});
