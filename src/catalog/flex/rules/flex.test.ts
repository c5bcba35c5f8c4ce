/*
 * Checks how the sign of an amount and the tie to an order change the flex sums, with bookings
 * built by hand.
 */
import { expect, test } from 'vitest';
import { monthBalance, summarizeFlex } from './flex';

const book = (transaction_type: string, amount: number) => ({ transaction_type, amount });

// Either sign gives 100 + 50 - 30 - 20 = 100.
test.each([30, -30])('a debit stored as %d takes 30 from the month', (debit) => {
  const bookings = [book('CREDIT', 100), book('CREDIT', 50), book('DEBIT', debit), book('ADJUSTMENT', -20)];
  expect(monthBalance(bookings)).toBe(100);
});

// The debits cancel as -10 + 10 and the credits as 5 - 5, which leaves the 20 booked without an
// order.
test('an order saved anew and then cancelled leaves no trace in the sums', () => {
  const ofOrder = (type: string, amount: number) => ({ ...book(type, amount), pedido_id: 'a' });
  const bookings = [
    book('CREDIT', 20),
    ofOrder('DEBIT', 10),
    ofOrder('REVERSAL', 10),
    ofOrder('CREDIT', 5),
    ofOrder('REVERSAL', -5),
  ];
  expect(summarizeFlex(bookings)).toMatchObject({ totalCredits: 20, totalDebits: 0, netBalance: 20 });
});

// Without a pedido_id the 30 stays a reversal: 200 - 50 - 10 = 140.
test('reversals leave the net balance of the dashboard alone', () => {
  const bookings = [book('CREDIT', 200), book('DEBIT', 50), book('REVERSAL', 30), book('ADJUSTMENT', -10)];
  expect(summarizeFlex(bookings)).toMatchObject({ netBalance: 140, totalReversals: 30, transactionCount: 4 });
});
