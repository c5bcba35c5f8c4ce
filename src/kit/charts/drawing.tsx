/** All that needs the drawing library, which is large: it is loaded with the first chart that someone opens. */
import '@mantine/charts/styles.layer.css';
import {
  AreaChart,
  ChartTooltip,
  CompositeChart,
  DonutChart,
  BarChart as LibraryBars,
  LineChart as LibraryLines,
} from '@mantine/charts';
import { Paper } from '@mantine/core';
import { useEffect, useState } from 'react';
import { formatCompact } from '@/shared/numbers';
import { useIsPhone } from '../page/useIsPhone';
import { type ChartMark, colorOf, type GridChartProps, type RingSlice } from './chartParts';

type Grid = GridChartProps<Record<string, unknown>>;

const referenceLine = ({ value, tone, label }: ChartMark) => ({
  y: value,
  color: colorOf(tone),
  label,
  labelPosition: 'insideTopRight' as const,
  strokeDasharray: '6 4',
});

/** Of a long row of days or the like: what fits beside each other. */
const MOST_LABELS = 10;
const CHARACTER_PX = 7;
const BETWEEN_LABELS_PX = 10;
/** About the room of the figures beside the drawing. */
const AXIS_PX = 56;
/** So few are left to the library, which leaves out what doesn't fit. */
const FEW_ROWS = 12;

/** The library would measure each label, which lays the whole page out anew and takes seconds on a large one. */
function useFittingLabels({ rows, category }: Grid) {
  const [box, setBox] = useState<HTMLDivElement | null>(null);
  const longest = Math.max(...rows.map((row) => String(row[category] ?? '').length));
  const room = longest * CHARACTER_PX + BETWEEN_LABELS_PX;
  const [fit, setFit] = useState(Math.floor((useIsPhone() ? 270 : 640) / room));
  useEffect(() => {
    if (!box) return;
    const observer = new ResizeObserver(() => setFit(Math.floor((box.clientWidth - AXIS_PX) / room)));
    observer.observe(box);
    return () => observer.disconnect();
  }, [box, room]);
  const interval = Math.ceil(rows.length / Math.max(2, Math.min(MOST_LABELS, fit))) - 1;
  return { ref: setBox, xAxisProps: rows.length > FEW_ROWS ? { interval } : {} };
}

const scaleOf = (ticks: Grid['ticks']) => ticks && { ticks, domain: [ticks[0] ?? 0, ticks.at(-1) ?? 0] };

const gridProps = ({
  rows,
  category,
  series,
  format = String,
  formatAxis = formatCompact,
  ticks,
  marks = [],
  height = 260,
}: Grid) => ({
  h: height,
  data: [...rows],
  dataKey: category,
  series: series.map(({ key, label, tone }) => ({ name: key, label, color: colorOf(tone) })),
  referenceLines: marks.map(referenceLine),
  strokeDasharray: '4 4',
  gridColor: 'var(--line)',
  textColor: 'var(--ink-quiet)',
  valueFormatter: format,
  // The figures stand in a table beside the drawing, which screen readers pass over.
  accessibilityLayer: false,
  yAxisProps: {
    width: 'auto' as const,
    interval: 0 as const,
    // In place of the library's shift, which pushes long labels out of the chart.
    tick: { fontSize: 12, fill: 'currentColor' },
    tickMargin: 8,
    tickFormatter: formatAxis,
    ...scaleOf(ticks),
  },
});

/** In the library's own box. */
const Facts = ({ lines: [title, ...facts] }: { lines: readonly string[] }) => (
  <Paper withBorder shadow="md" px="md" py="xs" fz="sm">
    <strong>{title}</strong>
    {facts.map((fact) => (
      <div key={fact}>{fact}</div>
    ))}
  </Paper>
);

export function Bars({ stacked, lying, about, ...chart }: Grid & { stacked?: boolean; lying?: boolean }) {
  const shared = gridProps(chart);
  const labels = useFittingLabels(chart);
  return (
    <LibraryBars
      {...shared}
      {...labels}
      type={stacked ? 'stacked' : 'default'}
      maxBarWidth={44}
      {...(about && {
        tooltipProps: {
          content: ({ payload }) => payload?.[0] && <Facts lines={about(payload[0].payload)} />,
        },
      })}
      barProps={{ radius: stacked ? 0 : lying ? [0, 5, 5, 0] : [5, 5, 0, 0] }}
      {...(lying && {
        orientation: 'vertical',
        gridAxis: 'y',
        yAxisProps: { width: 112, interval: 0 },
        xAxisProps: { tickFormatter: shared.yAxisProps.tickFormatter, ...scaleOf(chart.ticks) },
      })}
    />
  );
}

export function Lines({ area, ...chart }: Grid & { area?: boolean }) {
  const Chart = area ? AreaChart : LibraryLines;
  const labels = useFittingLabels(chart);
  return (
    <Chart
      {...gridProps(chart)}
      {...labels}
      curveType="monotone"
      strokeWidth={2.5}
      withDots={chart.rows.length <= 12}
      connectNulls={false}
    />
  );
}

/** The first series as bars, the second as a line on an axis of its own, in per cent. */
export function Pareto(chart: Grid) {
  const { marks = [], series, format = String } = chart;
  const shared = gridProps({ ...chart, marks: [] });
  const [bars, line] = shared.series;
  return (
    <CompositeChart
      {...shared}
      series={[
        { ...bars!, type: 'bar' },
        { ...line!, type: 'line', yAxisId: 'right' },
      ]}
      referenceLines={marks.map((mark) => ({ ...referenceLine(mark), yAxisId: 'right' }))}
      // Two axes cannot both measure their labels.
      yAxisProps={{ ...shared.yAxisProps, width: 72 }}
      withRightYAxis
      rightYAxisProps={{
        domain: [0, 100],
        width: 44,
        interval: 0,
        tick: { fontSize: 12, fill: 'currentColor' },
        tickFormatter: (value: number) => `${value}%`,
      }}
      xAxisProps={{
        tickFormatter: (_name: string, place: number) => String(place + 1),
        interval: 0,
      }}
      maxBarWidth={44}
      barProps={{ radius: [5, 5, 0, 0] }}
      strokeWidth={2.5}
      tooltipProps={{
        content: ({ label, payload }) => (
          <ChartTooltip
            label={label}
            // Each series has a way of writing of its own, which the library's tooltip doesn't know.
            payload={(payload ?? []).map((part) => ({
              ...part,
              payload: Object.fromEntries(
                series.map((one) => [one.key, (one.format ?? format)(Number(part.payload[one.key]))]),
              ),
            }))}
            series={shared.series}
          />
        ),
      }}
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
    data={slices.map(({ tone, color, ...slice }) => ({ ...slice, color: color ?? colorOf(tone) }))}
    size={168}
    thickness={26}
    paddingAngle={slices.length > 1 ? 2 : 0}
    strokeWidth={0}
    tooltipDataSource="segment"
    {...(slices.some(({ about }) => about) && {
      tooltipProps: {
        content: ({ payload }) =>
          payload?.[0] && <Facts lines={[String(payload[0].name), ...(payload[0].payload.about ?? [])]} />,
      },
    })}
    valueFormatter={format}
    chartLabel={middle}
    pieProps={{ rootTabIndex: -1 }}
    accessibilityLayer={false}
  />
);
