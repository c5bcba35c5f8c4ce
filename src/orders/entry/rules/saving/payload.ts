/*
 * Translates an order input into the fields that the backend stores, with amounts and percentages
 * rounded by `roundAsErp` and missing values as null. New and changed orders share the header in
 * `commonHeader` and add their own fields to it. Lines go through `linePayload` in both cases, so
 * they can't drift apart.
 */
import type { VendedorId } from '@/shared/ids';
import { roundAsErp } from '../formulas/roundAsErp';
import type { CreateOrderInput, OrderInputLine, UpdateOrderInput } from './orderInput';

/**
 * An empty string and 0 become null as well, so a `comboQuantidade` of 0 is stored as no quantity.
 */
const orNull = <T>(value: T | null | undefined) => value || null;

/** One line as the backend stores it. The same for a new, a queued and a changed order. */
export const linePayload = (line: OrderInputLine) => ({
  produto_id: line.productId,
  produto_codigo: orNull(line.productCode),
  quantidade: line.quantity,
  preco_unitario: roundAsErp(line.price),
  percentual_desconto: roundAsErp(line.discountPercent),
  valor_total: roundAsErp(line.finalValue),
  unidade_id: orNull(line.unidadeId),
  fator_conversao: line.fatorConversao || 1,
  preco_referencia: line.precoReferencia ? roundAsErp(line.precoReferencia) : null,
  percentual_flexibilidade: roundAsErp(line.percentualFlexibilidade ?? 0),
  combo_id: orNull(line.comboId),
  combo_codigo: orNull(line.comboCodigo),
  combo_nome: orNull(line.comboNome),
  combo_quantidade: orNull(line.comboQuantidade),
  combo_grupo_id: orNull(line.comboGrupoId),
  combo_grupo_aplicado: line.comboGrupoAplicado ?? false,
  is_bonificado: line.isBonificado ?? false,
  combo_mix_bonus_id: orNull(line.comboMixBonusId),
  quantidade_sugerida: orNull(line.quantidadeSugerida),
  suggestion_run_id: orNull(line.suggestionRunId),
  campanha_id: orNull(line.campanhaId),
  campanha_operacao: orNull(line.campanhaOperacao),
});

/**
 * Being a draft wins over needing approval.
 */
const statusOf = ({ isDraft, requerAprovacaoPreco }: CreateOrderInput) =>
  isDraft ? 'draft' : requerAprovacaoPreco ? 'pending_approval' : 'pending';

/**
 * Coordinates use `??` because 0 is a valid latitude or longitude, which `orNull` would drop.
 */
const commonHeader = (input: CreateOrderInput, vendedorId: VendedorId | null) => ({
  cliente_id: input.clientId,
  cliente_codigo: orNull(input.clientCode),
  vendedor_id: vendedorId,
  ordem_compra: orNull(input.purchaseOrder),
  observacoes: orNull(input.observations),
  data_entrega: input.deliveryDate,
  valor_total: roundAsErp(input.totalValue),
  status: statusOf(input),
  latitude: input.latitude ?? null,
  longitude: input.longitude ?? null,
  filial_id: orNull(input.filialId),
  operacao_id: orNull(input.operacaoId),
});

/**
 * The `key` has to stay the same when the same order is sent again, or the repeat can't be
 * recognised by it.
 */
export const createPayload = (
  input: CreateOrderInput,
  { vendedorId, tenantId, key }: { vendedorId: VendedorId | null; tenantId: string | null; key: string },
) => ({
  ...commonHeader(input, vendedorId),
  condicao_pagamento_id: orNull(input.paymentConditionId),
  forma_pagamento_id: orNull(input.paymentMethodId),
  tabela_preco_id: orNull(input.priceTableId),
  requer_aprovacao_preco: input.requerAprovacaoPreco ?? false,
  tenant_id: tenantId,
  recommend_action_id: orNull(input.recommendActionId),
  idempotency_key: key,
});

/**
 * The ids of condition, method and table go through as they are, also when empty. A draft is
 * stored as needing no approval, whatever the input says.
 */
export const updatePayload = (input: UpdateOrderInput, vendedorId: VendedorId | null) => ({
  ...commonHeader(input, vendedorId),
  condicao_pagamento_id: input.paymentConditionId,
  forma_pagamento_id: input.paymentMethodId,
  tabela_preco_id: input.priceTableId,
  requer_aprovacao_preco: !input.isDraft && (input.requerAprovacaoPreco ?? false),
});

/**
 * A suggestion counts as accepted only at exactly the suggested quantity: 10 suggested and 12
 * ordered gives false. Without a suggestion, or with one of 0, the answer is null.
 */
export const updateLinePayload = (line: OrderInputLine) => ({
  ...linePayload(line),
  aceitou_sugestao: line.quantidadeSugerida ? line.quantity === line.quantidadeSugerida : null,
});
