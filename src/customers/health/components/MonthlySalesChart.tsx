import '@mantine/charts/styles.layer.css';
import { BarChart } from '@mantine/charts';
import { formatMoney } from '@/shared/money';

type Props = { months: readonly { mes: string; faturamento: number }[] };

export const MonthlySalesChart = ({ months }: Props) => (
  <BarChart
    h={240}
    data={[...months]}
    dataKey="mes"
    series={[{ name: 'faturamento', label: 'Faturamento', color: 'var(--accent)' }]}
    gridAxis="xy"
    strokeDasharray="4 4"
    barProps={{ radius: [5, 5, 0, 0], isAnimationActive: false }}
    valueFormatter={formatMoney}
    yAxisProps={{ tickFormatter: (value: number) => `${(value / 1000).toFixed(0)}k`, width: 38 }}
    xAxisProps={{ tickFormatter: (month: string) => month.replace(/^(\d{2})\/\d{2}(\d{2})$/, '$1/$2') }}
  />
);
