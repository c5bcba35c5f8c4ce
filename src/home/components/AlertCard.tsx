/*
 * Draws one alert with an icon, a title, a description and, if labelled, a button. The alert's
 * type picks tone and icon from one table, and the chip and the frame share that tone.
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
import styles from './AlertCard.module.css';
import { IconChip } from './IconChip';

/**
 * satisfies checks each entry but keeps the four keys literal, so Props accepts just these types.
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
  /**
   * Without a label no button is drawn, even if onAction is given.
   */
  actionLabel?: string;
  onAction?: () => void;
};

export function AlertCard({ title, description, type, icon, actionLabel, onAction }: Props) {
  // A caller's icon replaces the usual one, while the tone still follows the type.
  const { tone, icon: usualIcon } = looks[type];
  return (
    <div className={`${styles.alert} ${toneClass(tone)}`}>
      <IconChip icon={icon ?? usualIcon} tone={tone} />
      <div className={styles.text}>
        <div>
          <h3>{title}</h3>
          <p>{description}</p>
        </div>
        {actionLabel && (
          <Button variant="transparent" size="compact-sm" className={styles.action} onClick={onAction}>
            {actionLabel} →
          </Button>
        )}
      </div>
    </div>
  );
}
