import type { KeyboardCoordinateGetter } from '@dnd-kit/core';

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** An arrow takes the card into the middle of the column beside it, however far that is. */
export const toNextColumn: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
  const step = STEPS[event.code];
  const { over, droppableRects, collisionRect } = context;
  if (!step || !collisionRect) return;
  event.preventDefault();
  const columns = [...droppableRects].sort(([, a], [, b]) => a.left - b.left);
  // A key may come before the board has found out over which column the card is.
  const middle = collisionRect.left + collisionRect.width / 2;
  const here = columns.findIndex(([id, { left, right }]) =>
    over ? id === over.id : left <= middle && middle <= right,
  );
  if (here < 0) return;
  const next = columns[here + step]?.[1];
  if (!next) return;
  return { x: next.left + (next.width - collisionRect.width) / 2, y: currentCoordinates.y };
};
