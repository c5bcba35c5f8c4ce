/*
 * Draws monthly revenue as bars, shortening a month such as "03/2024" to "03/24" and choosing the
 * axis lines from the highest month.
 */
import { BarChart } from '@/kit/charts/BarChart';
import { formatMoney } from '@/shared/money';

type Props = { months: readonly { mes: string; faturamento: number }[] };

/** Up to five lines at whole thousands: labels in between would repeat each other. */
function thousandsUpTo(most: number): number[] {
  // For 9,500 the step is 3,000, giving lines from 0 to 12,000; for 0 it stays at 1,000, giving 0
  // and 1,000.
  const step = Math.max(1, Math.ceil(most / 4_000)) * 1_000;
  return Array.from({ length: Math.max(1, Math.ceil(most / step)) + 1 }, (_, line) => line * step);
}

export const MonthlySalesChart = ({ months }: Props) => (
  <BarChart
    label="Faturamento por mês"
    height={240}
    rows={months.map(({ mes, faturamento }) => ({
      mes: mes.replace(/^(\d{2})\/\d{2}(\d{2})$/, '$1/$2'),
      faturamento,
    }))}
    category="mes"
    series={[{ key: 'faturamento', label: 'Faturamento', tone: 'accent' }]}
    format={formatMoney}
    formatAxis={(value) => `${(value / 1000).toFixed(0)}k`}
    ticks={thousandsUpTo(Math.max(...months.map(({ faturamento }) => faturamento)))}
  />
);
