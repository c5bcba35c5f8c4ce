/*
 * Checks hulls, overlaps and the reduction of pending movements on small hand-made cases. Corners
 * are compared without regard to their order, so the tests do not fix where a shape starts.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { convexHull, overlapOf } from './areas';
import { destinationsOf, historyOf, type PendingTransfer } from './movements';

const points = (...pairs: [number, number][]) =>
  pairs.map(([latitude, longitude]) => ({ latitude, longitude }));
/**
 * The corners go round the square, latitude first: square(0, 4) is [0, 0], [0, 4], [4, 4], [4, 0].
 */
const square = (from: number, to: number) => points([from, from], [from, to], [to, to], [to, from]);

test('an area has its outermost customers as corners, however many share a place or lie inside', () => {
  // Every corner stands here twice, [2, 2] and [1, 3] lie inside, and [0, 2] lies on an edge; none
  // of them may add a corner.
  const hull = convexHull([...square(0, 4), ...square(0, 4), ...points([2, 2], [0, 2], [1, 3])]);
  expect(hull).toHaveLength(4);
  expect(hull).toEqual(expect.arrayContaining(square(0, 4)));
  // On a straight line each new point removes the one before it, which leaves [0, 0] and [3, 3],
  // too few for an area.
  expect(convexHull(points([0, 0], [1, 1], [2, 2], [3, 3])).length).toBeLessThan(3);
});

// The touching pair shares the edge at longitude 4, which has no size, so it counts as no overlap.
test.each([
  { name: 'two corners cross', other: square(3, 6), shared: square(3, 4) },
  { name: 'one lies in the other', other: square(1, 2), shared: square(1, 2) },
  { name: 'they touch along an edge', other: points([0, 4], [0, 8], [4, 8], [4, 4]), shared: null },
  { name: 'they are apart', other: square(5, 6), shared: null },
])('overlap of two areas: $name', ({ other, shared }) => {
  const found = overlapOf(convexHull(square(0, 4)), convexHull(other));
  if (!shared) return expect(found).toBeNull();
  expect(found).toHaveLength(shared.length);
  expect(found).toEqual(expect.arrayContaining(shared));
});

test('a customer in two movements goes to the later one, and an undo brings back the first salesperson', () => {
  const [ana, rui, eva] = ['ana', 'rui', 'eva'].map(asVendedorId) as [never, never, never];
  const movement = (clientIds: string[], toSalespersonId: never, shown: never): PendingTransfer => ({
    id: 'm',
    clientIds,
    toSalespersonId,
    originals: new Map(
      clientIds.map((id) => [id, { shown, service: { vendedor_id: ana, vinculos: [ana, eva] } }]),
    ),
  });
  // Customer 2 is in both movements. The second one says rui was shown, yet ana from the first has
  // to survive.
  const pending = [movement(['1', '2'], rui, ana), movement(['2', '3'], eva, rui)];
  expect(destinationsOf(pending).map(({ cliente_id, vendedor_id }) => [cliente_id, vendedor_id])).toEqual([
    ['1', rui],
    ['2', eva],
    ['3', eva],
  ]);
  // Groups arise in the order rui, eva and are then reversed. Eva's entry comes from ana through
  // customer 2 and from rui through customer 3.
  const [latest, first] = historyOf(pending, () => 'h');
  expect(first).toMatchObject({ toSalespersonId: rui, from: [ana] });
  expect(latest).toMatchObject({ toSalespersonId: eva, from: [ana, rui] });
  expect(latest!.before[0]).toEqual({ cliente_id: '2', vendedor_id: ana, vinculos: [ana, eva] });
});
