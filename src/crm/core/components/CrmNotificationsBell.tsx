/*
 * Shows a bell with the number of activities that are due, and opens a list of them. One query
 * feeds both, but not with the same rows: the badge leaves out what is merely upcoming, while the
 * list shows that too. The open state lives in the bell, and following an entry or the link to all
 * of them closes the popover. Without a company the popover says that nothing is pending and does
 * not look at the query.
 */
import { ActionIcon, Popover } from '@mantine/core';
import { IconAlertCircle, IconBell, IconCalendar, IconCircleCheck, IconClock } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { countOf } from '@/shared/text';
import { useCrmNotifications } from '../data/notifications';
import { type CrmNotification, dueLabel } from '../rules/notifications';
import styles from './CrmNotificationsBell.module.css';

/**
 * Both the cut of the list and the threshold for the link below it: ten entries show no link,
 * eleven show ten and "Ver todas (11)".
 */
const LISTED = 10;
/**
 * Indexed by the status of a notification, so a new status needs its look here before an entry can
 * be drawn.
 */
const looks = {
  overdue: { icon: IconAlertCircle, tone: 'danger' },
  today: { icon: IconClock, tone: 'warning' },
  upcoming: { icon: IconCalendar, tone: 'neutral' },
};
const nothing = { icon: IconCircleCheck, title: 'Nenhuma pendência' };

export function CrmNotificationsBell() {
  const [opened, setOpened] = useState(false);
  const layer = usePopoverLayer();
  const { hasCompany } = useCrmCompany();
  const query = useCrmNotifications();
  // What is overdue or due today. With 2 overdue, 1 today and 9 upcoming the badge says 3, while
  // the link under the list says 12. Until data has arrived this is empty and the bell carries no
  // badge.
  const pending = query.data?.filter(({ status }) => status !== 'upcoming') ?? [];
  // A single overdue entry is enough to turn the badge and the pill to the late look.
  const isLate = pending.some(({ status }) => status === 'overdue');
  // The badge is hidden from screen readers, so this text goes into the label of the button as
  // well as into the pill.
  const count = countOf(pending.length, 'pendente', 'pendentes');
  const close = () => setOpened(false);
  return (
    <Popover
      {...layer}
      opened={opened}
      onChange={setOpened}
      position="bottom-end"
      width="min(22rem, calc(100vw - 1rem))"
      trapFocus
    >
      <Popover.Target>
        <ActionIcon
          onClick={() => setOpened(!opened)}
          aria-label={pending.length > 0 ? `Notificações: ${count}` : 'Notificações'}
          className={styles.bell}
        >
          <IconBell size={22} stroke={1.7} aria-hidden />
          {pending.length > 0 && (
            <span className={styles.count} data-late={isLate || undefined} aria-hidden>
              {pending.length}
            </span>
          )}
        </ActionIcon>
      </Popover.Target>
      <Popover.Dropdown p={0}>
        <div className={styles.head}>
          <h2>Notificações</h2>
          {pending.length > 0 && <StatusPill size="sm" tone={isLate ? 'danger' : 'info'} label={count} />}
        </div>
        {hasCompany ? (
          <QueryState query={query} empty={nothing} loading={<p className={styles.loading}>Carregando...</p>}>
            {(entries) => (
              <>
                {/* biome-ignore lint/a11y/noNoninteractiveTabindex: scrolls by keyboard */}
                <ul className={styles.list} aria-label="Notificações" tabIndex={0}>
                  {entries.slice(0, LISTED).map((entry) => (
                    <li key={entry.id}>
                      <Entry entry={entry} onFollow={close} />
                    </li>
                  ))}
                </ul>
                {entries.length > LISTED && (
                  <Link to="/crm/activities" onClick={close} className={styles.all}>
                    Ver todas ({entries.length})
                  </Link>
                )}
              </>
            )}
          </QueryState>
        ) : (
          <MessageCard {...nothing} />
        )}
      </Popover.Dropdown>
    </Popover>
  );
}

function Entry({ entry, onFollow }: { entry: CrmNotification; onFollow: () => void }) {
  // Renamed to a capital letter because JSX takes a lowercase tag for an HTML element.
  const { icon: Icon, tone } = looks[entry.status];
  return (
    <Link
      to={entry.link}
      onClick={onFollow}
      className={`${styles.entry} ${toneClass(tone)}`}
      data-late={entry.status === 'overdue' || undefined}
    >
      <Icon size={20} aria-hidden />
      <span className={styles.texts}>
        <strong>{entry.title}</strong>
        <small>
          {entry.description}
          {entry.due_date && <span className={styles.due}>{dueLabel(entry.due_date)}</span>}
        </small>
      </span>
    </Link>
  );
}
