/*
 * Checks the pure rules behind the reports: which days a period covers, how a sales report is
 * summed, where customers land in the grid, and where the bands change. Each case passes fixed
 * dates and small made-up inputs, so no backend or clock is involved.
 */
import { expect, test } from 'vitest';
import { churnBand, nrrBand } from './customerMetrics';
import { daysOf, type ReportPreset, reportPeriodRange } from './reportPeriod';
import { rfmGrid, rfmSegments } from './rfm';
import { salesByDay, salesByStatus, salesInOtherStates, salesSummary } from './salesReport';

/**
 * Reduces a period to its first day, last day and length, enough to catch a period that is off by
 * a day at either side.
 */
const daysFrom = (preset: ReportPreset, now: Date, from: string | null = null, to: string | null = null) => {
  const days = daysOf(reportPeriodRange(preset, from, to, now));
  return [days[0], days.at(-1), days.length];
};

// Months count from 0 in `Date`, so `new Date(2027, 2, 31)` is 31 March. That case and New Year
// are where stepping back a month goes wrong most easily.
test.each<[string, ReportPreset, Date, unknown[]]>([
  ['the last seven days and today', '7d', new Date(2027, 2, 10, 9), ['2027-03-03', '2027-03-10', 8]],
  ['the month to its end', 'thisMonth', new Date(2027, 1, 10), ['2027-02-01', '2027-02-28', 28]],
  ['February from 31 March', 'lastMonth', new Date(2027, 2, 31), ['2027-02-01', '2027-02-28', 28]],
  ['December on New Year', 'lastMonth', new Date(2027, 0, 1), ['2026-12-01', '2026-12-31', 31]],
])('a period covers %s', (_name, preset, now, expected) => expect(daysFrom(preset, now)).toEqual(expected));

test('a period of one’s own takes its last day whole', () => {
  const { start, end } = reportPeriodRange('custom', '2027-03-01', '2027-03-31');
  expect([start, end]).toEqual([new Date(2027, 2, 1), new Date(2027, 2, 31, 23, 59, 59, 999)]);
});

test('an order that waits for its price counts as sold and stands beside the slices', () => {
  const report = {
    pendentes: 3,
    dias: [{ date: '2027-03-02', total: 300, count: 2 }],
    status: [
      { status: 'pending_approval', value: 200, count: 1 },
      { status: 'delivered', value: 100, count: 1 },
      { status: 'completed', value: 0, count: 2 },
      { status: 'pending', value: 0, count: 0 },
    ],
  };
  // The order total of 2 comes from `dias`, not from the counts in `status`, which add up to 4.
  // The ticket is 300 / 2 = 150, and `pendentes` is passed on unchanged.
  expect(salesSummary(report)).toEqual({
    totalVendas: 300,
    totalPedidos: 2,
    ticketMedio: 150,
    pedidosPendentes: 3,
  });
  // `delivered` and `completed` share one slice, 1 + 2 = 3; the order awaiting approval gets none
  // and is counted in the next line instead.
  expect(salesByStatus(report)).toEqual([{ name: 'Entregue', count: 3 }]);
  expect(salesInOtherStates(report)).toBe(1);
  const march = { start: new Date(2027, 2, 1), end: new Date(2027, 2, 3) };
  // A day without sales still gets a row with 0, so the chart has no gaps.
  expect(salesByDay(report, march).map(({ total }) => total)).toEqual([0, 300, 0]);
});

test('customers stand in the grid by their scores, halves rounded up', () => {
  const customer = { r_score: 5, f_score: 4, m_score: 5 };
  const grid = rfmGrid([
    customer,
    { r_score: 1, f_score: 1, m_score: 2 },
    { r_score: 9, f_score: 1, m_score: 1 },
  ]);
  expect(grid.cell(5, 5)).toMatchObject({ count: 1, segment: { id: 'A' } });
  expect(grid.cell(1, 2)).toMatchObject({ count: 1, segment: { id: 'K' } });
  expect(grid.membersOf(rfmSegments[0]!)).toEqual([customer]);
});

// Each row tests two unrelated bands at once, with values on a limit or just past it.
test.each([
  [5, 'Excelente', 110, 'Excelente'],
  [5.1, 'Bom', 100, 'Saudável'],
  [20, 'Atenção', 99.9, 'Atenção'],
  [20.1, 'Crítico', 89.9, 'Crítico'],
])('churn of %d is "%s", a retention of %d "%s"', (churn, churnLabel, nrr, nrrLabel) => {
  expect([churnBand(churn).label, nrrBand(nrr).label]).toEqual([churnLabel, nrrLabel]);
});
