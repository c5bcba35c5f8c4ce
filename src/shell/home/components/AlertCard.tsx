/*
 * Draws a home-page alert as a tinted box with an icon, a title, a text and sometimes a button.
 * The caller names a type, and the looks table turns that into a colour tone and a usual icon, so
 * the card keeps no state and fetches nothing.
 */
import { Button } from '@mantine/core';
import {
  IconAlertTriangle,
  IconBulb,
  IconCircleCheck,
  IconExclamationCircle,
  type TablerIcon,
} from '@tabler/icons-react';
import { type Tone, toneClass } from '@/kit/marks/tones';
import styles from './home.module.css';

/**
 * With satisfies, each entry is checked while the literal keys survive, so a new entry here widens
 * the type prop by itself.
 */
const looks = {
  warning: { tone: 'warning', icon: IconAlertTriangle },
  danger: { tone: 'danger', icon: IconExclamationCircle },
  info: { tone: 'accent', icon: IconBulb },
  success: { tone: 'success', icon: IconCircleCheck },
} satisfies Record<string, { tone: Tone; icon: TablerIcon }>;

type Props = {
  title: string;
  description: string;
  type: keyof typeof looks;
  icon?: TablerIcon;
  actionLabel?: string;
  onAction?: () => void;
};

export function AlertCard({ title, description, type, icon, actionLabel, onAction }: Props) {
  const { tone, icon: usualIcon } = looks[type];
  // A caller's icon replaces only the picture: type 'info' with its own icon still gets the
  // 'accent' tone.
  const Icon = icon ?? usualIcon;
  return (
    <div className={`${styles.alert} ${toneClass(tone)}`}>
      <span className={styles.alertIcon}>
        <Icon size={20} stroke={1.8} aria-hidden />
      </span>
      <div>
        <h3>{title}</h3>
        <p>{description}</p>
        {actionLabel && (
          <Button variant="transparent" size="compact-sm" className={styles.alertAction} onClick={onAction}>
            {actionLabel} →
          </Button>
        )}
      </div>
    </div>
  );
}
