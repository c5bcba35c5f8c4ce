import { TextInput } from '@mantine/core';
import { FilterChips } from '@/kit/fields/FilterChips';
import { readDays } from '../rules/filters';

type Props = {
  label: string;
  presets: readonly number[];
  presetLabel: (days: number) => string;
  placeholder: string;
  value: number | null;
  onChange: (days: number | null) => void;
};

/** A number of days: one of the usual ones, or any other. */
export function DaysChoice({ label, presets, presetLabel, placeholder, value, onChange }: Props) {
  const isPreset = value !== null && presets.includes(value);
  return (
    <>
      <FilterChips
        label={label}
        multiple
        options={presets.map((days) => ({ value: String(days), label: presetLabel(days) }))}
        value={isPreset ? [String(value)] : []}
        // The newest choice stands last; none is left when the chosen one was pressed again.
        onChange={(chosen) => onChange(chosen.length > 0 ? Number(chosen.at(-1)) : null)}
      />
      <TextInput
        aria-label={`${label}: ${placeholder}`}
        placeholder={placeholder}
        inputMode="numeric"
        value={isPreset || value === null ? '' : String(value)}
        onChange={(event) => onChange(readDays(event.currentTarget.value))}
      />
    </>
  );
}
