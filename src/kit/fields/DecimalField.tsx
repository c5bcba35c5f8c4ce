import { TextInput, type TextInputProps } from '@mantine/core';
import { useState } from 'react';
import { formatNumber, numberFault, parseNumber } from '@/shared/numbers';
import { REFUSED } from './refusedField';

export type DecimalFieldProps = Omit<
  TextInputProps,
  'value' | 'defaultValue' | 'onChange' | 'type' | 'min' | 'max'
> & {
  /** Null is an empty field. */
  value: number | null;
  /** Takes what was typed, also outside the limits: the field says so beside it, and its form is not saved. */
  onChange: (value: number | null) => void;
  min?: number;
  max?: number;
  /** In place of the usual text about the limits. */
  rangeText?: string;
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
  rangeText,
  error,
  onFocus,
  onBlur,
  onKeyDown,
  ...input
}: Props) {
  const [draft, setDraft] = useState<string | null>(null);
  const [isTyping, setIsTyping] = useState(false);
  const fault = draft === null ? null : faultOf(draft, { min, max, maxDigits }, rangeText);
  // What was refused stays to be mended, unless another value has come from elsewhere.
  const isShown = draft !== null && (isTyping || (fault !== null && parseNumber(draft) === value));
  const written = value === null ? '' : formatNumber(value, maxDigits, minDigits);

  return (
    <TextInput
      inputMode={min !== undefined && min >= 0 ? 'decimal' : 'text'}
      autoComplete="off"
      {...input}
      {...(isShown && fault && REFUSED)}
      error={isShown && !isTyping && fault ? fault : error}
      value={isShown ? draft : written}
      onChange={(event) => {
        const typed = event.currentTarget.value.replace(/[^\d.,\-−–R$%\s]/g, '');
        setDraft(typed);
        setIsTyping(true);
        onChange(parseNumber(typed));
      }}
      onFocus={(event) => {
        event.currentTarget.select();
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setIsTyping(false);
        onBlur?.(event);
      }}
      onKeyDown={(event) => {
        // Enter submits the form without leaving the field: a fault shows then, too.
        if (event.key === 'Enter') setIsTyping(false);
        onKeyDown?.(event);
      }}
    />
  );
}

function faultOf(typed: string, limits: Parameters<typeof numberFault>[1], rangeText?: string) {
  const value = parseNumber(typed);
  if (value === null) return typed.trim() ? 'Número inválido' : null;
  const fault = numberFault(value, limits);
  const isOutside = fault && numberFault(value, { maxDigits: limits.maxDigits }) === null;
  return isOutside ? (rangeText ?? fault) : fault;
}
