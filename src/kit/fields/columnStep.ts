import type { KeyboardEvent } from 'react';

/**
 * Typing down a column: Enter and the arrows lead from a field to the button that opens the one below or above it.
 * Null for any other key; `opener` is missing at the end of the column.
 */
export function columnStep(event: KeyboardEvent, openers: string): { opener?: HTMLElement } | null {
  const isUp = event.key === 'ArrowUp';
  if (!isUp && event.key !== 'Enter' && event.key !== 'ArrowDown') return null;
  event.preventDefault();
  const field = event.currentTarget;
  const list = field.closest('[role="dialog"], main') ?? document.body;
  const all = [...list.querySelectorAll<HTMLElement>(openers)];
  const below = all.findIndex(
    (opener) => field.compareDocumentPosition(opener) & Node.DOCUMENT_POSITION_FOLLOWING,
  );
  const place = below < 0 ? all.length : below;
  return { opener: all[isUp ? place - 1 : place] };
}
