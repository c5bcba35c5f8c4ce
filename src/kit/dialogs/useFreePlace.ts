import { type RefObject, useLayoutEffect } from 'react';
import { useIsPhone } from '../page/useIsPhone';

/** Dialogs open and bars come while a notice is shown. */
const LOOK_AGAIN_MS = 300;
const STEP_PX = 12;
const GAP_PX = 12;
const LEAST_WIDTH_PX = 240;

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
  const { innerHeight, visualViewport } = window;
  const { left, right } = notices.getBoundingClientRect();
  // The system's keyboard may lie over the page.
  const lowest = visualViewport ? visualViewport.offsetTop + visualViewport.height : innerHeight;
  const height = notices.offsetHeight + GAP_PX;
  let bottom = lowest;
  /** Of what stands lowest, such as the buttons of a dialog. */
  let firstTop = lowest;
  for (let y = bottom - 1; y > bottom - height && y > 0; y -= STEP_PX) {
    for (const x of [left + 24, (left + right) / 2, right - 24]) {
      const held = heldTopAt(x, y, notices);
      if (held !== null && held < bottom) bottom = held;
      if (firstTop === lowest) firstTop = bottom;
    }
  }
  // A dialog that just fits the screen has no free place: better on its text than on its buttons.
  return innerHeight - (bottom > height ? bottom : firstTop);
}

/** The narrower side of the widest dialog, or null where none is open. */
function roomBesideDialogs(): number | null {
  const dialogs = [...document.querySelectorAll<HTMLElement>('.mantine-Modal-content')];
  if (dialogs.length === 0) return null;
  return (window.innerWidth - Math.max(...dialogs.map((dialog) => dialog.offsetWidth))) / 2 - 2 * GAP_PX;
}

/** Keeps notices off the buttons that stay in their place: `data-place` tells where they stand meanwhile. */
export function useFreePlace(notices: RefObject<HTMLElement | null>, shown: unknown) {
  const isPhone = useIsPhone();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another notice may need more room
  useLayoutEffect(() => {
    const { current } = notices;
    // Its empty sections still have a gap between them.
    if (!current?.textContent) return;
    let before = '';
    const place = () => {
      const room = isPhone ? 0 : roomBesideDialogs();
      const isLow = room !== null && room < LEAST_WIDTH_PX;
      const pixels = isLow ? freeBottom(current) : room;
      // Written anew, even the same place would have the browser lay out the page again.
      const now = `${isLow} ${pixels}`;
      if (now === before) return;
      before = now;
      if (room === null) {
        delete current.dataset.place;
        return;
      }
      current.dataset.place = isLow ? 'low' : 'beside';
      current.style.setProperty(isLow ? '--notices-bottom' : '--room-beside', `${pixels}px`);
    };
    place();
    const timer = setInterval(place, LOOK_AGAIN_MS);
    // The end of a phone's page can be scrolled out from under them.
    const root = document.documentElement.style;
    if (isPhone) root.setProperty('--corner-height', `${current.offsetHeight + GAP_PX}px`);
    return () => {
      clearInterval(timer);
      root.removeProperty('--corner-height');
    };
  }, [notices, isPhone, shown]);
}
