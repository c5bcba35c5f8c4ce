/*
 * Makes the monitor's published state available to React components, together with the two
 * functions that act on it.
 */
import { useEffect, useState } from 'react';
import {
  type ConnectionState,
  recheckConnection,
  setConnectionOverride,
  subscribeConnectionState,
} from './monitor';

const BEFORE_THE_FIRST_NEWS: ConnectionState = {
  quality: 'good',
  isEffectivelyOnline: true,
  lastLatencyMs: null,
  lastCheckAt: null,
  consecutivePoor: 0,
  consecutiveGood: 0,
  consecutiveUnreachable: 0,
  windowFailures: 0,
  windowSamples: 0,
  manualOverride: null,
};

/** The connection monitor's judgement, and the user's means to influence it. */
export function useConnectionQuality() {
  const [state, setState] = useState(BEFORE_THE_FIRST_NEWS);
  // Subscribing calls setState at once, so the defaults above last only until this effect has run;
  // the returned function unsubscribes on unmount.
  useEffect(() => subscribeConnectionState(setState), []);
  return { ...state, recheck: recheckConnection, setManualOverride: setConnectionOverride };
}
