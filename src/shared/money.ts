import { formatNumber, parseNumber, roundTo } from './numbers';

export const roundToCents = (value: number) => roundTo(value, 2);

/** "R$ 1.234,56", with a space that never breaks the line; negative values read "-R$ 5,00". */
export function formatMoney(value: number): string {
  const cents = roundToCents(value);
  return `${cents < 0 ? '-' : ''}R$\u00a0${formatNumber(Math.abs(cents), 2, 2)}`;
}

const compact = new Intl.NumberFormat('pt-BR', { notation: 'compact', maximumFractionDigits: 1 });

/** "R$ 12,3 mil", for tiles and charts where the cents would only be noise. */
export const formatMoneyShort = (value: number) =>
  Math.abs(value) < 1000
    ? formatMoney(value)
    : `${value < 0 ? '-' : ''}R$\u00a0${compact.format(Math.abs(value))}`;

export function parseMoney(text: string): number | null {
  const value = parseNumber(text);
  return value === null ? null : roundToCents(value);
}
