/*
 * Runs two product searches over the same product list, one for sold products and one for bonus
 * products; searchedFor says which is open, and null closes both. They differ in where the price
 * comes from, in whether missing stock is accepted and in what a pick does. A sold product goes
 * through addProduct, a bonus product is sent to the draft as an event. On a phone the sale search
 * also shows the line being edited, as a way back to it.
 */
import { UnstyledButton } from '@mantine/core';
import { IconCheck, IconPencil } from '@tabler/icons-react';
import { useMemo } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import type { OrderForm } from '../../data/useOrderForm';
import { customerOf } from '../../rules/header/customer';
import type { OrderFormItem } from '../../rules/orderLine';
import { orderedQuantity, sellsWithoutStock } from '../../rules/pricing/stock';
import { resolveTablePrice } from '../../rules/pricing/tablePrice';
import { ProductSearchDialog } from './ProductSearchDialog';
import styles from './search.module.css';

export type SearchedFor = 'sale' | 'bonus';

/** What the search was interrupted for; a tap goes on with its price or discount. */
const WrittenLine = ({ line, onAdjust }: { line: OrderFormItem; onAdjust: () => void }) => (
  <UnstyledButton className={styles.written} aria-label={`Ajustar ${line.productName}`} onClick={onAdjust}>
    <IconCheck size={18} aria-hidden />
    <span>
      <b>
        {formatNumber(line.quantity, 3)} {line.unidadeCodigo || 'UN'}
      </b>{' '}
      {line.productName}
    </span>
    <b data-figures>{formatMoney(line.finalValue)}</b>
    <IconPencil size={18} aria-hidden />
  </UnstyledButton>
);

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
  const isCompact = useIsBelowDesktop();
  // Only a phone shows this line above the search. Tapping it calls onClose directly and not the
  // sale dialog's onOpenChange, so the line stays open and its editor is there to go on with.
  const written = isCompact ? draft.items.find(({ id }) => id === draft.editingItemId) : undefined;
  const { bonusPrices } = market;
  // Takes the id alone: a bonus price comes from its own map, and the price table and payment
  // terms play no part in it.
  const bonusPrice = useMemo(() => (id: string) => toNumber(bonusPrices.get(id)?.preco), [bonusPrices]);
  // Spread first into both dialogs, so a prop written after it wins. The sale dialog replaces
  // onOpenChange this way, while the bonus dialog keeps the one given here.
  const shared = {
    products: productList,
    // Asks the draft at the time of the call, so both searches count what the order holds now.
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
        onOpenChange={(open) => {
          // Only closing matters here; opening is decided by searchedFor.
          if (open) return;
          onClose();
          // On a phone its editor would hide all other lines.
          if (isCompact) send({ type: 'lineOpened', lineId: null });
        }}
        head={written && <WrittenLine line={written} onAdjust={onClose} />}
        onSelectProduct={(product) => {
          // The line just written may be meant again: only opened anew does it ask for its quantity.
          send({ type: 'lineOpened', lineId: null });
          // Not awaited: the handler returns at once, and the result of adding is not used here.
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
