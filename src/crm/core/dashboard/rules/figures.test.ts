/*
 * Checks the deal figures with one small set and with none.
 */
import { expect, test } from 'vitest';
import { dealFigures } from './figures';

test('open deals make the pipeline, won ones the sales, and all of them the rate', () => {
  const deal = (value: number | null, status: string, probability: number | null = null) => ({
    value,
    status,
    probability,
  });
  // The open deal at 0 is weighted as 50: 2000 × 0.5 + 100 × 0.7 = 1070.
  expect(
    dealFigures([deal(1000, 'won'), deal(500, 'lost'), deal(2000, 'open', 0), deal(100, 'open', 70)]),
  ).toEqual({
    totalPipeline: 2100,
    openCount: 2,
    wonValue: 1000,
    wonCount: 1,
    conversionRate: '25.0',
    avgTicket: 1000,
    weightedValue: 1070,
    worstCase: 100,
  });
  // Without deals the rate must not become 0 / 0.
  expect(dealFigures([]).conversionRate).toBe('0');
});
