/*
 * Takes the order out of the form's draft and gives it the shape in which it is saved.
 * `orderInput` copies header and lines, and asks the checks, the totals and the FLEX calculation
 * for what the draft doesn't hold itself. Whether the order is saved as a draft decides about
 * approval, FLEX and origin. The result is plain data that the payload functions then translate
 * into the backend's fields, for a new order and, with an id and a version, for a changed one.
 */
import type { DayKey } from '@/shared/dates';
import { dayKeyOf } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { orderChecks, positionOf } from '../checks/orderChecks';
import { orderTotals } from '../checks/totals';
import type { OrderDraft } from '../draft';
import { orderFlex } from '../flex/orderFlex';
import { calcDataEntregaPadrao } from '../formulas/deliveryDate';
import { customerOf } from '../header/customer';

/**
 * The names follow the form's line except for `comboNome`, which is filled from `comboOrigem`, and
 * `comboGrupoAplicado`, which is true as soon as the line has a `comboGrupoId`.
 */
export type OrderInputLine = {
  productId: string;
  productCode?: string;
  quantity: number;
  price: number;
  discountPercent: number;
  finalValue: number;
  unidadeId?: string;
  fatorConversao?: number;
  precoReferencia?: number;
  percentualFlexibilidade?: number;
  comboId?: string;
  comboCodigo?: string;
  comboNome?: string;
  comboQuantidade?: number;
  comboGrupoId?: string;
  comboGrupoAplicado?: boolean;
  comboMixBonusId?: string;
  volumeDiscountPercent?: number;
  quantidadeSugerida?: number;
  suggestionRunId?: string;
  campanhaId?: number;
  campanhaOperacao?: string;
  isBonificado?: boolean;
};

/** An order as it is handed to the save. */
export type CreateOrderInput = {
  /**
   * The ids of the header are required as strings, but an empty one is possible. `createPayload`
   * stores an empty payment condition, payment method or price table as null.
   */
  clientId: string;
  clientCode?: string;
  paymentConditionId: string;
  paymentMethodId: string;
  priceTableId: string;
  purchaseOrder?: string;
  observations?: string;
  deliveryDate: DayKey;
  items: readonly OrderInputLine[];
  totalValue: number;
  roteiroId?: string;
  latitude?: number;
  longitude?: number;
  requerAprovacaoPreco?: boolean;
  filialId?: string;
  operacaoId?: string;
  vendedorIdOverride?: VendedorId;
  recommendActionId?: string;
  isDraft?: boolean;
  /** What the order takes from the salesperson's FLEX budget, as the form has announced it. */
  flexConsumido?: number;
};

export type UpdateOrderInput = CreateOrderInput & {
  orderId: string;
  /** The `updated_at` on which the changes rest. */
  version?: string | null;
};

/** What led to the order, as whoever opened the form says it. */
export type OrderOrigin = { roteiroId?: string; recommendActionId?: string };

/** The order as it stands in the form. A draft asks for no approval. */
export function orderInput(
  draft: OrderDraft,
  {
    isDraft = false,
    origin = {},
    now = new Date(),
  }: { isDraft?: boolean; origin?: OrderOrigin; now?: Date } = {},
): CreateOrderInput {
  const position = positionOf(draft);
  // One day is assumed only when the company or its minimum is missing. A minimum of 0 is kept as
  // 0, and the days count only if the draft has no delivery date.
  const days = draft.market.company?.prazo_minimo_entrega ?? 1;
  // The customer's code comes from the customer if there is one, otherwise from the order being
  // edited. Empty ids of branch, operation and seller become undefined. A draft takes 0 from the
  // FLEX budget and passes on only `roteiroId` from its origin, without `requerAprovacaoPreco`,
  // which the payload then reads as false. An order that is really placed carries its whole origin
  // and the outcome of the checks.
  return {
    clientId: draft.clientId,
    clientCode: customerOf(draft)?.codigo ?? draft.editedOrder?.clientCode ?? undefined,
    paymentConditionId: draft.paymentConditionId,
    paymentMethodId: draft.paymentMethodId,
    priceTableId: draft.priceTableId,
    purchaseOrder: draft.purchaseOrder,
    observations: draft.observations,
    deliveryDate: draft.deliveryDate ?? dayKeyOf(calcDataEntregaPadrao(days, now)),
    items: draft.items.map((line) => ({
      productId: line.productId,
      productCode: line.productCode,
      quantity: line.quantity,
      price: line.price,
      discountPercent: line.discountPercent,
      finalValue: line.finalValue,
      unidadeId: line.unidadeId,
      fatorConversao: line.fatorConversao,
      precoReferencia: line.precoReferencia,
      percentualFlexibilidade: line.percentualFlexibilidade,
      comboId: line.comboId,
      comboCodigo: line.comboCodigo,
      comboNome: line.comboOrigem,
      comboQuantidade: line.comboQuantidade,
      comboGrupoId: line.comboGrupoId,
      comboGrupoAplicado: !!line.comboGrupoId,
      comboMixBonusId: line.comboMixBonusId,
      volumeDiscountPercent: line.volumeDiscountPercent,
      quantidadeSugerida: line.quantidadeSugerida,
      suggestionRunId: line.suggestionRunId,
      campanhaId: line.campanhaId,
      campanhaOperacao: line.campanhaOperacao,
      isBonificado: line.isBonificado,
    })),
    totalValue: orderTotals(draft).orderTotal,
    latitude: position?.lat,
    longitude: position?.lng,
    filialId: draft.filialId || undefined,
    operacaoId: draft.operacaoId || undefined,
    vendedorIdOverride: draft.vendedorIdOverride || undefined,
    flexConsumido: isDraft ? 0 : orderFlex(draft).totalConsumed,
    ...(isDraft
      ? { isDraft, roteiroId: origin.roteiroId }
      : { ...origin, requerAprovacaoPreco: orderChecks(draft).requiresApproval }),
  };
}
