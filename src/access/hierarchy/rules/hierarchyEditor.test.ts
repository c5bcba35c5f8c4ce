/*
 * Tests the two pure rules behind the hierarchy editor: which people a filter leaves in the chart,
 * and what a drop means. The chart cases run on one small tree and compare outlines of names, the
 * drop cases reuse three people whose ids are made from their names.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { dropOutcome, ROOT_ZONE } from './dropOutcome';
import { filterArvore } from './teamFilter';

const person = (nome: string, cargo: string, ...subordinados: ReturnType<typeof node>[]) =>
  node(nome, cargo, subordinados);
/**
 * The code is the first two letters in capitals, so Vera gets 'VE'.
 */
function node(nome: string, cargo: string, subordinados: unknown[]): TreeNode {
  return { nome, codigo: nome.slice(0, 2).toUpperCase(), cargo, subordinados: subordinados as TreeNode[] };
}
type TreeNode = { nome: string; codigo: string; cargo: string; subordinados: TreeNode[] };

/**
 * A single chain of four, one person for each cargo, so every expected result is a shorter or
 * equal piece of the same path.
 */
const tree = [
  person(
    'Dora',
    'diretor',
    person('Gil', 'gerente', person('Caio', 'coordenador', person('Vera', 'vendedor'))),
  ),
];
/**
 * Each person becomes an array of the name followed by the outlines of the subordinates: Gil above
 * Caio gives ['Gil', ['Caio']], and somebody without people gives just the name in an array.
 */
const outlineOf = (nodes: TreeNode[]): unknown[] =>
  nodes.map(({ nome, subordinados }) => [nome, ...outlineOf(subordinados)]);

// The spaces around ' caio ' must not matter. In the last case Dora is the diretor and Caio has
// the name, but no one person meets both conditions, so nobody is kept.
test.each([
  {
    name: 'a name brings its path, not its people',
    search: ' caio ',
    cargo: 'all',
    kept: [['Dora', ['Gil', ['Caio']]]],
  },
  { name: 'a code', search: 've', cargo: 'all', kept: [['Dora', ['Gil', ['Caio', ['Vera']]]]] },
  { name: 'a position', search: '', cargo: 'gerente', kept: [['Dora', ['Gil']]] },
  { name: 'nobody', search: 'caio', cargo: 'diretor', kept: [] },
] as const)('the chart finds $name', ({ search, cargo, kept }) =>
  expect(outlineOf(filterArvore(tree, search, cargo))).toEqual(kept),
);

const [ana, bia, caio] = ['Ana', 'Bia', 'Caio'].map((nome) => ({ id: asVendedorId(nome), nome })) as [
  { id: ReturnType<typeof asVendedorId>; nome: string },
  { id: ReturnType<typeof asVendedorId>; nome: string },
  { id: ReturnType<typeof asVendedorId>; nome: string },
];

// Caio is the one being dragged in each case.
test.each([
  { name: 'beside every row', superiores: [ana], target: null, expected: { kind: 'nothing' } },
  { name: 'on themselves', superiores: [ana], target: caio.id, expected: { kind: 'nothing' } },
  {
    name: 'on the only superior',
    superiores: [ana],
    target: ana.id,
    expected: { kind: 'alreadyThere', superior: 'Ana' },
  },
  {
    name: 'on one of two superiors',
    superiores: [ana, bia],
    target: ana.id,
    expected: { kind: 'move', novoSuperiorId: ana.id, superioresAtuais: [ana.id, bia.id] },
  },
  {
    name: 'on the first level',
    superiores: [ana, bia],
    target: ROOT_ZONE,
    expected: { kind: 'toTop', superioresAtuais: [ana.id, bia.id] },
  },
] as const)('somebody let go $name', ({ superiores, target, expected }) =>
  expect(dropOutcome({ ...caio, superiores }, target)).toEqual(expected),
);
