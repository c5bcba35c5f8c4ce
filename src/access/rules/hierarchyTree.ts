import type { VendedorId } from '@/shared/ids';
import { cargoRank } from './cargos';

type Person = { id: VendedorId; cargo: string | null; ativo: boolean | null };
export type HierarchyLink = { vendedor_id: VendedorId; superior_id: VendedorId };

export type HierarchyNodeOf<P> = P & { subordinados: HierarchyNodeOf<P>[]; superiores: P[] };

const byRank = (a: { cargo: string | null }, b: { cargo: string | null }) =>
  cargoRank(a.cargo) - cargoRank(b.cargo);

function groupLinks(links: readonly HierarchyLink[], by: keyof HierarchyLink, take: keyof HierarchyLink) {
  const groups = new Map<VendedorId, VendedorId[]>();
  for (const link of links) {
    const group = groups.get(link[by]);
    if (group) group.push(link[take]);
    else groups.set(link[by], [link[take]]);
  }
  return groups;
}

/** The sales team from the top down. Whoever has several superiors stands under each of them. */
export function buildHierarchyTree<P extends Person>(
  people: readonly P[],
  activeLinks: readonly HierarchyLink[],
): HierarchyNodeOf<P>[] {
  const personById = new Map(people.map((person) => [person.id, person]));
  const subordinatesOf = groupLinks(activeLinks, 'superior_id', 'vendedor_id');
  const superiorsOf = groupLinks(activeLinks, 'vendedor_id', 'superior_id');
  const placeOf = new Map(people.map((person, place) => [person.id, place]));
  /** In the order of the list of people, not in that in which the links were made. */
  const lookUp = (ids: VendedorId[] = []) =>
    ids
      .map((id) => personById.get(id))
      .filter((person) => person !== undefined)
      .sort((a, b) => placeOf.get(a.id)! - placeOf.get(b.id)!);

  function nodeOf(person: P, path: readonly VendedorId[]): HierarchyNodeOf<P> {
    // Stored links may run in a circle; the branch ends where a person would meet themselves again.
    if (path.includes(person.id)) return { ...person, subordinados: [], superiores: [] };
    const below = [...path, person.id];
    return {
      ...person,
      subordinados: lookUp(subordinatesOf.get(person.id))
        .filter((subordinate) => subordinate.ativo)
        .sort(byRank)
        .map((subordinate) => nodeOf(subordinate, below)),
      superiores: lookUp(superiorsOf.get(person.id)),
    };
  }

  return people
    .filter((person) => person.ativo && !superiorsOf.has(person.id))
    .sort(byRank)
    .map((root) => nodeOf(root, []));
}

/** True when the new superior already answers to this person, at any level: both would vanish from the tree. */
export function wouldCloseCircle(
  { vendedor_id, superior_id }: HierarchyLink,
  activeLinks: readonly HierarchyLink[],
): boolean {
  const superiorsOf = groupLinks(activeLinks, 'vendedor_id', 'superior_id');
  const seen = new Set<VendedorId>();
  const toVisit = [superior_id];
  for (let id = toVisit.pop(); id !== undefined; id = toVisit.pop()) {
    if (id === vendedor_id) return true;
    if (seen.has(id)) continue;
    seen.add(id);
    toVisit.push(...(superiorsOf.get(id) ?? []));
  }
  return false;
}
