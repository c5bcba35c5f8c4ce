import { formatPercentPoint } from '@/shared/numbers';
export type MlBaseline = {
  /** Lines whose answer was not recorded count as suggested, but not as accepted. */
  windows: { days: number; total: number; rate: number }[];
  rotulados_total: number;
  clientes_ativos: number;
  churn: { flagged: number; recovered: number; falsePositive: number };
};

/** 0.6 is written "60.0%". */
export const formatRatioPercent = (ratio: number) => formatPercentPoint(ratio * 100);
