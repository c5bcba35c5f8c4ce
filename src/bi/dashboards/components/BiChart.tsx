/*
 * Draws two columns of a result as the chart that `kind` asks for. `pointsOf` first makes points
 * with a `name` and a `value` of the rows, so the charts below need not know the real column
 * names.
 */
import { BarChart } from '@/kit/charts/BarChart';
import { toneAt } from '@/kit/charts/chartParts';
import { LineChart } from '@/kit/charts/LineChart';
import { RingChart } from '@/kit/charts/RingChart';
import { formatCompact, formatNumber } from '@/shared/numbers';
import type { SqlRow } from '@/sql/rules/biReply';
import { pointsOf } from '../rules/cells';

type Props = {
  label: string;
  kind: string;
  rows: readonly SqlRow[];
  category: string;
  value: string;
  height?: number;
};

/** One column of a result drawn against another. */
export function BiChart({ label, kind, rows, category, value, height = 400 }: Props) {
  const points = pointsOf(rows, category, value);
  if (kind === 'pie') {
    // A ring has no series to colour, so each slice takes its tone from its place.
    const slices = points.map((point, place) => ({ ...point, tone: toneAt(place) }));
    return <RingChart label={label} slices={slices} format={formatNumber} listBelow />;
  }
  const chart = {
    label,
    rows: points,
    category: 'name' as const,
    series: [{ key: 'value' as const, label: value, tone: 'accent' as const }],
    format: formatNumber,
    formatAxis: formatCompact,
    height,
  };
  // An area is a line chart with a flag; an unknown kind draws nothing.
  if (kind === 'line' || kind === 'area') return <LineChart {...chart} area={kind === 'area'} />;
  return kind === 'bar' ? <BarChart {...chart} /> : null;
}
