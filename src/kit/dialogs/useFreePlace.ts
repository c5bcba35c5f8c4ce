import { type RefObject, useLayoutEffect } from 'react';
import { useIsPhone } from '../page/useIsPhone';

/** Dialogs open and bars come while a notice is shown. */
const LOOK_AGAIN_MS = 300;
const STEP_PX = 12;

/**
 * The top of what stays at this point however the user scrolls: a bar, the buttons of a dialog, a short dialog itself.
 * Null where the content scrolls, and can be moved from under a notice.
 */
function heldTopAt(x: number, y: number, notices: HTMLElement): number | null {
  const hit = document.elementsFromPoint(x, y).find((element) => !notices.contains(element));
  let top: number | null = null;
  for (let node = hit ?? null; node && node !== document.body; node = node.parentElement) {
    const { position, overflowY } = getComputedStyle(node);
    const box = node.getBoundingClientRect();
    // Taller than that is what holds the bar, not the bar.
    if (box.height < window.innerHeight / 2) top = box.top;
    if (position === 'fixed' || position === 'sticky') return top;
    if (/auto|scroll/.test(overflowY) && node.scrollHeight > node.clientHeight + 1) return null;
  }
  return null;
}

/** Pixels from the bottom of the screen to the lowest place where notices cover nothing that stays. */
function freeBottom(notices: HTMLElement): number {
  const { innerHeight, innerWidth, visualViewport } = window;
  // The system's keyboard may lie over the page.
  const lowest = visualViewport ? visualViewport.offsetTop + visualViewport.height : innerHeight;
  const height = notices.offsetHeight + 8;
  let bottom = lowest;
  for (let y = bottom - 1; y > bottom - height && y > 0; y -= STEP_PX) {
    for (const part of [0.12, 0.5, 0.88]) {
      const held = heldTopAt(innerWidth * part, y, notices);
      if (held !== null && held < bottom) bottom = held;
    }
  }
  return innerHeight - (bottom > height ? bottom : lowest);
}

/** On a phone notices lie over the content, just above what is fixed below it: `--notices-bottom`. */
export function useFreePlace(notices: RefObject<HTMLElement | null>, shown: unknown) {
  const isPhone = useIsPhone();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another notice may need more room
  useLayoutEffect(() => {
    const { current } = notices;
    if (!isPhone || !current || current.offsetHeight === 0) return;
    const place = () => current.style.setProperty('--notices-bottom', `${freeBottom(current)}px`);
    place();
    const timer = setInterval(place, LOOK_AGAIN_MS);
    // The end of the page can be scrolled out from under them.
    const root = document.documentElement.style;
    root.setProperty('--corner-height', `${current.offsetHeight + 8}px`);
    return () => {
      clearInterval(timer);
      root.removeProperty('--corner-height');
    };
  }, [notices, isPhone, shown]);
}
