import { TextInput, type TextInputProps } from '@mantine/core';
import { useState } from 'react';
import { readDegrees } from '@/shared/geo';

type Props = Omit<TextInputProps, 'value' | 'defaultValue' | 'onChange' | 'type'> & {
  /** 90 for a latitude, 180 for a longitude. */
  most: number;
  /** `NaN` for a text that is no such coordinate: a form must not save it as "no value". */
  value: number | null;
  onChange: (value: number | null) => void;
};

/** Degrees, typed with a comma or pasted with a point: here a point never groups thousands. */
export function CoordinateField({ most, value, onChange, error, ...field }: Props) {
  const [typed, setTyped] = useState<string | null>(null);
  const read = (text: string) => (text.trim() ? (readDegrees(text, most) ?? Number.NaN) : null);
  // A value that came from elsewhere, such as a look-up, takes the place of what was typed.
  const isTyped = typed !== null && Object.is(read(typed), value);
  return (
    <TextInput
      {...field}
      autoComplete="off"
      value={isTyped ? typed : String(value ?? '')}
      error={Number.isNaN(value) ? 'Coordenada inválida' : error}
      onChange={(event) => {
        setTyped(event.currentTarget.value);
        onChange(read(event.currentTarget.value));
      }}
    />
  );
}
