/*
 * Builds the sorted list of users who can be picked for a simulation, by joining member ids with
 * their profiles and salesperson records. The ids lead: a record without a listed id is ignored,
 * and an id without records still yields a candidate.
 */
import { compareTexts } from '@/shared/text';

export type SimulationCandidate = {
  userId: string;
  nome: string;
  email: string | null;
  vendedorCodigo: string | null;
  cargo: string | null;
  ativo: boolean;
};

type Profile = { id: string; nome: string | null; email: string | null; ativo: boolean | null };
type Vendedor = { user_id: string | null; codigo: string | null; cargo: string | null; nome: string | null };

/** The active members of a company by name, with what is known of each. */
export function candidatesOf(
  userIds: readonly string[],
  profiles: readonly Profile[],
  vendedores: readonly Vendedor[],
): SimulationCandidate[] {
  const profileOf = new Map(profiles.map((profile) => [profile.id, profile]));
  // Rows without a user share the key null, which no member id matches. If a user has two rows,
  // the later one wins.
  const vendedorOf = new Map(vendedores.map((vendedor) => [vendedor.user_id, vendedor]));
  return userIds
    .map((userId) => {
      const profile = profileOf.get(userId);
      const vendedor = vendedorOf.get(userId);
      // An empty name falls through to the next source, as a missing one does. Only an explicit
      // false makes somebody inactive; a missing profile or a null counts as active.
      return {
        userId,
        nome: profile?.nome || vendedor?.nome || profile?.email || 'Usuário sem nome',
        email: profile?.email ?? null,
        vendedorCodigo: vendedor?.codigo ?? null,
        cargo: vendedor?.cargo ?? null,
        ativo: profile?.ativo !== false,
      };
    })
    .filter(({ ativo }) => ativo)
    .sort((a, b) => compareTexts(a.nome, b.nome));
}
