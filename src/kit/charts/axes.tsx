import { useEffect, useMemo, useState } from 'react';
import { getNiceTickValues, type XAxisTickContentProps, type YAxisTickContentProps } from 'recharts';
import type { GridChartProps } from './chartParts';

/**
 * The library would measure each label on the page, which lays all of it out anew each time, and draw the chart again
 * with what it found. Here the widths are known beforehand.
 */
type Grid = GridChartProps<Record<string, unknown>>;

const LABEL_PX = 12;
let ruler: CanvasRenderingContext2D | null | undefined;

function widestOf(texts: readonly string[]): number {
  ruler ??= document.createElement('canvas').getContext('2d');
  if (!ruler) return 0;
  ruler.font = `${LABEL_PX}px ${getComputedStyle(document.body).fontFamily}`;
  return Math.ceil(Math.max(0, ...texts.map((text) => ruler!.measureText(text).width)));
}

type TickProps = Pick<
  XAxisTickContentProps | YAxisTickContentProps,
  'x' | 'y' | 'index' | 'payload' | 'textAnchor' | 'tickFormatter'
>;

const Label = ({ x, y, index, payload, textAnchor, tickFormatter, drop }: TickProps & { drop: string }) => (
  <text x={x} y={y} dy={drop} textAnchor={textAnchor} fontSize={LABEL_PX} fill="currentColor">
    {tickFormatter ? tickFormatter(payload.value, index) : payload.value}
  </text>
);
export const NameTick = (props: TickProps) => <Label {...props} drop="1.55em" />;
/** Lines end at the edge of the drawing, where half of the last name would stand outside. The library fills in the rest. */
const LineNameTick = ({ last, ...given }: Partial<TickProps> & { last: number }) => {
  const props = given as TickProps;
  return <NameTick {...props} textAnchor={props.payload.index === last ? 'end' : props.textAnchor} />;
};
export const NumberTick = (props: TickProps) => <Label {...props} drop="0.355em" />;

const BETWEEN_LABELS_PX = 10;
const MOST_LABELS = 12;
/** About the room of the figures beside the drawing. */
const AXIS_PX = 56;

/** Names below the drawing: of a long row of days or the like, as many as fit beside each other. */
export function useNamesBelow({ rows, category }: Grid, isLine = false) {
  const [box, setBox] = useState<HTMLDivElement | null>(null);
  const [most, setMost] = useState(MOST_LABELS);
  const room = widestOf(rows.map((row) => String(row[category] ?? ''))) + BETWEEN_LABELS_PX;
  useEffect(() => {
    if (!box) return;
    const observer = new ResizeObserver(() => {
      const fitting = Math.floor((box.clientWidth - AXIS_PX) / room);
      setMost(Math.max(2, Math.min(MOST_LABELS, fitting)));
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, [box, room]);
  const last = rows.length - 1;
  const tick = useMemo(() => (isLine ? <LineNameTick last={last} /> : NameTick), [isLine, last]);
  return { ref: setBox, xAxisProps: { tick, interval: Math.ceil(rows.length / most) - 1 } };
}

const TICKS = 5;
const TICK_MARGIN = 8;
/** The library leaves it between the drawing and the labels. */
const TICK_PX = 6;

/** Round figures from nought to beyond the largest value. */
function niceTicks({ rows, series }: Grid, isStacked: boolean): number[] {
  const values = rows.flatMap((row) => {
    const found = series.map(({ key }) => Number(row[key] ?? 0));
    return isStacked ? [found.reduce((sum, value) => sum + value, 0)] : found;
  });
  return getNiceTickValues([Math.min(0, ...values), Math.max(0, ...values)], TICKS);
}

export function figuresBeside(chart: Grid, format: (value: number) => string, isStacked = false) {
  const ticks = chart.ticks ?? niceTicks(chart, isStacked);
  return {
    ticks,
    domain: [ticks[0] ?? 0, ticks.at(-1) ?? 0],
    width: widestOf(ticks.map(format)) + TICK_MARGIN + TICK_PX,
    interval: 0 as const,
    tick: NumberTick,
    tickMargin: TICK_MARGIN,
    tickFormatter: format,
  };
}
