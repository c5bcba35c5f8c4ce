import { formatWholeMoney } from '@/shared/money';

/** "R$ 1.2M" and "R$ 15K" for a small card; negative amounts are written out. */
export function shortMoney(value: number): string {
  if (value >= 1_000_000) return `R$\u00a0${(value / 1_000_000).toFixed(1)}M`;
  if (value >= 1000) return `R$\u00a0${(value / 1000).toFixed(0)}K`;
  return formatWholeMoney(value);
}
