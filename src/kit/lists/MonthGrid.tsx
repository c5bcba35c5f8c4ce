import { ActionIcon } from '@mantine/core';
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { addDays, type DayKey, dateOfDay, formatLongDay, metasMonthNames, todayKey } from '@/shared/dates';
import styles from './MonthGrid.module.css';

type Props = {
  /** Any day of the month that is shown. */
  month: DayKey;
  onMonthChange: (firstDay: DayKey) => void;
  renderDay: (day: DayKey) => ReactNode;
  /** By a double click on a day, or a tap on its number. */
  onNew?: (day: DayKey) => void;
  newLabel?: string;
};

const WEEKDAYS = ['Dom', 'Seg', 'Ter', 'Qua', 'Qui', 'Sex', 'Sáb'];

/** Whole weeks from Sunday on, so that each day of the month has its place. */
export function weeksOfMonth(month: DayKey): DayKey[][] {
  const first = `${month.slice(0, 8)}01`;
  const start = addDays(first, -dateOfDay(first).getDay());
  const weeks: DayKey[][] = [];
  for (let day = start; day.slice(0, 7) <= first.slice(0, 7); day = addDays(day, 7)) {
    weeks.push(Array.from({ length: 7 }, (_, n) => addDays(day, n)));
  }
  return weeks;
}

const monthBeside = (month: DayKey, steps: 1 | -1) =>
  `${addDays(`${month.slice(0, 8)}01`, steps === 1 ? 31 : -1).slice(0, 8)}01`;

/** A month at a glance, with what each day holds. */
export function MonthGrid({ month, onMonthChange, renderDay, onNew, newLabel = 'Adicionar' }: Props) {
  const name = metasMonthNames[dateOfDay(month).getMonth()];
  return (
    <div>
      <div className={styles.head}>
        <ActionIcon aria-label="Mês anterior" onClick={() => onMonthChange(monthBeside(month, -1))}>
          <IconChevronLeft size={20} aria-hidden />
        </ActionIcon>
        <h2 aria-live="polite">{`${name} ${month.slice(0, 4)}`}</h2>
        <ActionIcon aria-label="Próximo mês" onClick={() => onMonthChange(monthBeside(month, 1))}>
          <IconChevronRight size={20} aria-hidden />
        </ActionIcon>
      </div>
      <table className={styles.grid}>
        <thead>
          <tr>
            {WEEKDAYS.map((weekday) => (
              <th key={weekday} scope="col">
                {weekday}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeksOfMonth(month).map((week) => (
            <tr key={week[0]}>
              {week.map((day) => (
                <td
                  key={day}
                  data-outside={day.slice(0, 7) !== month.slice(0, 7) || undefined}
                  data-today={day === todayKey() || undefined}
                  onDoubleClick={(event) => {
                    // Two quick taps on what the day holds are meant for that.
                    if (!(event.target as HTMLElement).closest('button')) onNew?.(day);
                  }}
                >
                  {onNew ? (
                    <button
                      type="button"
                      className={styles.number}
                      aria-label={`${newLabel}: ${formatLongDay(day)}`}
                      onClick={() => onNew(day)}
                    >
                      {Number(day.slice(8))}
                    </button>
                  ) : (
                    <span className={styles.number}>{Number(day.slice(8))}</span>
                  )}
                  {renderDay(day)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
