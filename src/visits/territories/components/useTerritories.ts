/*
 * Works out what the territory map draws: the customers with a position, their markers, the area
 * around the customers of each salesperson and the places where areas overlap. Stored records,
 * active links and pending movements are merged into one salesperson per customer, and markers and
 * areas are built from that result. The steps are a chain of memos, so a new search text redoes
 * the visible customers and what follows from them, but not the colours or the merge.
 */
import { useMemo, useRef } from 'react';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import type { MapMarker, MapShape } from '@/kit/map/mapThings';
import { type Position, positionOf } from '@/shared/geo';
import { groupBy } from '@/shared/groupBy';
import type { VendedorId } from '@/shared/ids';
import { joinFilled, textFinder } from '@/shared/text';
import type { PortfolioLink } from '../data/transfers';
import { convexHull, overlapOf } from '../rules/areas';
import type { PendingTransfer } from '../rules/movements';

const PALETTE = [
  '#8B5CF6',
  '#EF4444',
  '#F59E0B',
  '#10B981',
  '#EC4899',
  '#3B82F6',
  '#6366F1',
  '#14B8A6',
  '#F97316',
  '#84CC16',
];
const NOBODY = '#888888';

export type ChosenSeller = { id: VendedorId; codigo: string | null; nome: string };

export const sellerNameOf = ({ codigo, nome }: ChosenSeller) => joinFilled([codigo, nome], ' - ');

export type TerritoryCustomer = { cliente: Cliente; position: Position; seller: VendedorId | null };

type Given = {
  sellers: readonly ChosenSeller[];
  clientes: readonly Cliente[];
  links: readonly PortfolioLink[];
  pending: readonly PendingTransfer[];
  search: string;
};

/** The customers on the map, each with whom serves it now or after the pending movements. */
export function useTerritories({ sellers, clientes, links, pending, search }: Given) {
  // Colours go by place in the list and start over after ten: the eleventh salesperson has place
  // 10, 10 % 10 is 0, and gets '#8B5CF6' again. The keys also serve as the set of chosen
  // salespeople in the steps below.
  const colors = useMemo(
    () => new Map(sellers.map(({ id }, place) => [id, PALETTE[place % PALETTE.length]!])),
    [sellers],
  );
  // Links to salespeople outside the choice are dropped first. If several remain for one customer,
  // the last in the list wins, because a later Map entry replaces an earlier one.
  const linked = useMemo(
    () =>
      new Map(
        links
          .filter(({ vendedor_id }) => colors.has(vendedor_id))
          .map((link) => [link.cliente_id, link.vendedor_id]),
      ),
    [links, colors],
  );
  // Follows the rule of finalAssignments: for a customer in two movements the later target stays,
  // so the map shows what a save would write.
  const moving = useMemo(
    () =>
      new Map(
        pending.flatMap(({ clientIds, toSalespersonId }) => clientIds.map((id) => [id, toSalespersonId])),
      ),
    [pending],
  );
  const onMap = useMemo(
    () =>
      clientes.flatMap((cliente): TerritoryCustomer[] => {
        const position = positionOf(cliente);
        const own = cliente.vendedor_id as VendedorId | null;
        // A waiting movement is enough to keep a customer on the map, even when neither its record
        // nor a link names a chosen salesperson.
        const isShown = linked.has(cliente.id) || (own && colors.has(own)) || moving.has(cliente.id);
        if (!position || !isShown) return [];
        // A movement goes before a link and a link before the record. With A in the record, a link
        // to B and a movement to C the answer is C; without the movement it is B.
        return [{ cliente, position, seller: moving.get(cliente.id) ?? linked.get(cliente.id) ?? own }];
      }),
    [clientes, linked, colors, moving],
  );
  const find = useMemo(
    () => textFinder(onMap, ({ cliente }) => [customerNameOf(cliente), cliente.cidade]),
    [onMap],
  );
  const visible = useMemo(() => find(search), [find, search]);
  // Groups the visible customers, not all on the map, so a search also shrinks the areas that
  // useAreas draws.
  const bySeller = useMemo(() => groupBy(visible, ({ seller }) => seller), [visible]);
  return {
    colors,
    moving,
    visible,
    bySeller,
    // Grey also covers a salesperson outside the choice, such as the target of a movement who has
    // since been taken off the map.
    colorOf: (id: VendedorId | null) => (id && colors.get(id)) || NOBODY,
  };
}

type Territories = ReturnType<typeof useTerritories>;

/** A marker whose look stays is the same object, so that the map draws only what a press has changed. */
export function useMarkers(
  { visible, moving, colors }: Territories,
  selected: ReadonlySet<string>,
  isShown: boolean,
) {
  // Outlives the memo below, which builds a new array at each change. A customer that a search
  // hides keeps its entry and gets the same object back if nothing about its look has changed.
  const known = useRef(new Map<string, MapMarker>());
  return useMemo(() => {
    if (!isShown) return [];
    return visible.map(({ cliente: { id }, position, seller }) => {
      const isTicked = selected.has(id) || moving.has(id);
      const color = (seller && colors.get(seller)) || NOBODY;
      const before = known.current.get(id);
      // With no earlier marker the first comparison is already false, so the following ones never
      // read from undefined. A text is what ticked markers have and others lack, hence
      // Boolean(before.text).
      const isSame =
        before?.color === color &&
        Boolean(before.text) === isTicked &&
        before.position.latitude === position.latitude &&
        before.position.longitude === position.longitude;
      if (before && isSame) return before;
      const marker: MapMarker = isTicked
        ? { id, position, color, size: 24, borderWidth: 3, text: '✓', isAbove: true }
        : { id, position, color, size: 18 };
      known.current.set(id, marker);
      return marker;
    });
  }, [visible, moving, colors, selected, isShown]);
}

export function useAreas(
  { bySeller, colors }: Territories,
  sellers: readonly ChosenSeller[],
  shown: { areas: boolean; overlaps: boolean },
): MapShape[] {
  const hulls = useMemo(
    () =>
      sellers.flatMap((seller) => {
        const points = convexHull((bySeller.get(seller.id) ?? []).map(({ position }) => position));
        // One or two customers, or several in a straight line, leave fewer than three corners and
        // so get no area.
        return points.length >= 3 ? [{ seller, points }] : [];
      }),
    [bySeller, sellers],
  );
  // The `!` needs the same sellers here as in useTerritories, because colors has entries for those
  // alone.
  const areas = useMemo(
    () =>
      hulls.map(
        ({ seller: { id }, points }): MapShape => ({ id, points, color: colors.get(id)!, isArea: true }),
      ),
    [hulls, colors],
  );
  // Pairs each area with the ones after it: A, B and C give A-B, A-C and B-C, so no pair comes
  // twice and none meets itself.
  const overlaps = useMemo(
    () =>
      shown.overlaps
        ? hulls.flatMap((one, place) =>
            hulls.slice(place + 1).flatMap((other): MapShape[] => {
              const points = overlapOf(one.points, other.points);
              if (!points) return [];
              const look = { color: '#DC2626', width: 3, dash: '5, 5', fill: '#FEE2E2', fillOpacity: 0.6 };
              const tooltip = [
                '⚠️ Área de Sobreposição',
                sellerNameOf(one.seller),
                sellerNameOf(other.seller),
              ];
              return [{ id: `${one.seller.id}-${other.seller.id}`, points, isArea: true, tooltip, ...look }];
            }),
          )
        : [],
    [hulls, shown.overlaps],
  );
  // Overlaps do not depend on shown.areas, since both are built from the hulls. They come last in
  // the list, after the areas they belong to.
  return useMemo(() => [...(shown.areas ? areas : []), ...overlaps], [areas, overlaps, shown.areas]);
}
