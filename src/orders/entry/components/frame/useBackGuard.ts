import { useEffect, useRef } from 'react';
import { addEntryOverPage } from '@/kit/dialogs/backButton';

const HASH = '#pedido';

/** Adds a history entry for the open form, without the events that an assigned hash would raise. */
const addEntry = () => {
  const { pathname, search } = window.location;
  addEntryOverPage(`${pathname}${search}${HASH}`);
};

/**
 * The device's back button leaves the order form instead of the page under it. `onBack` answers whether the form
 * stays open, as it does while it asks about unsaved work.
 */
export function useBackGuard(onBack: () => boolean) {
  const leave = useRef(onBack);
  useEffect(() => {
    leave.current = onBack;
  });

  useEffect(() => {
    const hashBefore = window.location.hash === HASH ? '' : window.location.hash;
    addEntry();
    const goBack = () => {
      if (leave.current()) addEntry();
    };
    const followHash = () => {
      if (window.location.hash !== HASH) goBack();
    };
    window.addEventListener('popstate', goBack);
    window.addEventListener('hashchange', followHash);
    return () => {
      window.removeEventListener('popstate', goBack);
      window.removeEventListener('hashchange', followHash);
      if (window.location.hash !== HASH) return;
      const { pathname, search } = window.location;
      window.history.replaceState(window.history.state, '', `${pathname}${search}${hashBefore}`);
    };
  }, []);
}
