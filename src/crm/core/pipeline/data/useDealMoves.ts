import { useCallback, useMemo, useState } from 'react';
import type { Deal } from '../rules/deals';
import { useMoveDeal } from './dealWrites';

type Move = { stage_id: string };
const NONE: readonly Deal[] = [];

/** Shows a move at once. A refused one goes back by itself, and the notice of the write says why. */
export function useDealMoves(deals: readonly Deal[] = NONE) {
  const [moves, setMoves] = useState<ReadonlyMap<string, Move>>(new Map());
  const { mutateAsync } = useMoveDeal();

  const shown = useMemo(
    () =>
      moves.size === 0
        ? deals
        : deals.map((deal) => {
            const move = moves.get(deal.id);
            return move ? { ...deal, ...move } : deal;
          }),
    [deals, moves],
  );

  const move = useCallback(
    (id: string, stage_id: string) => {
      const latest: Move = { stage_id };
      setMoves((before) => new Map(before).set(id, latest));
      const forget = () =>
        setMoves((before) => {
          // Moved again meanwhile: that move has an answer of its own to wait for.
          if (before.get(id) !== latest) return before;
          const rest = new Map(before);
          rest.delete(id);
          return rest;
        });
      mutateAsync({ id, stage_id }).then(forget, forget);
    },
    [mutateAsync],
  );
  return { deals: shown, move };
}
