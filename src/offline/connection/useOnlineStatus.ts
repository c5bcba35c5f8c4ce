/*
 * Turns the monitor's state and the window's online and offline events into values for components.
 * One effect copies each published state, the other listens to the window and raises wasOffline
 * for three seconds after a reconnection. Both write isOnline, which is returned under two names.
 */
import { useEffect, useState } from 'react';
import { type ConnectionQuality, getConnectionState, subscribeConnectionState } from './monitor';

const BACK_ONLINE_MS = 3_000;

export type OnlineStatus = {
  isOnline: boolean;
  /** For a moment after the network came back. */
  wasOffline: boolean;
  signalQuality: ConnectionQuality;
  isEffectivelyOnline: boolean;
  lastLatencyMs: number | null;
};

export function useOnlineStatus(): OnlineStatus {
  // Read from the monitor so that the first render already shows its judgement; quality and
  // latency start with defaults until the subscription calls back.
  const [isOnline, setIsOnline] = useState(() => getConnectionState().isEffectivelyOnline);
  const [wasOffline, setWasOffline] = useState(false);
  const [signalQuality, setSignalQuality] = useState<ConnectionQuality>('good');
  const [lastLatencyMs, setLastLatencyMs] = useState<number | null>(null);

  useEffect(
    () =>
      subscribeConnectionState((state) => {
        setSignalQuality(state.quality);
        setLastLatencyMs(state.lastLatencyMs);
        setIsOnline(state.isEffectivelyOnline);
      }),
    [],
  );

  useEffect(() => {
    const timers: ReturnType<typeof setTimeout>[] = [];
    const handleOnline = () => {
      setIsOnline(true);
      if (!navigator.onLine) return;
      setWasOffline(true);
      timers.push(setTimeout(() => setWasOffline(false), BACK_ONLINE_MS));
    };
    const handleOffline = () => setIsOnline(false);
    window.addEventListener('online', handleOnline);
    window.addEventListener('offline', handleOffline);
    return () => {
      window.removeEventListener('online', handleOnline);
      window.removeEventListener('offline', handleOffline);
      // A pending timer would otherwise still set state after unmounting.
      timers.forEach(clearTimeout);
    };
  }, []);

  return { isOnline, wasOffline, signalQuality, isEffectivelyOnline: isOnline, lastLatencyMs };
}
