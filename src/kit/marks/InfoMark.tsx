import { Tooltip } from '@mantine/core';
import { IconInfoCircle } from '@tabler/icons-react';
import styles from './InfoMark.module.css';

/** Explains the word before it, when pointed at or tapped. */
export const InfoMark = ({ text }: { text: string }) => (
  <Tooltip
    label={text}
    multiline
    maw={Math.min(360, 250 + text.length / 4)}
    className={styles.text}
    events={{ hover: true, focus: true, touch: true }}
  >
    <IconInfoCircle size={15} className={styles.mark} role="img" aria-label={text} />
  </Tooltip>
);
