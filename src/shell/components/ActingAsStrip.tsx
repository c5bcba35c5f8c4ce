/*
 * Draws a status strip around the content it is given and ends it with a button for leaving. The
 * click asks `mayLeave` first, so `onLeave` runs only after a yes and need not ask that again.
 */
import { Button } from '@mantine/core';
import { IconX } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { mayLeave } from '@/kit/dialogs/mayLeave';
import styles from './ActingAsStrip.module.css';

type Props = { children: ReactNode; leaveLabel: string; onLeave: () => void };

/** In whose place the user works, with the way back. */
export const ActingAsStrip = ({ children, leaveLabel, onLeave }: Props) => (
  <div className={styles.strip} role="status">
    {children}
    <Button
      size="compact-sm"
      variant="subtle"
      color="yellow"
      leftSection={<IconX size={15} aria-hidden />}
      onClick={async () => {
        if (await mayLeave()) onLeave();
      }}
    >
      {leaveLabel}
    </Button>
  </div>
);
