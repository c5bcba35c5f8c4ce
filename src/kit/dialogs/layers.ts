import { useCallback, useEffect, useRef, useState } from 'react';
import { holdPage } from './backButton';

type LayerOptions = {
  /** It adds and watches history entries of its own. */
  watchesBackButton?: boolean;
};

/** What stands over the page, the uppermost last. */
const layers: LayerOptions[] = [];

export const isPageCovered = () =>
  layers.some(({ watchesBackButton }) => watchesBackButton) ? 'itself' : layers.length > 0;

/**
 * One press of Escape reaches every open dialog. Each asks here whether it is the uppermost, so that a question
 * over a form does not take the form along.
 */
export function openLayer(options: LayerOptions = {}) {
  const layer = { ...options };
  layers.push(layer);
  if (isPageCovered() !== 'itself') holdPage();
  return {
    isTop: () => layers.at(-1) === layer,
    // Later, when the key press that closed it has passed the dialogs below.
    close: () => void setTimeout(() => layers.splice(layers.indexOf(layer), 1)),
  };
}

/** After the library has given the focus back by itself, which it does only for a dialog that stays mounted. */
const FOCUS_RETURNS_MS = 30;

/** Whoever works by keyboard goes on where the dialog interrupted, not at the top of the page under it. */
function returnFocusTo(before: Element | null) {
  setTimeout(() => {
    if (document.activeElement && document.activeElement !== document.body) return;
    // Where another dialog stood under it, the focus stays in that one.
    const below = [...document.querySelectorAll('[aria-modal="true"]')].at(-1) ?? document.body;
    const target =
      before !== below && below.contains(before) ? before : below.querySelector('[data-autofocus]');
    if (target instanceof HTMLElement) target.focus({ preventScroll: true });
  }, FOCUS_RETURNS_MS);
}

/** Answers whether a dialog is the uppermost one right now, and gives the focus back when it goes. */
export function useLayer(opened: boolean, { watchesBackButton }: LayerOptions = {}): () => boolean {
  const layer = useRef<ReturnType<typeof openLayer> | null>(null);
  useEffect(() => {
    if (!opened) return;
    const opening = openLayer({ watchesBackButton });
    layer.current = opening;
    const before = document.activeElement;
    return () => {
      opening.close();
      returnFocusTo(before);
    };
  }, [opened, watchesBackButton]);
  return useCallback(() => layer.current?.isTop() ?? true, []);
}

/** For a library field that opens its dropdown by itself: `popoverProps` with which the back button closes it. */
export function usePopoverLayer() {
  const [opened, setOpened] = useState(false);
  useLayer(opened);
  return { onOpen: () => setOpened(true), onClose: () => setOpened(false) };
}
