/*
 * Opens the full list of an order's lines in its own dialog, using the same rows as the order
 * details and adding a count and a sum. If no tax totals are passed, an empty map makes the rows
 * leave the tax texts out.
 */
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import type { StoredLine } from '@/orders/entry/rules/opening/storedOrder';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import styles from './detail.module.css';
import { OrderItemList } from './OrderItemList';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  items: readonly StoredLine[];
  orderNumber: string;
  itemTotalComImpostos?: ReadonlyMap<string, number>;
};

const NO_TAXES = new Map<string, number>();

/** Every line of a long order, on a screen of its own. */
export function OrderItemsDialog({ open, onOpenChange, items, orderNumber, itemTotalComImpostos }: Props) {
  // Bonus lines are counted as items but add nothing to the sum: lines of 100 and 60 with a bonus
  // line of 40 give three items and a total of 160. Taxes are not added.
  const total = items.reduce((sum, item) => sum + (item.is_bonificado ? 0 : item.valor_total), 0);
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title={`Itens do Pedido ${orderNumber}`}>
      <div className={styles.body}>
        <p className={styles.quiet}>{countOf(items.length, 'item', 'itens')} no pedido</p>
        <OrderItemList items={items} totalsWithTaxes={itemTotalComImpostos ?? NO_TAXES} />
      </div>
      <div className={styles.footer}>
        <div className={styles.total} data-main>
          <span>Total</span>
          <span>{formatMoney(total)}</span>
        </div>
      </div>
    </ViewDialog>
  );
}
