import { expect, test } from 'vitest';
import { acceptanceWithin, churnRule, daysBefore } from './mlBaseline';

const now = new Date('2026-06-30T12:00:00Z');
const ago = (days: number) => daysBefore(days, now);

test('a suggestion without a recorded answer lowers the acceptance', () => {
  const lines = [true, false, null, true].map((aceitou_sugestao, index) => ({
    aceitou_sugestao,
    created_at: ago(index * 12),
  }));
  expect(acceptanceWithin(lines, 30, now)).toEqual({ total: 3, rate: 1 / 3 });
  expect(acceptanceWithin(lines, 60, now)).toEqual({ total: 4, rate: 0.5 });
  expect(acceptanceWithin([], 30, now)).toEqual({ total: 0, rate: 0 });
});

test('the churn rule warns after sixty days, and is measured by who came back', () => {
  const orders = [
    ['warned', 61],
    ['in time', 59],
    ['long gone', 130],
    ['came back', 5],
    ['came back', 95],
    ['stayed away', 100],
  ].map(([cliente_id, days]) => ({ cliente_id: String(cliente_id), data_pedido: ago(Number(days)) }));
  expect(churnRule(orders, now)).toEqual({ flagged: 1, recovered: 1, falsePositive: 0.5 });
});
