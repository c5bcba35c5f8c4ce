/*
 * Finds the price table of an order under edit when the offered list no longer has it, by reading
 * that single table from the backend. In other cases it returns null and asks for nothing.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { OrderDraft } from '../rules/draft';
import type { OrderTable } from '../rules/market';

/** The table of the edited order, once the office has taken it off the form's list. */
export function useRetiredTable(
  { editedOrder }: OrderDraft,
  offered: readonly OrderTable[] | undefined,
): OrderTable | null {
  const tableId = editedOrder?.priceTableId;
  // While the list is still loading, nothing counts as retired.
  const isRetired = !!tableId && !!offered && !offered.some(({ id }) => id === tableId);
  const { data } = useQuery({
    queryKey: ['tabela-do-pedido', tableId],
    reads: ['tabelas_preco'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('tabelas_preco')
          .select('id, codigo, nome, percentual_ajuste')
          .eq('id', tableId!)
          .single(),
      ),
    enabled: isRetired,
  });
  // A disabled query can still return cached data, so the condition is checked again here.
  return isRetired ? (data ?? null) : null;
}
