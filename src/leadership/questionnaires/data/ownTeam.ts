/*
 * Loads the active sellers below a leader, sorted by name. The ids come from the hierarchy first
 * and the sellers are then read in chunks; the hook does this for the signed-in user, and the
 * report calls the fetch with a leader of its own.
 */
import { fetchSubordinados } from '@/access/data/hierarchy';
import { useMeuCargo } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import { compareTexts } from '@/shared/text';

export type TeamSeller = { id: VendedorId; nome: string; codigo: string };

const byName = (one: TeamSeller, other: TeamSeller) => compareTexts(one.nome, other.nome);

export async function fetchTeamSellers(leaderId: VendedorId): Promise<TeamSeller[]> {
  // Sorted afterwards and not in the query, because an order from the database would hold only
  // within one chunk.
  const sellers = await fetchInChunks(await fetchSubordinados(leaderId), async (ids) =>
    dataOrThrow(await supabase.from('vendedores').select('id, nome, codigo').in('id', ids).eq('ativo', true)),
  );
  return sellers.sort(byName);
}

/** Everybody below the signed-in leader. */
export function useOwnTeam() {
  const ownId = useMeuCargo().data?.id;
  return useQuery({
    queryKey: ['campo-vendedor-subordinados', ownId],
    reads: ['vendedores', 'hierarquia_comercial'],
    // `enabled` below holds the query back until the id is known, which is what permits the `!`.
    queryFn: () => fetchTeamSellers(ownId!),
    enabled: ownId !== undefined,
  });
}
