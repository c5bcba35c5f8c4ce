import { useEffect } from 'react';
import { runWhenIdle } from '@/shared/runWhenIdle';

/** Brings the PDF library along; the same promise answers every later call. */
export const orderDocuments = () => import('../data/orderDocuments');

/** Fetched while nothing else is to do, so that the first PDF need not wait for it. */
export function usePreparedOrderDocuments() {
  useEffect(() => {
    // Without a network now: the first use tries again and tells.
    runWhenIdle(() => void orderDocuments().catch(() => {}));
  }, []);
}
