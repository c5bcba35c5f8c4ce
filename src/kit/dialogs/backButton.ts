import { useEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';

/** Marks the history entry that stands above a page while something lies over it. */
const OVER_PAGE = { overPage: true };
const isOverPage = () => window.history.state?.overPage === true;

/** Whether the entry that is being left was such a one. */
let wasOverPage = false;

/** The uppermost dialog closes, or asks about unsaved work first, as it does for the Escape key. */
export const pressEscape = () =>
  void document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));

/** Gives the device's back button something to take away other than the page. */
export function addEntryOverPage(address?: string) {
  window.history.pushState({ ...window.history.state, ...OVER_PAGE }, '', address);
  wasOverPage = true;
}

/** The same, unless an earlier dialog left its entry behind, which then serves again. */
export const holdPage = () => {
  if (!isOverPage()) addEntryOverPage();
};

/**
 * The device's back button closes what lies over the page, not the page with it. Mounted once; `isCovered` answers
 * whether a dialog is open, `'itself'` where that dialog keeps watch over the button on its own.
 */
export function useBackButton(isCovered: () => boolean | 'itself') {
  const { key } = useLocation();
  const isStep = useNavigationType() === 'POP';
  // biome-ignore lint/correctness/useExhaustiveDependencies: every navigation adds or replaces an entry.
  useEffect(() => {
    // A step through the history is reported below, maybe after the router has drawn its page.
    if (!isStep) wasOverPage = isOverPage();
  }, [key, isStep]);

  useEffect(() => {
    const goBack = () => {
      const left = wasOverPage;
      wasOverPage = isOverPage();
      const covered = isCovered();
      if (!left || wasOverPage || covered === 'itself') return;
      if (covered) {
        holdPage();
        pressEscape();
      } else {
        // The dialog was closed by other means; its entry shows the same page, so the step was none yet.
        window.history.back();
      }
    };
    wasOverPage = isOverPage();
    window.addEventListener('popstate', goBack);
    return () => window.removeEventListener('popstate', goBack);
  }, [isCovered]);
}
