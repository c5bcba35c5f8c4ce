import { expect, test } from 'vitest';
import { monthBalance, summarizeFlex } from './flex';

const book = (transaction_type: string, amount: number) => ({ transaction_type, amount });

test.each([30, -30])('a debit stored as %d takes 30 from the month', (debit) => {
  const bookings = [book('CREDIT', 100), book('CREDIT', 50), book('DEBIT', debit), book('ADJUSTMENT', -20)];
  expect(monthBalance(bookings)).toBe(100);
});

test('reversals leave the net balance of the dashboard alone', () => {
  const bookings = [book('CREDIT', 200), book('DEBIT', 50), book('REVERSAL', 30), book('ADJUSTMENT', -10)];
  expect(summarizeFlex(bookings)).toMatchObject({ netBalance: 140, totalReversals: 30, transactionCount: 4 });
});
