import type { DayKey } from '@/shared/dates';

export type OrderHeader = {
  clientId: string;
  priceTableId: string;
  paymentConditionId: string;
  paymentMethodId: string;
  filialId: string;
  operacaoId: string;
  /** The responsible salesperson, `vendedores.id`. */
  vendedorIdOverride: string;
  purchaseOrder: string;
  observations: string;
  deliveryDate: DayKey | null;
};
