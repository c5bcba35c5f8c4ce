import { onFirstUse } from './onFirstUse';

/**
 * Reads a number as Brazilians type it, and as it comes pasted from sheets: "1.234,56", "1234,5", "1234.5".
 * A single point before exactly three digits groups thousands ("1.234" is 1234), unless zero stands before it.
 * Answers null for anything that is not a number.
 */
export function parseNumber(text: string): number | null {
  const clean = text.replace(/R\$|%|[\s\u00a0]/g, '').replace(/^[−–]/, '-');
  if (!/^-?[\d.,]*\d[\d.,]*$/.test(clean)) return null;
  const lastComma = clean.lastIndexOf(',');
  const lastPoint = clean.lastIndexOf('.');
  const decimalMark = decimalMarkOf(clean, lastComma, lastPoint);
  if (decimalMark === -1) return Number(clean.replace(/[.,]/g, ''));
  const whole = clean.slice(0, decimalMark).replace(/[.,]/g, '');
  return Number(`${whole === '' || whole === '-' ? `${whole}0` : whole}.${clean.slice(decimalMark + 1)}`);
}

function decimalMarkOf(text: string, lastComma: number, lastPoint: number): number {
  if (lastComma >= 0 && lastPoint >= 0) return Math.max(lastComma, lastPoint);
  if (lastComma >= 0) return text.indexOf(',') === lastComma ? lastComma : -1;
  if (lastPoint < 0 || text.indexOf('.') !== lastPoint) return -1;
  return /^-?[1-9]\d{0,2}\.\d{3}$/.test(text) ? -1 : lastPoint;
}

export type NumberLimits = {
  min?: number;
  max?: number;
  /** After the comma. */
  maxDigits?: number;
};

/** Beyond any price, stock or count: more is a slip of the fingers, and no column of the backend would take it. */
const MOST = 999_999_999;

/** What to say beside the field of a typed number that cannot be taken; null when all is well. */
export function numberFault(
  value: number | null,
  { min = -MOST, max = MOST, maxDigits = 6 }: NumberLimits,
): string | null {
  if (value === null) return null;
  if (roundTo(value, maxDigits) !== value) {
    return maxDigits === 0 ? 'Use um número inteiro' : `Use até ${maxDigits} casas decimais`;
  }
  if (value >= min && value <= max) return null;
  if (min > -MOST && max < MOST) return `Use um valor de ${formatNumber(min, 6)} a ${formatNumber(max, 6)}`;
  return value < min ? `O mínimo é ${formatNumber(min, 6)}` : `O máximo é ${formatNumber(max, 6)}`;
}

/** Half goes away from zero, on the digits people see: 1.005 becomes 1.01, though its binary form lies below. */
export function roundTo(value: number, digits: number): number {
  const shifted = Math.round(moveMark(Math.abs(value), digits));
  return Math.sign(value) * moveMark(shifted, -digits) || 0;
}

function moveMark(value: number, places: number): number {
  const [digits, exponent = '0'] = String(value).split('e');
  return Number(`${digits}e${Number(exponent) + places}`);
}

/**
 * "1.234,5": at least `minDigits` and at most `maxDigits` after the comma. Written out here: before the browser puts its
 * first number into words, a slow phone waits for a tenth of a second.
 */
export function formatNumber(value: number, maxDigits = 2, minDigits = 0): string {
  const [whole = '', decimals = ''] = String(roundTo(value, maxDigits)).split('.');
  const shown = decimals.padEnd(minDigits, '0');
  const grouped = whole.replace(/\B(?=(?:\d{3})+$)/g, '.');
  return shown ? `${grouped},${shown}` : grouped;
}

/** In percent; 0 of nothing. */
export const shareOf = (part: number, whole: number) => (whole > 0 ? (part / whole) * 100 : 0);

export const formatPercent = (value: number, maxDigits = 2) => `${formatNumber(value, maxDigits)}%`;

/** Of a goal, in whole percents: 100 is told only once it is reached. */
export const wholePercentReached = (percent: number) =>
  percent < 100 ? Math.min(99, Math.round(percent)) : Math.round(percent);

/** "22,7%": always with one digit behind the comma, so that shares below each other line up. */
export const formatPercentFixed = (value: number) => `${formatNumber(value, 1, 1)}%`;

/** "22.7%": always as many digits behind a point, where a text is agreed so. */
export const formatPercentPoint = (value: number, digits = 1) => `${value.toFixed(digits)}%`;

const compact = onFirstUse(
  () => new Intl.NumberFormat('pt-BR', { notation: 'compact', maximumFractionDigits: 1 }),
);

/** "1,2 mil", "3,4 mi": for the axes of charts and other narrow places. */
export const formatCompact = (value: number) => compact().format(value);
