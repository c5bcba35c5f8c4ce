import { TextInput } from '@mantine/core';
import type { ReactNode } from 'react';
import { DateField } from './DateField';
import styles from './DateTimeField.module.css';

type Props = {
  label: string;
  /** Local time as 'YYYY-MM-DDTHH:MM', or empty. */
  value: string;
  onChange: (value: string) => void;
  /** The hour of a day that was just chosen. */
  usualTime?: string;
  description?: ReactNode;
  error?: ReactNode;
  required?: boolean;
  disabled?: boolean;
};

/** A day and an hour, both typed or picked. */
export function DateTimeField({ label, value, onChange, usualTime = '09:00', ...field }: Props) {
  const [day = '', time = ''] = value.split('T');
  return (
    <div className={styles.pair}>
      <DateField
        {...field}
        label={label}
        value={day || null}
        onChange={(next) => onChange(next ? `${next}T${time || usualTime}` : '')}
        clearable
      />
      <TextInput
        type="time"
        label="Hora"
        aria-label={`${label}: hora`}
        value={time}
        disabled={field.disabled || !day}
        onChange={({ currentTarget }) => onChange(`${day}T${currentTarget.value || usualTime}`)}
      />
    </div>
  );
}
