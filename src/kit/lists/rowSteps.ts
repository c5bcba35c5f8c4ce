import type { KeyboardCoordinateGetter } from '@dnd-kit/core';

/** While something is dragged from the keyboard, the arrows go from row to row, in the order in which they are seen. */
export const toNextRow: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.code];
  if (!step) return undefined;
  event.preventDefault();
  const rows = [...context.droppableRects]
    .map(([id, rect]) => ({ id, rect }))
    .sort((a, b) => a.rect.top - b.rect.top || a.rect.left - b.rect.left);
  const current = rows.findIndex(({ id }) => id === context.over?.id);
  const next = rows[current + step];
  return next ? { x: next.rect.left, y: next.rect.top } : currentCoordinates;
};
