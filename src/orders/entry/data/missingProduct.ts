import { supabase } from '@/backend/client';
import type { OrderProduct } from '../rules/market';

/** A suggested product that isn't on the form's list; `null` when it can't be read. */
export async function fetchMissingProduct(
  productId: string,
  price: number | null | undefined,
): Promise<OrderProduct | null> {
  const { data } = await supabase.from('produtos').select('*').eq('id', productId).maybeSingle();
  return data && { ...data, preco_base: data.preco_base ?? price ?? null };
}
