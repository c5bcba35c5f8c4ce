import { formatCompact, formatNumber, roundTo } from './numbers';

export const roundToCents = (value: number) => roundTo(value, 2);

/** "R$ 1.234,56", with a space that never breaks the line; negative values read "-R$ 5,00". */
export function formatMoney(value: number): string {
  const cents = roundToCents(value);
  return `${cents < 0 ? '-' : ''}R$\u00a0${formatNumber(Math.abs(cents), 2, 2)}`;
}

const MOST_PRICE_DIGITS = 6;

/** A unit price beside its total: as many digits as it takes for the two to agree ("3 × R$ 261,648" is R$ 784,94). */
export function formatUnitPrice(price: number, quantity: number): string {
  const total = roundToCents(price * quantity);
  let digits = 2;
  while (digits < MOST_PRICE_DIGITS && roundToCents(roundTo(price, digits) * quantity) !== total) digits++;
  return `R$\u00a0${formatNumber(price, digits, 2)}`;
}

/** "R$ 1.235", where cents would only be in the way. */
export const formatWholeMoney = (value: number) => {
  const whole = roundTo(value, 0);
  return `${whole < 0 ? '-' : ''}R$\u00a0${formatNumber(Math.abs(whole), 0)}`;
};

/** "R$ 1,2 mil", for charts. */
export const formatCompactMoney = (value: number) =>
  `${value < 0 ? '-' : ''}R$\u00a0${formatCompact(Math.abs(value))}`;

/** "R$ 1.234,5": without cents where there are none. */
export const formatMoneyBrief = (value: number) => `R$\u00a0${formatNumber(value, 2)}`;

/** "R$ 1.2M" and "R$ 15K" for a small card; negative amounts are written out. */
export function formatMoneyShort(value: number): string {
  if (value >= 1_000_000) return `R$\u00a0${(value / 1_000_000).toFixed(1)}M`;
  if (value >= 1000) return `R$\u00a0${(value / 1000).toFixed(0)}K`;
  return formatWholeMoney(value);
}

/** "R$ 1234,50": without dots, where a text is agreed so. */
export const formatMoneyPlain = (value: number) => `R$ ${value.toFixed(2).replace('.', ',')}`;

/** "R$ 12.50": with a point, where a text is agreed so. */
export const formatMoneyPoint = (value: number) => `R$ ${value.toFixed(2)}`;
