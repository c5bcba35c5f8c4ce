import { DateInput } from '@mantine/dates';
import { IconCalendar } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { type DayKey, parseDay } from '@/shared/dates';
import { useMarkChanged } from '../dialogs/formChanges';

type Props = {
  label: string;
  /** For places where the value says enough; screen readers still hear the label. */
  hideLabel?: boolean;
  value: DayKey | null;
  onChange: (value: DayKey | null) => void;
  min?: DayKey;
  max?: DayKey;
  description?: ReactNode;
  error?: ReactNode;
  placeholder?: string;
  required?: boolean;
  disabled?: boolean;
  clearable?: boolean;
};

/** A day, typed ("25/12", "25122026") or picked in the calendar. */
export function DateField({
  label,
  hideLabel,
  min,
  max,
  required,
  onChange,
  placeholder = 'dd/mm/aaaa',
  ...field
}: Props) {
  const markChanged = useMarkChanged();
  // As a form begins in this field, the calendar would cover those below it.
  const [isQuiet, setIsQuiet] = useState(false);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <DateInput
      {...field}
      label={hideLabel ? undefined : label}
      aria-label={hideLabel ? label : undefined}
      placeholder={placeholder}
      withAsterisk={required}
      minDate={min}
      maxDate={max}
      // A tap on the day that stands there already is a yes.
      allowDeselect={false}
      valueFormat="DD/MM/YYYY"
      dateParser={(text) => parseDay(text)}
      inputMode="numeric"
      popoverProps={{
        disabled: isQuiet,
        onOpen: () => setIsOpen(true),
        onClose: () => setIsOpen(false),
      }}
      // Escape closes the calendar first: the dialog around it listens earlier than the field.
      data-mantine-stop-propagation={isOpen || undefined}
      onFocus={(event) => setIsQuiet(event.currentTarget.dataset.autofocus !== undefined)}
      onClick={() => setIsQuiet(false)}
      onKeyDown={() => setIsQuiet(false)}
      leftSection={<IconCalendar size={18} aria-hidden />}
      onChange={(day) => {
        markChanged();
        onChange(day);
      }}
    />
  );
}
