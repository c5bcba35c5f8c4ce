/*
 * Pins down which total a movement lands in, by its kind, its sign and whether it belongs to an
 * order.
 */
import { expect, test } from 'vitest';
import { summarizeFlexTransactions } from './flexTotals';

// Received is 100 + 20, as the credit of -7 counts as 0; sent is 30 + 5 + 5, the last from the
// negative reversal. Lower-case 'credit' matches no kind.
test('each movement counts once, in the total of its kind and direction', () => {
  const movements: [string, number | string | null][] = [
    ['CREDIT', 100],
    ['CREDIT', -7],
    ['ADJUSTMENT', '20'],
    ['ADJUSTMENT', null],
    ['DEBIT', 30],
    ['DEBIT', -5],
    ['REVERSAL', -5],
    ['REVERSAL', 15],
    ['credit', 1000],
  ];
  const transactions = movements.map(([transaction_type, amount]) => ({ transaction_type, amount }));
  expect(summarizeFlexTransactions(transactions)).toEqual({
    total_received: 120,
    total_transferred_out: 40,
    total_transferred_in: 15,
  });
});

// Sent goes 10 - 10 and received 4 - 4, so nothing reaches total_transferred_in.
test('an order saved anew and cancelled sends nothing to anybody', () => {
  const ofOrder = (transaction_type: string, amount: number) => ({
    transaction_type,
    amount,
    pedido_id: 'a',
  });
  const movements = [
    ofOrder('DEBIT', 10),
    ofOrder('REVERSAL', 10),
    ofOrder('CREDIT', 4),
    ofOrder('REVERSAL', -4),
  ];
  expect(summarizeFlexTransactions(movements)).toEqual({
    total_received: 0,
    total_transferred_out: 0,
    total_transferred_in: 0,
  });
});
