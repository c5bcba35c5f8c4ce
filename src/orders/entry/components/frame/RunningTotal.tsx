import { UnstyledButton } from '@mantine/core';
import { IconAlertCircle, IconChevronRight } from '@tabler/icons-react';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { firstObstacle } from '../../rules/checks/obstacle';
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

/** Once the tab is drawn, shows the first place that is marked as holding the order back. */
const showPlace = () =>
  requestAnimationFrame(() =>
    document.querySelector('[data-obstacle]')?.scrollIntoView({ block: 'center', behavior: 'smooth' }),
  );

/** What still stops the order; a press leads to where it is mended. */
export function ObstacleHint({ draft, onShow }: { draft: OrderDraft; onShow: (tab: OrderTab) => void }) {
  const obstacle = draft.clientId && !draft.keepAsDraft ? firstObstacle(draft) : null;
  if (!obstacle) return null;
  return (
    <UnstyledButton
      className={styles.obstacle}
      onClick={() => {
        onShow(obstacle.tab);
        showPlace();
      }}
    >
      <IconAlertCircle size={16} aria-hidden />
      <span>{obstacle.text}</span>
      {draft.tab !== obstacle.tab && <IconChevronRight size={16} aria-hidden />}
    </UnstyledButton>
  );
}
