import type { ReactNode } from 'react';
import type { Tone } from '../marks/tones';

export type ChartSeries<Row> = {
  key: keyof Row & string;
  label: string;
  tone: Tone;
  /** Where it is measured otherwise than the rest. */
  format?: (value: number) => string;
};

/** A line across the chart at a value that means something. */
export type ChartMark = { value: number; tone: Tone; label?: string };

export type RingSlice = {
  name: string;
  value: number;
  tone: Tone;
  /** One that people chose themselves, such as a product line's, in place of the tone. */
  color?: string;
  /** Told when the slice is pointed at, in place of its value. */
  about?: readonly string[];
};

export type GridChartProps<Row extends object> = {
  /** What the chart tells, for those who can't see it. */
  label: string;
  rows: readonly Row[];
  /** The column that names each row: a month, a person, a product. */
  category: keyof Row & string;
  series: readonly ChartSeries<Row>[];
  format?: (value: number) => string;
  /** Short texts leave a phone's width to the chart. */
  formatAxis?: (value: number) => string;
  ticks?: number[];
  marks?: readonly ChartMark[];
  height?: number;
  /** What a row tells when it is pointed at, its name first; the series' values otherwise. */
  about?: (row: Row) => readonly string[];
  /** Says what would fill the chart. */
  empty?: ReactNode;
};

const COLORS: Record<Tone, string> = {
  accent: 'var(--accent-ink)',
  success: 'var(--success)',
  warning: 'var(--warning)',
  danger: 'var(--danger)',
  info: 'var(--info)',
  purple: 'var(--purple)',
  orange: 'var(--orange)',
  neutral: 'var(--ink-quiet)',
};

export const colorOf = (tone: Tone) => COLORS[tone];

/** Tones for series or slices that carry no meaning of their own; they repeat after the eighth. */
export const toneAt = (place: number): Tone => (Object.keys(COLORS) as Tone[])[(place * 5) % 8]!;
