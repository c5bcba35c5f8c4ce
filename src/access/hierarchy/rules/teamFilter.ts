/*
 * Filters the hierarchy tree by text and cargo. A person must pass both conditions at once, and
 * filterArvore applies that test from the leaves upwards.
 */
import { matchesSearch } from '@/shared/text';
import type { CargoFilter } from './cargoLook';

type Person = { nome: string; codigo: string; cargo: string | null };

export const matchesPerson = ({ nome, codigo, cargo }: Person, search: string, filter: CargoFilter) =>
  (filter === 'all' || cargo === filter) && matchesSearch([nome, codigo], search);

type Node = Person & { subordinados: Node[] };

/** Who matches, with the path above them; a match doesn't bring its own people along. */
export function filterArvore<Tree extends Node>(
  tree: readonly Tree[],
  search: string,
  filter: CargoFilter,
): Tree[] {
  // A search of spaces counts as none, and the caller still gets a new array.
  if (!search.trim() && filter === 'all') return [...tree];
  const keep = (nodes: readonly Node[]): Node[] =>
    nodes.flatMap((node) => {
      // Subordinates are filtered first, because one kept below is enough to keep this person. A
      // gerente who matches alone stays with an empty list.
      const subordinados = keep(node.subordinados);
      return subordinados.length > 0 || matchesPerson(node, search, filter)
        ? [{ ...node, subordinados }]
        : [];
    });
  return keep(tree) as Tree[];
}
