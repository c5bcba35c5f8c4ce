import { useEffect, useEffectEvent, useState } from 'react';
import type { QueryLike } from '@/shared/queryLike';

const LONGEST_WAIT_MS = 3_000;

/**
 * For a form that begins from what is stored: its query without data until that was read anew, since somebody else may
 * have changed it in the meantime. A silent or missing line leaves the copy. Once there, the data stays through
 * every later read, and with it the form. `isOpen` is false while there is nothing to edit.
 */
export function useFreshStart<Data, Query extends QueryLike<Data>>(
  query: Query & QueryLike<Data>,
  isOpen = true,
) {
  const [openedAt, setOpenedAt] = useState<number | null>(null);
  const [begun, setBegun] = useState<{ data: Data } | null>(null);
  const [isLate, setIsLate] = useState(false);
  if (isOpen !== (openedAt !== null)) {
    setOpenedAt(isOpen ? Date.now() : null);
    setBegun(null);
    setIsLate(false);
  }

  const readAnew = useEffectEvent(() => Promise.resolve(query.refetch({ cancelRefetch: false })));
  useEffect(() => {
    if (!isOpen) return;
    let isGone = false;
    const stopWaiting = () => {
      if (!isGone) setIsLate(true);
    };
    const timer = setTimeout(stopWaiting, LONGEST_WAIT_MS);
    readAnew().then(stopWaiting, stopWaiting);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [isOpen]);

  const { data } = query;
  const isFresh = openedAt !== null && query.dataUpdatedAt >= openedAt;
  if (!begun && data !== undefined && (isFresh || isLate || query.fetchStatus === 'paused')) {
    setBegun({ data });
  }
  // Deleted elsewhere in the meantime: what was typed stays on the screen.
  return { ...query, data: begun ? (data ?? begun.data) : undefined };
}
