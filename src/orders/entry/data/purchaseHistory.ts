/*
 * Reads a customer's past purchases from `pedido_historico` in two ways: the last quantity of
 * every product bought, and the latest sales of a single product with their unit price. Both go
 * straight to the backend, with no saved copy to fall back on, and wait until their codes are
 * known.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { toNumber } from '@/shared/toNumber';

const FRESH_MS = 5 * 60_000;

/** Product code → quantity of the last purchase. */
async function fetchPurchases(customer: string): Promise<Map<string, number>> {
  // The newest purchase has to come first, because the loop below keeps the first row of a
  // product. Rows without a date go last, so they count only for products that have no dated row;
  // the id settles ties and keeps the pages steady.
  const rows = await fetchAllPages<{ produto: string | null; quantidade: number | null }>((from, to) =>
    supabase
      .from('pedido_historico')
      .select('produto, quantidade, data, datapedido')
      .eq('cliente', customer)
      .not('produto', 'is', null)
      .neq('produto', '')
      .order('data', { ascending: false, nullsFirst: false })
      .order('datapedido', { ascending: false, nullsFirst: false })
      .order('id')
      .range(from, to),
  );
  const last = new Map<string, number>();
  // With rows A 5, B 2, A 3, the map ends as A 5 and B 2: the older purchase of A is passed over.
  for (const { produto, quantidade } of rows) {
    const code = String(produto);
    if (!last.has(code)) last.set(code, toNumber(quantidade));
  }
  return last;
}

/** What the customer bought before; read once for the marks on the lines and for the product search. */
export const useProdutosComHistorico = (customerCode: string | null | undefined, enabled = true) =>
  useQuery({
    queryKey: ['produtos-com-historico', customerCode || null],
    reads: ['pedido_historico'],
    // The assertion rests on `enabled`, which holds the query back without a customer.
    queryFn: () => fetchPurchases(customerCode!),
    enabled: enabled && !!customerCode,
    staleTime: FRESH_MS,
  });

const MOST_SALES = 50;

/** The last sales of one product to one customer. */
export const useProductSalesHistory = (
  customerCode: string | null | undefined,
  productCode: string | null | undefined,
  enabled: boolean,
) =>
  useQuery({
    queryKey: ['product-sales-history', customerCode, productCode],
    reads: ['pedido_historico'],
    queryFn: async () => {
      const rows = dataOrThrow(
        await supabase
          .from('pedido_historico')
          .select('id, data, quantidade, valortotal')
          .eq('cliente', customerCode!)
          .eq('produto', productCode!)
          .order('data', { ascending: false })
          .order('id')
          .limit(MOST_SALES),
      );
      // The history has the line's total, so the unit price is derived: 120 for 4 units gives 30.
      // A quantity of zero or less gives 0 instead of a division that means nothing.
      return rows.map((row) => {
        const quantidade = toNumber(row.quantidade);
        const precoUnitario = quantidade > 0 ? toNumber(row.valortotal) / quantidade : 0;
        return { id: row.id, data: row.data, quantidade, precoUnitario };
      });
    },
    enabled: enabled && !!customerCode && !!productCode,
  });
