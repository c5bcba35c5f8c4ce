/*
 * Spreads dated activities over the cells of a month grid. The list is grouped by day into a map
 * first, and renderDay then looks each cell up in it, so drawing a cell needs no search through
 * the list. A cell shows the first few titles, and a further button opens the whole day. Both
 * kinds of button are an Opening, a popover that holds one or more ActivityCards. What the user
 * does in a card goes straight to the functions the parent passed in, as nothing is saved here.
 */
import { Popover } from '@mantine/core';
import { type ReactNode, useMemo, useState } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { MonthGrid } from '@/kit/lists/MonthGrid';
import { toneClass } from '@/kit/marks/tones';
import { type DayKey, dateOfDay, dayKeyOf, formatDayOfMonth, todayKey } from '@/shared/dates';
import type { Activity } from '../data/activities';
import { activityTones } from '../rules/activities';
import { ActivityCard, type ActivityDeeds } from './ActivityCard';
import styles from './activities.module.css';

/**
 * With five activities in a day, two are drawn in the cell and the button reads "+3 mais".
 */
const SHOWN_IN_A_DAY = 2;

type Props = ActivityDeeds & { activities: readonly Activity[]; onNew: (day: DayKey) => void };

export function ActivitiesCalendar({ activities, onNew, ...deeds }: Props) {
  // The month is held as a day key, starting from today. It lives in this component, so it starts
  // over when the calendar is mounted anew.
  const [month, setMonth] = useState(todayKey());
  const byDay = useMemo(() => {
    const days = new Map<DayKey, Activity[]>();
    for (const activity of activities) {
      // Without a due date there is no cell to put it in, so it is left out of the calendar.
      if (!activity.due_date) continue;
      const day = dayKeyOf(new Date(activity.due_date));
      // Each day keeps the order of the incoming list, which therefore decides the two entries
      // that stay visible.
      days.set(day, [...(days.get(day) ?? []), activity]);
    }
    return days;
  }, [activities]);

  const renderDay = (day: DayKey) => {
    const all = byDay.get(day) ?? [];
    // Zero or negative for a day with at most two activities, hence the test for more than zero
    // before the button is drawn. The popover lists the whole day, including the two already in
    // the cell.
    const rest = all.length - SHOWN_IN_A_DAY;
    return (
      <>
        {all.slice(0, SHOWN_IN_A_DAY).map((activity) => (
          <Opening
            key={activity.id}
            className={styles.entry}
            name={activity.title}
            label={
              <span
                className={`${styles.entry} ${toneClass(activityTones[activity.type] ?? 'neutral')}`}
                data-done={activity.completed_at ? true : undefined}
              >
                <span className={styles.dot} aria-hidden />
                <span className={styles.title}>{activity.title}</span>
              </span>
            }
          >
            <ActivityCard activity={activity} {...deeds} />
          </Opening>
        ))}
        {rest > 0 && (
          <Opening className={styles.more} label={`+${rest} mais`}>
            <strong>{formatDayOfMonth(dateOfDay(day))}</strong>
            <div className={styles.several}>
              {all.map((activity) => (
                <ActivityCard key={activity.id} activity={activity} {...deeds} />
              ))}
            </div>
          </Opening>
        )}
      </>
    );
  };

  return (
    <MonthGrid
      month={month}
      onMonthChange={setMonth}
      renderDay={renderDay}
      onNew={onNew}
      newLabel="Nova atividade"
    />
  );
}

type OpeningProps = { className?: string; label: ReactNode; name?: string; children: ReactNode };

/**
 * Each Opening keeps its own opened state, so the entries of a day open independently. `name`
 * becomes both the spoken name and the tooltip; the "+n mais" button passes none and is named by
 * its own text.
 */
function Opening({ className, label, name, children }: OpeningProps) {
  const [opened, setOpened] = useState(false);
  const layer = usePopoverLayer();
  // The layer props are spread first, so the ones written after them win if the names meet.
  // onChange lets the popover close itself, for example on Escape, while the button toggles the
  // same state.
  return (
    <Popover {...layer} opened={opened} onChange={setOpened} width={280} trapFocus>
      <Popover.Target>
        <button
          type="button"
          className={className}
          aria-label={name}
          title={name}
          onClick={() => setOpened(!opened)}
        >
          {label}
        </button>
      </Popover.Target>
      <Popover.Dropdown>{children}</Popover.Dropdown>
    </Popover>
  );
}
