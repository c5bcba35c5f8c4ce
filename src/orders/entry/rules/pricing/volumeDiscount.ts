import { calcPoliticaDesconto } from '@/catalog/discounts/rules/volumePolicy';
import type { OrderDraft } from '../draft';
import type { OrderFormItem } from '../orderLine';

export function volumeDiscount(
  draft: OrderDraft,
  product: Pick<OrderFormItem, 'productId' | 'grupoId'>,
  quantidade: number,
) {
  const result = calcPoliticaDesconto(draft.market.policies ?? [], {
    produtoId: product.productId,
    grupoId: product.grupoId ?? null,
    clienteId: draft.clientId || null,
    quantidade,
  });
  return {
    volumeDiscountPercent: result.percentualDesconto,
    volumePolicyName: result.politicaAplicada?.nome,
  };
}
