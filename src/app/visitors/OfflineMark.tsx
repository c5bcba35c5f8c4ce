/*
 * Mirrors the online state of TanStack Query in a status region. The region stays mounted while
 * its text comes and goes, because screen readers announce changes inside a region they already
 * know.
 */
import { IconWifiOff } from '@tabler/icons-react';
import { onlineManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import styles from './OfflineMark.module.css';

/**
 * Defined outside the component to stay the same function; a new one per render would resubscribe
 * each time.
 */
const subscribe = (onChange: () => void) => onlineManager.subscribe(onChange);

/** Below the page, and only while there is something to tell. */
export function OfflineMark() {
  const isOnline = useSyncExternalStore(subscribe, () => onlineManager.isOnline());
  return (
    <div role="status" className={styles.place}>
      {!isOnline && (
        <span className={styles.mark}>
          <IconWifiOff size={18} aria-hidden />
          Sem conexão
        </span>
      )}
    </div>
  );
}
