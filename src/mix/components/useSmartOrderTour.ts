/*
 * Keeps whether the tour is open and whether this device has completed it; opening is left to the
 * caller.
 */
import { useState } from 'react';
import { kvGet } from '@/offline/store/keyValue';

export const TOUR_KEY = 'smart-order-tour-completed';

/** Shown once on a device, and again when asked for. */
export function useSmartOrderTour() {
  const [showTour, setShowTour] = useState(false);
  const [tourCompleted, setTourCompleted] = useState(() => kvGet(TOUR_KEY) === 'true');
  return {
    showTour,
    tourCompleted,
    startTour: () => setShowTour(true),
    // Changes state only; the tour dialog writes TOUR_KEY before it reports completion.
    markCompleted: () => {
      setTourCompleted(true);
      setShowTour(false);
    },
    setShowTour,
  };
}
