/*
 * Works out the flex budget that the order form checks a draft against. The seller comes from the
 * draft, and three reads hang on it or stand beside it: the rules, the month's balance less this
 * device's own orders, and what the edited order has already paid. They are joined into the
 * memoized `flex` value, while the raw reads go back beside it for the caller.
 */
import { useCallback, useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useFlexEffectiveSettings, useFlexSaldoMes, useFlexSettings } from '@/catalog/flex/data/flex';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import type { VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../rules/draft';
import { responsibleSellerOf } from '../rules/header/customer';
import type { Market } from '../rules/market';

/** What a stored order has taken from this salesperson's budget. Sent again, it gives that back first. */
export async function fetchOrderPaid(orderId: string, sellerId: VendedorId) {
  const [paid] = dataOrThrow(
    await supabase.rpc('flex_pago_pedido', { p_pedido_id: orderId, p_vendedor_id: sellerId }),
  );
  return {
    givenBack: toNumber(paid?.devolvido),
    paidEarlier: toNumber(paid?.retido),
    paidEarlierBeyond: toNumber(paid?.retido_apos),
  };
}

const useOrderPaid = (orderId: string | undefined, sellerId: VendedorId | null) =>
  useQuery({
    queryKey: ['flex-saldo-mes', sellerId, 'pago', orderId],
    reads: ['flex_pago_pedido'],
    // Both ids are asserted here because `enabled` holds the query back until they exist; a new
    // order has no id, so nothing is asked for it.
    queryFn: () => fetchOrderPaid(orderId!, sellerId!),
    enabled: !!orderId && !!sellerId,
  });

/** The month's balance, less what this device has sold since it was read. */
function useBudget(sellerId: VendedorId | null) {
  // Orders of other sellers leave the balance alone, and a missing `flexConsumido` counts as 0:
  // from 100, own orders of 20 and 5 and somebody else's of 50 leave 75.
  const lessOwnOrders = useCallback(
    (balance: number | null, orders: readonly OwnOrder[]) =>
      orders.reduce(
        (left, { pedido, flexConsumido = 0 }) =>
          pedido.vendedor_id === sellerId ? left - flexConsumido : left,
        toNumber(balance),
      ),
    [sellerId],
  );
  return useWithOwnOrders(useFlexSaldoMes(sellerId), lessOwnOrders);
}

/** The budget of whoever sells this order, and the rules for it. */
export function useFlexBudget(draft: OrderDraft) {
  const sellerId = responsibleSellerOf(draft);
  const rules = useFlexSettings();
  const effective = useFlexEffectiveSettings().data;
  const month = useBudget(sellerId);
  const own = useOrderPaid(draft.editedOrder?.id, sellerId);

  const settings = rules.data ?? null;
  // An unread month or a failed read of the order's payments gives `null`, not 0, so that unknown
  // can be told from used up. With 100 left in the month and 30 given back by the edited order,
  // the balance is 130.
  const isRead = month.data !== undefined && !own.isError;
  const balance = isRead ? toNumber(month.data) + toNumber(own.data?.givenBack) : null;
  const { paidEarlier, paidEarlierBeyond } = own.data ?? {};
  const isLoading = [rules, month, own].some((read) => read.isLoading);
  const flex = useMemo(
    (): Market['flex'] => ({
      settings: settings && {
        ...settings,
        flex_generate_credit_above_base:
          effective?.generateCreditAboveBase ?? settings.flex_generate_credit_above_base ?? true,
      },
      balance,
      paidEarlier,
      paidEarlierBeyond,
      isLoading,
    }),
    [settings, effective, balance, paidEarlier, paidEarlierBeyond, isLoading],
  );
  return { flex, reads: [rules, month, own] };
}
