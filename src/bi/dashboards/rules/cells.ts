/*
 * Turns raw values of a query result into what tables and charts show. numberIn decides what
 * counts as a number, and the formatting, totals, sorting and chart points all build on it. A
 * column's setting supplies the format, with settingOf filling in what was not stored. Values that
 * can't be read fall back to their plain text in a cell, but to zero in totals and charts.
 */
import { formatMoney } from '@/shared/money';
import { formatNumber, formatPercentPoint } from '@/shared/numbers';
import { compareTexts } from '@/shared/text';
import { dateText } from '@/sql/rules/cellText';
import type { BiColumnSetting } from './records';

export const biColumnFormats = [
  { value: 'text', label: 'Texto' },
  { value: 'number', label: 'Número' },
  { value: 'currency', label: 'Moeda (R$)' },
  { value: 'percent', label: 'Porcentagem' },
  { value: 'date', label: 'Data' },
  { value: 'datetime', label: 'Data/Hora' },
];

export const biColumnAligns = [
  { value: 'left', label: 'Esquerda' },
  { value: 'center', label: 'Centro' },
  { value: 'right', label: 'Direita' },
] as const;

/**
 * These are the formats that figureText can write. A new numeric format has to be added in both
 * places, or its cells show the plain text.
 */
const isNumeric = (format: string) => ['number', 'currency', 'percent'].includes(format);

/** A figure as its format writes it; null where the value is none. */
export function figureText(value: unknown, format: string): string | null {
  const figure = numberIn(value);
  if (figure === null) return null;
  if (format === 'currency') return formatMoney(figure);
  if (format === 'number') return formatNumber(figure, 3);
  // Percentages are expected as fractions: 0.125 becomes 12.5 and is written as 12.5%.
  if (format === 'percent') return formatPercentPoint(figure * 100);
  return null;
}

/** Null for what does not read as a number. */
export function numberIn(value: unknown): number | null {
  // Number would turn a blank text into 0 and true into 1, so both are ruled out before the
  // conversion. A text such as '1.234,5' gives NaN and therefore null.
  if (typeof value !== 'number' && (typeof value !== 'string' || !value.trim())) return null;
  const figure = Number(value);
  return Number.isFinite(figure) ? figure : null;
}

export function formatBiCellValue(value: unknown, format: string): string {
  if (value === null || value === undefined) return '-';
  // Objects are written as JSON, since String would only give [object Object].
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  if (isNumeric(format)) return figureText(value, format) ?? text;
  if (format === 'date' || format === 'datetime') return dateText(value, format === 'datetime') ?? text;
  return text;
}

/**
 * Later spreads win: the defaults come first, then the first stored setting for this column.
 * Without a match, find gives undefined, which spreads to nothing.
 */
export const settingOf = (column: string, settings: readonly BiColumnSetting[] = []): BiColumnSetting => ({
  header: column,
  align: 'left',
  format: 'text',
  showTotal: false,
  ...settings.find((setting) => setting.column === column),
  column,
});

export const canTotal = ({ format }: BiColumnSetting) => isNumeric(format);

/**
 * Numbers stored as text are added as numbers: '10', null, 'abc' and 2.5 total 12.5. No rows give
 * 0.
 */
export const totalOf = (rows: readonly Record<string, unknown>[], column: string) =>
  rows.reduce((sum, row) => sum + (numberIn(row[column]) ?? 0), 0);

/** A missing value is last when ascending and first when descending; numbers compare as such, also as text. */
export function compareCells(a: unknown, b: unknown): number {
  const isMissing = (value: unknown) => value === null || value === undefined;
  // The difference of the two flags gives the order: 1 puts a missing a after b, -1 puts it
  // before, and two missing values are equal.
  if (isMissing(a) || isMissing(b)) return Number(isMissing(a)) - Number(isMissing(b));
  // An empty text sorts as 0 here, though numberIn alone would give null. Unless both sides are
  // numbers, the two are compared as lower-case texts.
  const [first, second] = [a, b].map((value) => (value === '' ? 0 : numberIn(value)));
  if (first !== null && second !== null) return first! - second!;
  return compareTexts(String(a).toLowerCase(), String(b).toLowerCase());
}

/** What a chart draws of a result: a value that is no number counts as none. */
export const pointsOf = (rows: readonly Record<string, unknown>[], category: string, value: string) =>
  rows.map((row) => ({ name: pointName(row[category]), value: numberIn(row[value]) ?? 0 }));

const pointName = (value: unknown) => (value ? (dateText(value, false) ?? String(value)) : 'N/A');
