/*
 * Connects the smart order dialog to the order form. It passes down the customer, the price table
 * and a short list of the present lines, and prices products with the draft's own table rules.
 * What the user accepts goes back through applySuggestion for one item and applySuggestions for
 * the whole set.
 */
import { useMemo } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { SmartOrderDialog } from '@/mix/components/SmartOrderDialog';
import type { OrderForm } from '../../data/useOrderForm';
import { customerOf } from '../../rules/header/customer';
import { resolveTablePrice } from '../../rules/pricing/tablePrice';

type Props = { form: OrderForm; open: boolean; onOpenChange: (open: boolean) => void };

/** The smart order for the customer and table of this order. */
export function SmartOrder({ form, open, onOpenChange }: Props) {
  const { draft, applySuggestion, applySuggestions } = form;
  const { items, clientId, priceTableId } = draft;
  const customer = customerOf(draft);
  // Keeps the same array while the items are unchanged, so other changes of the draft do not hand
  // the dialog a new list.
  const lines = useMemo(
    () => items.map((line) => ({ produto_id: line.productId, quantidade: line.quantity })),
    [items],
  );
  return (
    <SmartOrderDialog
      // What was chosen for one customer means nothing to the next.
      key={clientId}
      open={open}
      onOpenChange={onOpenChange}
      clienteId={clientId}
      clienteNome={customer ? customerNameOf(customer) : undefined}
      itensAtuais={lines}
      priceTableId={priceTableId || null}
      priceOf={(productId, price) => resolveTablePrice(draft, productId, price)}
      onAddItem={applySuggestion}
      onApplyAll={applySuggestions}
    />
  );
}
