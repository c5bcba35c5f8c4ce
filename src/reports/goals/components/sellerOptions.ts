import type { Vendedor } from '@/access/data/vendedores';
import type { LoginId } from '@/shared/ids';

/** Goals name the login; who has none can't get one. */
export const sellerOptions = (people: readonly Vendedor[] = [], isOffered: (person: Vendedor) => boolean) =>
  people
    .filter((person) => person.user_id !== null && isOffered(person))
    .map(({ user_id, nome, codigo }) => ({ value: user_id!, label: `${nome} (${codigo})` }));

export function sellerNamer(people: readonly Vendedor[] = []) {
  const names = new Map(people.map(({ user_id, nome }) => [user_id, nome]));
  return ({ vendedor_id, nome }: { vendedor_id: LoginId; nome?: string | null }) =>
    names.get(vendedor_id) ?? nome ?? 'Vendedor não encontrado';
}
