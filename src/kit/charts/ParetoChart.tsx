import type { ReactNode } from 'react';
import { formatPercent } from '@/shared/numbers';
import { ChartFrame } from './ChartFrame';
import type { GridChartProps } from './chartParts';

/** `reached` is the share of the whole, in per cent, up to and with this one. */
type Item = { name: string; value: number; reached: number };

type Props = {
  label: string;
  /** Largest first. */
  items: readonly Item[];
  format?: (value: number) => string;
  formatAxis?: (value: number) => string;
  empty?: ReactNode;
};

/** The largest of many, with the share that they reach together. */
export function ParetoChart({ items, ...given }: Props) {
  const chart: GridChartProps<Item> = {
    ...given,
    rows: items,
    category: 'name',
    series: [
      { key: 'value', label: 'Valor', tone: 'accent' },
      { key: 'reached', label: '% Acumulado', tone: 'orange', format: (share) => formatPercent(share, 1) },
    ],
    marks: [
      { value: 80, tone: 'success', label: '80%' },
      { value: 95, tone: 'warning', label: '95%' },
    ],
    height: 300,
  };
  return (
    <ChartFrame chart={chart}>
      {({ Pareto }) => <Pareto {...(chart as unknown as GridChartProps<Record<string, unknown>>)} />}
    </ChartFrame>
  );
}
