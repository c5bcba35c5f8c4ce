import type { KeyboardCoordinateGetter } from '@dnd-kit/core';

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** An arrow takes the card into the middle of the column beside it, however far that is. */
export const toNextColumn: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
  const step = STEPS[event.code];
  const { over, droppableRects, collisionRect } = context;
  if (!step || !collisionRect) return;
  event.preventDefault();
  const columns = [...droppableRects].sort(([, a], [, b]) => a.left - b.left);
  const here = columns.findIndex(([id]) => id === over?.id);
  const next = columns[here + step]?.[1];
  if (!next) return;
  return { x: next.left + (next.width - collisionRect.width) / 2, y: currentCoordinates.y };
};
