/*
 * Turns salespeople into choices for a form and into names for goals, both keyed by the work
 * login.
 */
import type { Vendedor } from '@/access/data/vendedores';
import { type LoginId, workLoginOf } from '@/shared/ids';

const nameOf = ({ nome, user_id }: Vendedor) => (user_id ? nome : `${nome} · ainda sem login`);

export const sellerOptions = (people: readonly Vendedor[] = [], isOffered: (person: Vendedor) => boolean) =>
  people.filter(isOffered).map((person) => ({
    value: workLoginOf(person),
    label: `${nameOf(person)} (${person.codigo})`,
  }));

/**
 * The map is built once for many lookups. A goal whose person is not listed falls back on its own
 * `nome`.
 */
export function sellerNamer(people: readonly Vendedor[] = []) {
  const names = new Map(people.map((person) => [workLoginOf(person), nameOf(person)]));
  return ({ vendedor_id, nome }: { vendedor_id: LoginId; nome?: string | null }) =>
    names.get(vendedor_id) ?? nome ?? 'Vendedor não encontrado';
}
