import { Text } from '@mantine/core';
import type { ReactNode } from 'react';
import { useOnlineStatus } from '../connection/useOnlineStatus';

type Props = { children: ReactNode; reason?: string };

/** Greys the controls in it while there is no network. The reason stands below them, or once for a whole list. */
export function NeedsNetwork({ children, reason }: Props) {
  const { isOnline } = useOnlineStatus();
  return (
    <fieldset role="none" disabled={!isOnline} style={{ display: 'contents' }}>
      {children}
      {!isOnline && reason && (
        <Text role="status" size="sm" c="dimmed">
          {reason}
        </Text>
      )}
    </fieldset>
  );
}
