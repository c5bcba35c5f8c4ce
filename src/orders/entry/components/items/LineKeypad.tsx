import { NumericKeypadDialog } from '@/kit/fields/NumericKeypadDialog';
import type { OrderFormItem } from '../../rules/orderLine';
import type { LineContext } from './lineContext';

/** The figures of a line that are typed on the keypad. */
export type KeypadField = 'quantity' | 'price' | 'discount';

type Props = Pick<LineContext, 'send'> & {
  field: KeypadField;
  item: OrderFormItem;
  /** The keypad came by itself: it says for which product. */
  isAsking: boolean;
  /** That figure is given. */
  onAnswered?: () => void;
  onClose: () => void;
};

export function LineKeypad({ field, item, isAsking, onAnswered, send, onClose }: Props) {
  const lineId = item.id;
  const common = { open: true, onOpenChange: onClose };
  if (field === 'quantity') {
    return (
      <NumericKeypadDialog
        {...common}
        // Whole: sizes stand at the end of a name.
        title={isAsking ? `Quantidade — ${item.productName}` : 'Quantidade'}
        value={item.quantity}
        // Confirmed without a figure, the quantity stays as it is.
        onConfirm={(quantity) => {
          if (quantity > 0) send({ type: 'quantityEntered', lineId, quantity });
          if (isAsking) onAnswered?.();
        }}
      />
    );
  }
  if (field === 'price') {
    return (
      <NumericKeypadDialog
        {...common}
        title="Preço Unitário"
        value={item.price}
        currencyMode
        onConfirm={(price) => send({ type: 'priceEntered', lineId, price })}
      />
    );
  }
  return (
    <NumericKeypadDialog
      {...common}
      title="Desconto %"
      value={item.discountPercent}
      max={item.maxDiscount}
      decimalPlaces={2}
      onConfirm={(percent) => send({ type: 'discountEntered', lineId, percent })}
    />
  );
}
