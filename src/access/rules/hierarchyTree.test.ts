/*
 * Checks the tree builder and the circle test on small hand-made teams. Each tree case turns
 * people and links into nested nodes, which a helper flattens into one string, so order and
 * nesting are compared in a single assertion.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import {
  buildHierarchyTree,
  type HierarchyLink,
  type HierarchyNodeOf,
  wouldCloseCircle,
} from './hierarchyTree';

const person = (id: string, cargo = 'vendedor', ativo = true) => ({ id: asVendedorId(id), cargo, ativo });
const link = (vendedor: string, superior: string): HierarchyLink => ({
  vendedor_id: asVendedorId(vendedor),
  superior_id: asVendedorId(superior),
});

/**
 * The node type follows what person() returns, so a field added there reaches the drawn nodes
 * without a second declaration.
 */
type Node = HierarchyNodeOf<ReturnType<typeof person>>;
/** "Ana(Bia Caio)" */
const drawn = (nodes: Node[]): string =>
  nodes.map((n) => (n.subordinados.length ? `${n.id}(${drawn(n.subordinados)})` : n.id)).join(' ');

test.each([
  {
    name: 'higher cargos first, then the order of the names',
    people: [person('Ana'), person('Bia', 'gerente'), person('Caio'), person('Davi', 'estagiário')],
    links: [],
    tree: 'Bia Ana Caio Davi',
  },
  {
    name: 'whoever has two superiors stands under both',
    people: [person('Ana', 'gerente'), person('Bia', 'gerente'), person('Caio')],
    links: [link('Caio', 'Ana'), link('Caio', 'Bia')],
    tree: 'Ana(Caio) Bia(Caio)',
  },
  {
    name: 'an inactive superior hides the team below',
    people: [person('Ana', 'gerente', false), person('Caio')],
    links: [link('Caio', 'Ana')],
    tree: '',
  },
  {
    name: 'a circle below a root ends in a leaf',
    people: [person('R', 'diretor'), person('A', 'gerente'), person('B')],
    links: [link('A', 'R'), link('B', 'A'), link('A', 'B')],
    tree: 'R(A(B(A)))',
  },
])('tree: $name', ({ people, links, tree }) => expect(drawn(buildHierarchyTree(people, links))).toBe(tree));

// Ana is above Bia and Bia above Caio, so putting Ana under Caio climbs Caio, Bia, Ana and meets
// her.
test('a link that would close a circle is recognised at any level', () => {
  const links = [link('Bia', 'Ana'), link('Caio', 'Bia'), link('X', 'Y'), link('Y', 'X')];
  expect(wouldCloseCircle(link('Ana', 'Caio'), links)).toBe(true);
  expect(wouldCloseCircle(link('Ana', 'Ana'), links)).toBe(true);
  expect(wouldCloseCircle(link('Caio', 'Ana'), links)).toBe(false);
  // X and Y already stand under each other; the climb must end by itself, without Ana ever turning
  // up.
  expect(wouldCloseCircle(link('Ana', 'X'), links)).toBe(false);
});
