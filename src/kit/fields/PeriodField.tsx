/*
 * Picks a range of days and reports it only when it is whole or was cleared. Between the first and
 * the second tap the day lives in `half`, and the owner's `value` stays untouched. Closing the
 * calendar drops that half, so the field shows the owner's period again. The presets are worked
 * out from the local date at each render.
 */
import { DatePickerInput } from '@mantine/dates';
import { IconCalendar } from '@tabler/icons-react';
import { useState } from 'react';
import { type DayKey, dayKeyOf } from '@/shared/dates';
import { useMarkChanged } from '../dialogs/formChanges';
import { usePopoverLayer } from '../dialogs/layers';
import styles from './PeriodField.module.css';

export type Period = { from: DayKey | null; to: DayKey | null };

type Props = {
  label: string;
  value: Period;
  onChange: (value: Period) => void;
  min?: DayKey;
  max?: DayKey;
  disabled?: boolean;
  clearable?: boolean;
};

/** First and last day, both included, with the periods that reports ask for at hand. */
export function PeriodField({ value, onChange, min, max, ...field }: Props) {
  const markChanged = useMarkChanged();
  const calendar = usePopoverLayer();
  const [half, setHalf] = useState<DayKey | null>(null);
  return (
    <DatePickerInput
      {...field}
      type="range"
      value={half ? [half, null] : [value.from, value.to]}
      minDate={min}
      maxDate={max}
      allowSingleDateInRange
      valueFormat="DD/MM/YYYY"
      popoverProps={{
        ...calendar,
        // Takes the place of the handler spread in from `calendar`, so it has to call that one
        // itself.
        onClose: () => {
          calendar.onClose();
          setHalf(null);
        },
      }}
      placeholder="Escolha o período"
      classNames={{ datePickerRoot: styles.calendar, presetsList: styles.presets }}
      presets={usualPeriods()}
      leftSection={<IconCalendar size={18} aria-hidden />}
      onChange={([from, to]) => {
        // After a tap on 3 March alone, `half` is that day and nothing is reported; the second tap
        // empties `half` and goes on with both days.
        setHalf(to ? null : from);
        // A calendar that closes on a half-picked period empties it: the former one stands.
        if (from ? !to : half) return;
        // Reached with both days, or with neither when the field is cleared while no half is
        // pending.
        markChanged();
        onChange({ from, to });
      }}
    />
  );
}

/**
 * `Date` carries days and months outside their range over to the neighbours. On 3 March of a
 * common year, day 3 - 6 = -3 is 25 February, which makes seven days with today. Day 0 is the last
 * day of the month before, and month -1 is December of the former year.
 */
function usualPeriods(now = new Date()): { label: string; value: [DayKey, DayKey] }[] {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()];
  const key = (...parts: [number, number, number]) => dayKeyOf(new Date(...parts));
  const today = key(year, month, day);
  return [
    { label: 'Hoje', value: [today, today] },
    { label: 'Últimos 7 dias', value: [key(year, month, day - 6), today] },
    { label: 'Últimos 30 dias', value: [key(year, month, day - 29), today] },
    { label: 'Este mês', value: [key(year, month, 1), key(year, month + 1, 0)] },
    { label: 'Mês passado', value: [key(year, month - 1, 1), key(year, month, 0)] },
  ];
}
