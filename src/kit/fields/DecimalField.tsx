import { TextInput, type TextInputProps } from '@mantine/core';
import { useState } from 'react';
import { formatNumber, parseNumber, roundTo } from '@/shared/numbers';

export type DecimalFieldProps = Omit<
  TextInputProps,
  'value' | 'defaultValue' | 'onChange' | 'type' | 'min' | 'max'
> & {
  /** Null is an empty field. */
  value: number | null;
  onChange: (value: number | null) => void;
  /** Typed values outside are brought back to the limit when the field is left. */
  min?: number;
  max?: number;
};

type Props = DecimalFieldProps & { maxDigits: number; minDigits?: number };

/** Reads numbers as Brazilians type them, and writes them tidily once the field is left. */
export function DecimalField({
  value,
  onChange,
  min,
  max,
  maxDigits,
  minDigits = 0,
  onFocus,
  onBlur,
  onKeyDown,
  ...input
}: Props) {
  const [draft, setDraft] = useState<string | null>(null);
  const written = value === null ? '' : formatNumber(value, maxDigits, minDigits);

  function settle() {
    if (draft === null) return;
    setDraft(null);
    if (value === null) return;
    const within = Math.min(
      max ?? Number.POSITIVE_INFINITY,
      Math.max(min ?? Number.NEGATIVE_INFINITY, value),
    );
    if (within !== value) onChange(within);
  }

  return (
    <TextInput
      inputMode={min !== undefined && min >= 0 ? 'decimal' : 'text'}
      autoComplete="off"
      {...input}
      value={draft ?? written}
      onChange={(event) => {
        const typed = event.currentTarget.value.replace(/[^\d.,\-−–R$%\s]/g, '');
        setDraft(typed);
        const parsed = parseNumber(typed);
        onChange(parsed === null ? null : roundTo(parsed, maxDigits));
      }}
      onFocus={(event) => {
        event.currentTarget.select();
        onFocus?.(event);
      }}
      onBlur={(event) => {
        settle();
        onBlur?.(event);
      }}
      onKeyDown={(event) => {
        // Enter submits the form without leaving the field: the limits hold then too.
        if (event.key === 'Enter') settle();
        onKeyDown?.(event);
      }}
    />
  );
}
