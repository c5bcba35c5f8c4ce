import { useEffect, useRef } from 'react';
import { holdPage } from '@/kit/dialogs/backButton';

const HASH = '#pedido';

/** Gives the open form a history entry, without the events that an assigned hash would raise. */
const holdForm = () => {
  const { pathname, search } = window.location;
  holdPage(`${pathname}${search}${HASH}`);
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
    const { hash, pathname: page } = window.location;
    const hashBefore = hash === HASH ? '' : hash;
    holdForm();
    const goBack = () => {
      // Several steps at once lead to another page, and the form goes with its own; what was typed is kept.
      if (window.location.pathname !== page) return;
      if (leave.current()) holdForm();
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
