/*
 * Draws rows as lines inside the shared chart frame, handing the same props to the frame and to
 * the drawing.
 */
import { ChartFrame } from './ChartFrame';
import type { GridChartProps } from './chartParts';

type Props<Row extends object> = GridChartProps<Row> & {
  /** Fills the space below each line. */
  area?: boolean;
};

export const LineChart = <Row extends object>(chart: Props<Row>) => (
  <ChartFrame chart={chart}>
    {({ Lines }) => <Lines {...(chart as unknown as Props<Record<string, unknown>>)} />}
  </ChartFrame>
);
