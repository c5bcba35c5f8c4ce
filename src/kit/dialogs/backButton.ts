import { useEffect } from 'react';
import { useLocation, useNavigate, useNavigationType } from 'react-router';
import { currentPlace, forgetWork, isSamePlace } from './typedWork';

/** Marks the history entry that stands above a page while something lies over it. */
const OVER_PAGE = { overPage: true };
const isOverPage = () => window.history.state?.overPage === true;

const heldPage = () => (isOverPage() ? window.location.pathname : null);

/** The page that the entry being left stood above, if it was such a one. */
let pageLeft: string | null = null;

/** The uppermost dialog closes, or asks about unsaved work first, as it does for the Escape key. */
export const pressEscape = () =>
  // From where the focus is, as a real one: a dropdown hears only what happens inside it.
  void (document.activeElement ?? document.body).dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }),
  );

/**
 * Gives the device's back button something to take away other than the page. An entry that an earlier dialog left
 * behind serves again: several would each cost a press that does nothing.
 */
export function holdPage(address?: string) {
  if (isOverPage()) {
    if (address) window.history.replaceState(window.history.state, '', address);
    return;
  }
  window.history.pushState({ ...window.history.state, ...OVER_PAGE }, '', address);
  pageLeft = heldPage();
}

/** A filter writes the entry anew, on which the back button still counts. */
export function keepHold(write: () => void) {
  const held = heldPage();
  write();
  if (held === window.location.pathname)
    window.history.replaceState({ ...window.history.state, ...OVER_PAGE }, '');
}

/** Addresses by their place in the history, as far as they were opened since the app started. */
const pages: string[] = [];
const placeInHistory = (): number => window.history.state?.idx ?? 0;

/** Whether a step back leads to this page: it then keeps its filters, and no page comes up twice. */
export const isPreviousPage = (to: string) => pages[placeInHistory() - 1] === to;

let onStep: (() => void) | null = null;

/** Without closing or asking anything. */
const stepBack = () =>
  new Promise<void>((resolve) => {
    onStep = resolve;
    window.history.back();
  });

const NO_PARAMS: readonly string[] = [];

/** Two taps on the same button leave the page once, and not the one behind it as well. */
let leaving: Promise<void> | null = null;

/**
 * The way out of a page to which no step back shall lead, such as a form that was saved. Without an address it leads
 * to where the user came from. `params` of the address belong to the page, too.
 */
export function useLeavePage(params = NO_PARAMS) {
  const navigate = useNavigate();
  async function leave(to?: string) {
    forgetWork();
    const page = currentPlace();
    const isHere = () => isSamePlace(page, currentPlace(), params);
    // Dialogs and filters may have left several entries of the page.
    while (isHere() && (isOverPage() || placeInHistory() > 0)) await stepBack();
    const target = to ?? (isHere() ? '/' : undefined);
    if (target && window.location.pathname !== target) navigate(target, { replace: isHere() });
  }
  return (to?: string) => {
    leaving ??= leave(to).finally(() => {
      leaving = null;
    });
    return leaving;
  };
}

/**
 * The device's back button closes what lies over the page, not the page with it. Mounted once; `isCovered` answers
 * whether a dialog is open, `'itself'` where that dialog keeps watch over the button on its own.
 */
export function useBackButton(isCovered: () => boolean | 'itself') {
  const { key, pathname } = useLocation();
  const isStep = useNavigationType() === 'POP';
  // biome-ignore lint/correctness/useExhaustiveDependencies: every navigation adds or replaces an entry.
  useEffect(() => {
    // A step through the history is reported below, maybe after the router has drawn its page.
    if (!isStep) pageLeft = heldPage();
    pages[placeInHistory()] = pathname;
  }, [key, isStep]);

  useEffect(() => {
    const goBack = () => {
      // Several steps at once lead to another page, which takes the dialogs of this one along.
      const isFromAbove = pageLeft === window.location.pathname;
      pageLeft = heldPage();
      if (onStep) {
        onStep();
        onStep = null;
        return;
      }
      const covered = isCovered();
      if (!isFromAbove || isOverPage() || covered === 'itself') return;
      if (covered) {
        holdPage();
        pressEscape();
      } else {
        // The dialog was closed by other means; its entry shows the same page, so the step was none yet.
        window.history.back();
      }
    };
    pageLeft = heldPage();
    window.addEventListener('popstate', goBack);
    return () => window.removeEventListener('popstate', goBack);
  }, [isCovered]);
}
