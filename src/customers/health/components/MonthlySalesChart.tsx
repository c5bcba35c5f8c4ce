import '@mantine/charts/styles.layer.css';
import { BarChart } from '@mantine/charts';
import { formatMoney } from '@/shared/money';

type Props = { months: readonly { mes: string; faturamento: number }[] };

/** Up to five lines at whole thousands: labels in between would repeat each other. */
function thousandsUpTo(most: number): number[] {
  const step = Math.max(1, Math.ceil(most / 4_000)) * 1_000;
  return Array.from({ length: Math.max(1, Math.ceil(most / step)) + 1 }, (_, line) => line * step);
}

export function MonthlySalesChart({ months }: Props) {
  const lines = thousandsUpTo(Math.max(...months.map(({ faturamento }) => faturamento)));
  return (
    <BarChart
      h={240}
      data={[...months]}
      dataKey="mes"
      series={[{ name: 'faturamento', label: 'Faturamento', color: 'var(--accent)' }]}
      gridAxis="xy"
      strokeDasharray="4 4"
      barProps={{ radius: [5, 5, 0, 0], isAnimationActive: false }}
      valueFormatter={formatMoney}
      yAxisProps={{
        ticks: lines,
        domain: [0, lines.at(-1) ?? 0],
        tickFormatter: (value: number) => `${(value / 1000).toFixed(0)}k`,
        width: 42,
      }}
      xAxisProps={{ tickFormatter: (month: string) => month.replace(/^(\d{2})\/\d{2}(\d{2})$/, '$1/$2') }}
    />
  );
}
