import { useMemo } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { SmartOrderDialog } from '@/mix/components/SmartOrderDialog';
import type { OrderForm } from '../../data/useOrderForm';
import { customerOf } from '../../rules/header/customer';

type Props = { form: OrderForm; open: boolean; onOpenChange: (open: boolean) => void };

/** The smart order for the customer and table of this order. */
export function SmartOrder({ form, open, onOpenChange }: Props) {
  const { draft, applySuggestion, applySuggestions } = form;
  const { items, clientId, priceTableId, market } = draft;
  const customer = customerOf(draft);
  const lines = useMemo(
    () => items.map((line) => ({ produto_id: line.productId, quantidade: line.quantity })),
    [items],
  );
  const prices = useMemo(
    () =>
      new Map(
        [...(market.prices?.byProduct ?? [])].flatMap(([id, { preco }]): [string, number][] =>
          preco === null ? [] : [[id, Number(preco)]],
        ),
      ),
    [market.prices],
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
      precoPorProduto={prices}
      onAddItem={applySuggestion}
      onApplyAll={applySuggestions}
    />
  );
}
