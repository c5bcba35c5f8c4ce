/** All that needs the drawing library, which is large: it is loaded with the first chart that someone opens. */
import '@mantine/charts/styles.layer.css';
import { AreaChart, DonutChart, BarChart as LibraryBars, LineChart as LibraryLines } from '@mantine/charts';
import { formatCompact } from '@/shared/numbers';
import { colorOf, type GridChartProps, type RingSlice } from './chartParts';

type Grid = GridChartProps<Record<string, unknown>>;

const gridProps = ({
  rows,
  category,
  series,
  format = String,
  formatAxis = formatCompact,
  ticks,
  height = 260,
}: Grid) => ({
  h: height,
  data: [...rows],
  dataKey: category,
  series: series.map(({ key, label, tone }) => ({ name: key, label, color: colorOf(tone) })),
  strokeDasharray: '4 4',
  gridColor: 'var(--line)',
  textColor: 'var(--ink-quiet)',
  valueFormatter: format,
  // The figures stand in a table beside the drawing, which screen readers pass over.
  accessibilityLayer: false,
  yAxisProps: {
    width: 'auto' as const,
    // In place of the library's shift, which pushes long labels out of the chart.
    tick: { fontSize: 12, fill: 'currentColor' },
    tickMargin: 8,
    tickFormatter: formatAxis,
    ...(ticks && { ticks, domain: [ticks[0] ?? 0, ticks.at(-1) ?? 0] }),
  },
});

export function Bars({ stacked, lying, ...chart }: Grid & { stacked?: boolean; lying?: boolean }) {
  const shared = gridProps(chart);
  return (
    <LibraryBars
      {...shared}
      type={stacked ? 'stacked' : 'default'}
      maxBarWidth={44}
      barProps={{ radius: stacked ? 0 : lying ? [0, 5, 5, 0] : [5, 5, 0, 0] }}
      {...(lying && {
        orientation: 'vertical',
        gridAxis: 'y',
        yAxisProps: { width: 112, interval: 0 },
        xAxisProps: { tickFormatter: shared.yAxisProps.tickFormatter },
      })}
    />
  );
}

export function Lines({ area, ...chart }: Grid & { area?: boolean }) {
  const Chart = area ? AreaChart : LibraryLines;
  return (
    <Chart
      {...gridProps(chart)}
      curveType="monotone"
      strokeWidth={2.5}
      withDots={chart.rows.length <= 12}
      connectNulls={false}
    />
  );
}

export const Ring = ({
  slices,
  format,
  middle,
}: {
  slices: readonly RingSlice[];
  format: (value: number) => string;
  middle?: string;
}) => (
  <DonutChart
    data={slices.map(({ name, value, tone, color }) => ({ name, value, color: color ?? colorOf(tone) }))}
    size={168}
    thickness={26}
    paddingAngle={slices.length > 1 ? 2 : 0}
    strokeWidth={0}
    tooltipDataSource="segment"
    valueFormatter={format}
    chartLabel={middle}
    pieProps={{ rootTabIndex: -1 }}
    accessibilityLayer={false}
  />
);
