/*
 * Describes the choices that hold for a whole order rather than for one line; only the delivery
 * date may be null.
 */
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';

export type OrderHeader = {
  clientId: string;
  priceTableId: string;
  paymentConditionId: string;
  paymentMethodId: string;
  filialId: string;
  operacaoId: string;
  /** The responsible salesperson, `vendedores.id`. */
  vendedorIdOverride: VendedorId | '';
  purchaseOrder: string;
  observations: string;
  deliveryDate: DayKey | null;
};
