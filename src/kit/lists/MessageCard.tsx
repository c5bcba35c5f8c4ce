import type { TablerIcon } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { type Tone, toneClass } from '../marks/tones';
import styles from './MessageCard.module.css';

export type MessageProps = {
  icon: TablerIcon;
  title: string;
  text?: ReactNode;
  tone?: Tone;
  /** Buttons. */
  actions?: ReactNode;
  heading?: 'h1' | 'h2';
};

/** Says why there is nothing else to see here, and what can be done: empty lists, failures, hints. */
export function MessageCard({
  icon: Icon,
  title,
  text,
  tone = 'accent',
  actions,
  heading: Title = 'h2',
}: MessageProps) {
  return (
    <div className={`${styles.message} ${toneClass(tone)}`}>
      <span className={styles.icon} aria-hidden>
        <Icon size={30} stroke={1.6} />
      </span>
      <Title className={styles.title}>{title}</Title>
      {text && <div className={styles.text}>{text}</div>}
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}

/** The same message as a whole screen: refused access, waiting for approval, page not found. */
export function MessageScreen(props: MessageProps) {
  return (
    <main className={styles.screen}>
      <MessageCard heading="h1" {...props} />
    </main>
  );
}
