/** What the keypad types: cents from the right, or a number with a decimal point. */
export type KeypadMode =
  { currency: true } | { currency: false; allowDecimals: boolean; decimalPlaces: number };

export type KeypadKey =
  '0' | '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '.' | 'backspace' | 'clear';

/** Up to a billion reais. */
const MOST_CENT_DIGITS = 11;

/**
 * Only a positive amount of money is carried over, as its cents: 0.5 opens as '50'. A decimal
 * entry starts empty, so the first key replaces the old value.
 */
export function openingEntry(value: number, mode: KeypadMode): string {
  const cents = Math.round(value * 100);
  return mode.currency && cents > 0 ? String(cents) : '';
}

export function pressKey(entry: string, key: KeypadKey, mode: KeypadMode): string {
  if (key === 'clear') return '';
  if (key === 'backspace') return entry.slice(0, -1);
  if (mode.currency) return key === '.' || entry.length >= MOST_CENT_DIGITS ? entry : entry + key;
  if (key === '.') return !mode.allowDecimals || entry.includes('.') ? entry : `${entry || '0'}.`;
  const decimals = entry.split('.')[1] ?? '';
  if (decimals && decimals.length >= mode.decimalPlaces) return entry;
  return entry === '0' ? key : entry + key;
}

export function shownEntry(entry: string, mode: KeypadMode): string {
  if (!mode.currency) return entry || '0';
  // Three digits leave one before the comma: '5' becomes '005' and shows 0,05.
  const digits = entry.padStart(3, '0');
  return `${digits.slice(0, -2).replace(/^0+(?=\d)/, '')},${digits.slice(-2)}`;
}

export function entryValue(entry: string, mode: KeypadMode, min: number, max?: number): number {
  // An empty entry parses to NaN, which counts as 0 before the limits apply.
  const typed = Number.parseFloat(entry) || 0;
  // The upper limit is applied last, so it wins should min be above max.
  return Math.min(max ?? Number.POSITIVE_INFINITY, Math.max(min, mode.currency ? typed / 100 : typed));
}
