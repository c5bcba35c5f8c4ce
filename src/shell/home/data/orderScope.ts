import { fetchTeamIds } from '@/access/data/hierarchy';
import { dataOrThrow, supabase } from '@/backend/client';
import type { LoginId, VendedorId } from '@/shared/ids';

export type EffectiveVendedor = { id: VendedorId; cargo: string | null };

export async function fetchVendedorOf(userId: LoginId): Promise<EffectiveVendedor | null> {
  const answer = await supabase.from('vendedores').select('id, cargo').eq('user_id', userId).maybeSingle();
  return dataOrThrow(answer) as EffectiveVendedor | null;
}

/** Whose orders and customers a person sees: `null` is everybody's, an empty list nobody's. */
export async function fetchOrderScope(userId: LoginId, seesAll: boolean): Promise<VendedorId[] | null> {
  if (seesAll) return null;
  const vendedor = await fetchVendedorOf(userId);
  return vendedor ? fetchTeamIds(vendedor) : [];
}
