import { useState } from 'react';
import { useMarkChanged } from '../dialogs/formChanges';
import { PickerPanel } from './PickerPanel';
import { type PickerFieldProps, PickerShell } from './PickerShell';
import type { OptionSearch, PickerOption } from './pickerOptions';

type Props = PickerFieldProps & {
  value: string | null;
  onChange: (value: string | null, option: PickerOption | null) => void;
  options?: readonly PickerOption[];
  /** `options` are still on their way; see `stateOfOptions`. */
  isLoading?: boolean;
  /** Finds the options elsewhere, in place of `options`; keep the function the same between renders. */
  search?: OptionSearch;
  /** Names the chosen value when it is not among `options`, as with `search`. */
  valueLabel?: string;
  clearable?: boolean;
  emptyText?: string;
};

const NO_OPTIONS: readonly PickerOption[] = [];

/** Picks one of many; stays quick with ten thousand options. */
export function SelectField({
  value,
  onChange,
  options = NO_OPTIONS,
  isLoading,
  search,
  valueLabel,
  clearable,
  emptyText,
  ...field
}: Props) {
  const [opened, setOpened] = useState(false);
  const [lastPicked, setLastPicked] = useState<PickerOption | null>(null);
  const markChanged = useMarkChanged();
  const known = lastPicked?.value === value ? lastPicked : null;
  const text =
    value === null
      ? ''
      : (options.find((option) => option.value === value)?.label ?? valueLabel ?? known?.label ?? value);

  function pick(option: PickerOption | null) {
    setLastPicked(option);
    setOpened(false);
    markChanged();
    onChange(option?.value ?? null, option);
  }

  return (
    <PickerShell
      {...field}
      opened={opened}
      onOpenedChange={setOpened}
      text={text}
      onClear={clearable ? () => pick(null) : undefined}
    >
      {(inSheet) => (
        <PickerPanel
          label={field.label}
          options={options}
          search={search}
          isLoading={isLoading}
          selected={value === null ? [] : [value]}
          onPick={pick}
          emptyText={emptyText}
          inSheet={inSheet}
        />
      )}
    </PickerShell>
  );
}
