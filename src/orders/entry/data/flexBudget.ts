import { useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import {
  useFlexAccountByCliente,
  useFlexEffectiveSettings,
  useFlexSaldoMes,
  useFlexSettings,
} from '@/catalog/flex/data/flex';
import { monthBalance } from '@/catalog/flex/rules/flex';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../rules/draft';
import { responsibleSellerOf } from '../rules/header/customer';
import type { Market } from '../rules/market';

/** What a stored order has moved in this month's budget. Sent again, it gives that back first. */
export async function fetchOrderEffect(orderId: string, sellerId: VendedorId): Promise<number> {
  return monthBalance(
    dataOrThrow(
      await supabase
        .from('flex_transaction')
        .select('transaction_type, amount')
        .eq('pedido_id', orderId)
        .eq('vendedor_id', sellerId)
        .eq('reference_month', todayKey().slice(0, 7)),
    ),
  );
}

const useOrderEffect = (orderId: string | undefined, sellerId: VendedorId | null) =>
  useQuery({
    queryKey: ['flex-saldo-mes', sellerId, 'pedido', orderId],
    reads: ['flex_transaction'],
    queryFn: () => fetchOrderEffect(orderId!, sellerId!),
    enabled: !!orderId && !!sellerId,
  });

/** The budget that the order in this draft may spend, and the rules for it. */
export function useFlexBudget(draft: OrderDraft): Market['flex'] {
  const { clientId, editedOrder } = draft;
  const { isOnline } = useOnlineStatus();
  const rules = useFlexSettings();
  const effective = useFlexEffectiveSettings().data;
  const account = useFlexAccountByCliente(clientId || null);
  // Without a network nobody tells whose account it is, but the month's movements are on the device.
  const sellerId = account.data?.vendedor_id ?? (isOnline ? null : responsibleSellerOf(draft));
  const month = useFlexSaldoMes(sellerId);
  const own = useOrderEffect(editedOrder?.id, sellerId);

  const settings = rules.data ?? null;
  const balance = toNumber(month.data ?? account.data?.current_balance) - toNumber(own.data);
  const isLoading = [rules, account, month, own].some((read) => read.isLoading);
  return useMemo(
    () => ({
      settings: settings && {
        ...settings,
        flex_generate_credit_above_base:
          effective?.generateCreditAboveBase ?? settings.flex_generate_credit_above_base ?? true,
      },
      balance,
      isLoading,
    }),
    [settings, effective, balance, isLoading],
  );
}
