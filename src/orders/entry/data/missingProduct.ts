import { dataOrThrow, supabase } from '@/backend/client';
import type { OrderProduct } from '../rules/market';

/** A suggested product that isn't on the form's list; `null` when there is none. */
export async function fetchMissingProduct(
  productId: string,
  price: number | null | undefined,
): Promise<OrderProduct | null> {
  const [data] = dataOrThrow(await supabase.from('produtos').select('*').eq('id', productId));
  return data ? { ...data, preco_base: data.preco_base ?? price ?? null } : null;
}
