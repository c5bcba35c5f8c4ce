/*
 * Shows the number of pending actions of a customer as a small badge, with the highest priority in
 * its tooltip and in the colour of its dot. A priority without a tone of its own falls back to
 * "accent".
 */
import { Tooltip } from '@mantine/core';
import { IconBolt } from '@tabler/icons-react';
import { actionPriorityTone } from '@/customers/actions/rules/recommendedActions';
import { toneClass } from '@/kit/marks/tones';
import styles from './PendingActionsBadge.module.css';

type Props = { count: number; maxPrioridade: string; className?: string };

/** How many proposals wait for a customer; the dot tells the most urgent one. */
export function PendingActionsBadge({ count, maxPrioridade, className = '' }: Props) {
  // Nothing is drawn for zero, so callers need not check the count themselves.
  if (count === 0) return null;
  const told = `${count} ação(ões) pendente(s)`;
  return (
    <Tooltip
      position="top"
      label={
        <>
          {told}
          <br />
          Prioridade: {maxPrioridade}
        </>
      }
    >
      <span className={`${styles.badge} ${className}`} role="img" aria-label={told}>
        <IconBolt size={13} aria-hidden />
        <i className={toneClass(actionPriorityTone[maxPrioridade] ?? 'accent')} />
        {count}
      </span>
    </Tooltip>
  );
}
