import { ChartFrame } from './ChartFrame';
import type { GridChartProps } from './chartParts';

type Props<Row extends object> = GridChartProps<Row> & {
  /** Series on top of each other; side by side otherwise. */
  stacked?: boolean;
  /** Bars that lie: for rows with long names. */
  lying?: boolean;
};

export function BarChart<Row extends object>(given: Props<Row>) {
  const chart = { height: given.lying ? 40 + given.rows.length * 44 : undefined, ...given };
  return (
    <ChartFrame chart={chart}>
      {({ Bars }) => <Bars {...(chart as unknown as Props<Record<string, unknown>>)} />}
    </ChartFrame>
  );
}
