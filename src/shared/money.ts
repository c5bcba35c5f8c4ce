import { formatCompact, formatNumber, roundTo } from './numbers';

export const roundToCents = (value: number) => roundTo(value, 2);

/** "R$ 1.234,56", with a space that never breaks the line; negative values read "-R$ 5,00". */
export function formatMoney(value: number): string {
  const cents = roundToCents(value);
  return `${cents < 0 ? '-' : ''}R$\u00a0${formatNumber(Math.abs(cents), 2, 2)}`;
}

/** "R$ 1.235", where cents would only be in the way. */
export const formatWholeMoney = (value: number) => {
  const whole = roundTo(value, 0);
  return `${whole < 0 ? '-' : ''}R$\u00a0${formatNumber(Math.abs(whole), 0)}`;
};

/** "R$ 1,2 mil", for charts. */
export const formatCompactMoney = (value: number) =>
  `${value < 0 ? '-' : ''}R$\u00a0${formatCompact(Math.abs(value))}`;
