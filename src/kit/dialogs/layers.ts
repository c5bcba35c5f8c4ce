import { useCallback, useEffect, useRef } from 'react';

/** What stands over the page, the uppermost last. */
const layers: symbol[] = [];

/**
 * One press of Escape reaches every open dialog. Each asks here whether it is the uppermost, so that a question
 * over a form does not take the form along.
 */
export function openLayer() {
  const layer = Symbol('layer');
  layers.push(layer);
  return {
    isTop: () => layers.at(-1) === layer,
    // Later, when the key press that closed it has passed the dialogs below.
    close: () => void setTimeout(() => layers.splice(layers.indexOf(layer), 1)),
  };
}

/** Answers whether a dialog is the uppermost one right now. */
export function useLayer(opened: boolean): () => boolean {
  const layer = useRef<ReturnType<typeof openLayer> | null>(null);
  useEffect(() => {
    if (!opened) return;
    const opening = openLayer();
    layer.current = opening;
    return opening.close;
  }, [opened]);
  return useCallback(() => layer.current?.isTop() ?? true, []);
}
