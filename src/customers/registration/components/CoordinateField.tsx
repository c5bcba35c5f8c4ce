import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { readDegrees } from '@/shared/geo';

type Props = {
  label: string;
  placeholder: string;
  /** 90 for a latitude, 180 for a longitude. */
  most: number;
  value: number | null;
  onChange: (value: number | null) => void;
};

/** Degrees, typed with a comma or pasted with a point: here a point never groups thousands. */
export function CoordinateField({ most, value, onChange, ...field }: Props) {
  const [draft, setDraft] = useState<string | null>(null);
  const isWrong = draft !== null && draft.trim() !== '' && value === null;
  return (
    <TextInput
      {...field}
      inputMode="text"
      autoComplete="off"
      value={draft ?? (value === null ? '' : String(value))}
      error={isWrong && 'Coordenada inválida'}
      onChange={(event) => {
        setDraft(event.currentTarget.value);
        onChange(readDegrees(event.currentTarget.value, most));
      }}
      onBlur={() => {
        if (!isWrong) setDraft(null);
      }}
    />
  );
}
