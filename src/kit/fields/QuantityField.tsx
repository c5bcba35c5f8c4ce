/*
 * Joins a typed number with two buttons and the arrow keys, all on one `value` that the owner
 * holds. Buttons and arrows go through `stepTo`, which keeps the result within the limits; typing
 * goes straight from `DecimalField` to `onChange` and may lie outside them.
 */
import { ActionIcon, Input } from '@mantine/core';
import { useId } from '@mantine/hooks';
import { IconMinus, IconPlus } from '@tabler/icons-react';
import { roundTo } from '@/shared/numbers';
import { useMarkChanged } from '../dialogs/formChanges';
import { DecimalField } from './DecimalField';
import styles from './QuantityField.module.css';

type Props = {
  label: string;
  /** In a line of products the row already says what is counted. */
  hideLabel?: boolean;
  value: number | null;
  onChange: (value: number | null) => void;
  /** Of one press of the buttons, such as the size of a box. */
  step?: number;
  min?: number;
  max?: number;
  maxDigits?: number;
  disabled?: boolean;
  error?: string;
};

/** A count with a button at each side, for thumbs. */
export function QuantityField({
  label,
  hideLabel,
  value,
  onChange,
  step = 1,
  min = 0,
  max = Number.POSITIVE_INFINITY,
  maxDigits = 3,
  disabled,
  error,
}: Props) {
  const id = useId();
  const markChanged = useMarkChanged();
  // An empty field steps as if it were 0: with a `step` of 6, the first press of plus gives 6.
  const current = value ?? 0;
  const stepTo = (next: number) => {
    markChanged();
    // At 8 with a step of 4 and a `max` of 10, plus gives 10 and not 12. A typed 15 also comes
    // back to 10 on minus. Rounding comes last and removes the tails of binary fractions, such as
    // 0.1 + 0.2.
    onChange(roundTo(Math.min(max, Math.max(min, next)), maxDigits));
  };
  return (
    <Input.Wrapper id={id} label={hideLabel ? undefined : label} error={error}>
      <div className={styles.field}>
        <ActionIcon
          className={styles.step}
          aria-label={`Diminuir ${label}`}
          disabled={disabled || current <= min}
          onClick={() => stepTo(current - step)}
        >
          <IconMinus size={18} aria-hidden />
        </ActionIcon>
        <DecimalField
          id={id}
          aria-label={hideLabel ? label : undefined}
          value={value}
          onChange={onChange}
          min={min}
          max={max}
          maxDigits={maxDigits}
          disabled={disabled}
          error={Boolean(error)}
          classNames={{ input: styles.input }}
          onKeyDown={(event) => {
            if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
            // The arrows would otherwise move the caret to the start or end of the text.
            event.preventDefault();
            // `DecimalField` shows the typed draft until it is left, so the blur has to end the
            // typing for the stepped value to appear.
            event.currentTarget.blur();
            stepTo(current + (event.key === 'ArrowUp' ? step : -step));
            // Brings the focus back so that the arrow can be pressed again; `DecimalField` then
            // selects the whole number, and typing replaces it.
            event.currentTarget.focus();
          }}
        />
        <ActionIcon
          className={styles.step}
          aria-label={`Aumentar ${label}`}
          disabled={disabled || current >= max}
          onClick={() => stepTo(current + step)}
        >
          <IconPlus size={18} aria-hidden />
        </ActionIcon>
      </div>
    </Input.Wrapper>
  );
}
