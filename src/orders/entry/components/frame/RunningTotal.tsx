import { UnstyledButton } from '@mantine/core';
import { IconAlertCircle, IconChevronRight } from '@tabler/icons-react';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { firstObstacle, type Obstacle } from '../../rules/checks/obstacle';
import { orderTotals } from '../../rules/checks/totals';
import type { OrderDraft } from '../../rules/draft';
import type { OrderTab } from '../../rules/events';
import styles from './frame.module.css';

/** What the order comes to, always in sight. */
export function RunningTotal({ draft }: { draft: OrderDraft }) {
  return (
    <div className={styles.total} data-figures>
      <b>{formatMoney(orderTotals(draft).soldTotal)}</b>
      <span>{countOf(draft.items.length, 'item', 'itens')}</span>
    </div>
  );
}

/** Once the tab is drawn: the choice that is missing opens by itself, anything else comes into sight. */
const showPlace = (obstacle: Obstacle) =>
  requestAnimationFrame(() => {
    const places = [...document.querySelectorAll<HTMLElement>('[data-obstacle]')];
    const missing = places.find(({ dataset }) => obstacle.text.includes(`${dataset.obstacle}`));
    (missing ?? places[0])?.scrollIntoView({ block: 'center', behavior: missing ? 'instant' : 'smooth' });
    missing?.querySelector('button')?.click();
  });

type HintProps = { draft: OrderDraft; onShow: (tab: OrderTab) => void; onSearch: () => void };

/** What still stops the order; a press leads to where it is mended. */
export function ObstacleHint({ draft, onShow, onSearch }: HintProps) {
  const obstacle = draft.clientId && !draft.keepAsDraft ? firstObstacle(draft) : null;
  if (!obstacle) return null;
  return (
    <UnstyledButton
      className={styles.obstacle}
      onClick={() => {
        onShow(obstacle.tab);
        if (obstacle.tab === 'itens' && draft.items.length === 0) onSearch();
        else showPlace(obstacle);
      }}
    >
      <IconAlertCircle size={16} aria-hidden />
      <span>{obstacle.text}</span>
      {draft.tab !== obstacle.tab && <IconChevronRight size={16} aria-hidden />}
    </UnstyledButton>
  );
}
