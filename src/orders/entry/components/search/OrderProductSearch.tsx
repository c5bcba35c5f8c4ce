import { useMemo } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { toNumber } from '@/shared/toNumber';
import type { OrderForm } from '../../data/useOrderForm';
import { customerOf } from '../../rules/header/customer';
import { orderedQuantity, sellsWithoutStock } from '../../rules/pricing/stock';
import { resolveTablePrice } from '../../rules/pricing/tablePrice';
import { ProductSearchDialog } from './ProductSearchDialog';

export type SearchedFor = 'sale' | 'bonus';

type Props = { form: OrderForm; searchedFor: SearchedFor | null; onClose: () => void };

/** The searches for what is sold, and for what is given on top. */
export function OrderProductSearch({ form, searchedFor, onClose }: Props) {
  const { draft, send, addProduct, productList } = form;
  const { market, priceTableId, paymentConditionId } = draft;
  const customer = customerOf(draft);
  // biome-ignore lint/correctness/useExhaustiveDependencies: of the draft, prices follow these alone
  const salePrice = useMemo(
    () => (id: string, basePrice: number) => resolveTablePrice(draft, id, basePrice),
    [
      market.prices,
      market.tables,
      market.tableTerms,
      priceTableId,
      paymentConditionId,
      draft.followed.surcharge,
    ],
  );
  const { bonusPrices } = market;
  const bonusPrice = useMemo(() => (id: string) => toNumber(bonusPrices.get(id)?.preco), [bonusPrices]);
  const shared = {
    products: productList,
    getAlreadyAddedQty: (productId: string) => orderedQuantity(draft, productId),
    showStock: market.company?.exibir_estoque_pesquisa ?? false,
    clienteCodigo: customer?.codigo ?? null,
    clienteNome: customer ? customerNameOf(customer) : null,
    onOpenChange: (open: boolean) => !open && onClose(),
  };
  return (
    <>
      <ProductSearchDialog
        {...shared}
        open={searchedFor === 'sale'}
        onSelectProduct={(product) => {
          // The line just written may be meant again: only opened anew does it ask for its quantity.
          send({ type: 'lineOpened', lineId: null });
          void addProduct(product);
        }}
        getProductPrice={salePrice}
        allowSalesWithoutStock={sellsWithoutStock(draft)}
      />
      <ProductSearchDialog
        {...shared}
        open={searchedFor === 'bonus'}
        onSelectProduct={(product) => send({ type: 'bonusProductAdded', product })}
        getProductPrice={bonusPrice}
        allowSalesWithoutStock
      />
    </>
  );
}
