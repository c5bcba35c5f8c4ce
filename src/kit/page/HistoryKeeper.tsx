import { useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { useBackButton } from '../dialogs/backButton';
import { isPageCovered } from '../dialogs/layers';

/** A page opens at its top; a step back leads to the place that was left, which the browser knows. */
function useOpenAtTop() {
  const { pathname } = useLocation();
  const isStep = useNavigationType() === 'POP';
  // biome-ignore lint/correctness/useExhaustiveDependencies: filters change the address of the same page.
  useLayoutEffect(() => {
    if (!isStep) window.scrollTo(0, 0);
  }, [pathname]);
}

/** Inside the router, and without making the pages follow each step in the history. */
export function HistoryKeeper() {
  useBackButton(isPageCovered);
  useOpenAtTop();
  return null;
}
