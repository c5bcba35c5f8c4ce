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
import { formatCompact } from '@/shared/numbers';
import { figuresBeside, NameTick, NumberTick, useNamesBelow } from './axes';
import { type ChartMark, colorOf, type GridChartProps, type RingSlice } from './chartParts';

/**
 * The charts here draw rows of any shape, so a value read from a row has no known type until it is
 * converted.
 */
type Grid = GridChartProps<Record<string, unknown>>;

/**
 * Turns a mark into a dashed line across the drawing at that value. It names no axis; Pareto adds
 * one, as it has two.
 */
const referenceLine = ({ value, tone, label }: ChartMark) => ({
  y: value,
  color: colorOf(tone),
  label,
  labelPosition: 'insideTopRight' as const,
  strokeDasharray: '6 4',
});

/** The library works out where the lines of both directions would stand, also those that it doesn't draw. */
const nowhere = () => [];

/**
 * What the grid charts have in common. It is spread first, so a prop that a chart sets later wins.
 * The library reads each row by a series' `name`, hence the key goes there and the readable text
 * into `label`. A series' own `format` is not passed on: one `valueFormatter` serves them all, and
 * Pareto writes its tooltip itself for that reason.
 */
const gridProps = ({ rows, category, series, format = String, marks = [], height = 260 }: Grid) => ({
  h: height,
  data: [...rows],
  dataKey: category,
  series: series.map(({ key, label, tone }) => ({ name: key, label, color: colorOf(tone) })),
  referenceLines: marks.map(referenceLine),
  strokeDasharray: '4 4',
  gridColor: 'var(--line)',
  gridProps: { verticalCoordinatesGenerator: nowhere },
  textColor: 'var(--ink-quiet)',
  valueFormatter: format,
  // The figures stand in a table beside the drawing, which screen readers pass over.
  accessibilityLayer: false,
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

/**
 * Bars stand side by side, on top of each other, or lie with the names at the left. For lying bars
 * the last spread replaces the props of both axes and of the grid that were set above it, so it
 * has to stay below them.
 */
export function Bars({ stacked, lying, about, ...chart }: Grid & { stacked?: boolean; lying?: boolean }) {
  // Called for lying bars too, as a hook must run in every render; of its result they keep only
  // the ref.
  const names = useNamesBelow(chart);
  const { formatAxis = formatCompact } = chart;
  // Stacked bars need a scale for the sum of a row: with values 30 and 50 it must reach 80, not
  // 50.
  const figures = figuresBeside(chart, formatAxis, stacked);
  return (
    <LibraryBars
      {...gridProps(chart)}
      {...names}
      yAxisProps={figures}
      type={stacked ? 'stacked' : 'default'}
      maxBarWidth={44}
      {...(about && {
        tooltipProps: {
          // `payload[0].payload` is the whole row, so `about` is asked once however many series
          // the row has. With nothing pointed at there is no box.
          content: ({ payload }) => payload?.[0] && <Facts lines={about(payload[0].payload)} />,
        },
      })}
      barProps={{ radius: stacked ? 0 : lying ? [0, 5, 5, 0] : [5, 5, 0, 0] }}
      {...(lying && {
        orientation: 'vertical',
        gridAxis: 'y',
        gridProps: { horizontalCoordinatesGenerator: nowhere },
        yAxisProps: { width: 112, interval: 0 },
        xAxisProps: { ticks: figures.ticks, domain: figures.domain, tickFormatter: formatAxis },
      })}
    />
  );
}

/**
 * Both library charts take the same props. A null value leaves a gap, and dots are drawn up to 12
 * rows. The `true` for the names makes the last one end at the edge of the drawing.
 */
export function Lines({ area, ...chart }: Grid & { area?: boolean }) {
  const Chart = area ? AreaChart : LibraryLines;
  const names = useNamesBelow(chart, true);
  return (
    <Chart
      {...gridProps(chart)}
      {...names}
      yAxisProps={figuresBeside(chart, chart.formatAxis ?? formatCompact)}
      curveType="monotone"
      strokeWidth={2.5}
      withDots={chart.rows.length <= 12}
      connectNulls={false}
    />
  );
}

/** The first series as bars, the second as a line on an axis of its own, in per cent. */
export function Pareto(chart: Grid) {
  // Marks are taken out here because they belong to the right axis: a mark of 80 means 80%, not a
  // bar of height 80. `gridProps` therefore gets an empty list, and the lines are built below with
  // their axis.
  const { marks = [], series, format = String } = chart;
  const shared = gridProps({ ...chart, marks: [] });
  // Relies on the order of the series and on there being two. The left axis is likewise reckoned
  // from the first alone, so that the shares don't stretch the scale of the bars.
  const [bars, line] = shared.series;
  return (
    <CompositeChart
      {...shared}
      series={[
        { ...bars!, type: 'bar' },
        { ...line!, type: 'line', yAxisId: 'right' },
      ]}
      referenceLines={marks.map((mark) => ({ ...referenceLine(mark), yAxisId: 'right' }))}
      yAxisProps={figuresBeside({ ...chart, series: series.slice(0, 1) }, chart.formatAxis ?? formatCompact)}
      withRightYAxis
      rightYAxisProps={{
        domain: [0, 100],
        width: 44,
        interval: 0,
        tick: NumberTick,
        tickFormatter: (value: number) => `${value}%`,
      }}
      xAxisProps={{
        tick: NameTick,
        // Names would not fit under every bar, so the place stands there, counted from 1: the row
        // at index 0 gets "1". The name itself appears as the title of the tooltip.
        tickFormatter: (_name: string, place: number) => String(place + 1),
        interval: 0,
      }}
      maxBarWidth={44}
      barProps={{ radius: [5, 5, 0, 0] }}
      strokeWidth={2.5}
      tooltipProps={{
        // Each part carries its whole row. The row is replaced by one of finished texts under the
        // same keys, so the tooltip shows them as they are. `Number` turns a null into 0 before it
        // is written.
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

/**
 * Draws the slices as they come; RingChart has already dropped those not above zero. A slice's own
 * colour goes before its tone, and the gap between slices is left out when there is just one,
 * which closes the circle.
 */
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
        // One slice with `about` is enough to replace the library's tooltip for the whole ring; a
        // slice without it then shows its name alone.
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
