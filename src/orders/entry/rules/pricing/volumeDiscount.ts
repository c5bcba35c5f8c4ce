import { calcPoliticaDesconto } from '@/catalog/discounts/rules/volumePolicy';
import type { OrderDraft } from '../draft';
import type { OrderFormItem } from '../orderLine';
import { hasPortalVolume } from './portalDiscount';

export function volumeDiscount(
  draft: OrderDraft,
  product: Pick<OrderFormItem, 'productId' | 'grupoId'>,
  quantidade: number,
) {
  // What the portal takes off the total for the quantity is not given again on the line.
  const policies = hasPortalVolume(draft, product.productId) ? [] : (draft.market.policies ?? []);
  const result = calcPoliticaDesconto(policies, {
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
