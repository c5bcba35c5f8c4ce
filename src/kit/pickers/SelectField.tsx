/*
 * Lets the user pick one option, or none when `clearable`, and closes the list with the choice.
 * The chosen value belongs to the caller; kept here are the open state and the option picked last,
 * which can still be named when `options` lacks it. The rows of the panel and the clearing cross
 * both end in `pick`, which reports to the form and to the caller.
 */
import { useState } from 'react';
import { useMarkChanged } from '../dialogs/formChanges';
import { ListFailure } from './ListFailure';
import { PickerPanel } from './PickerPanel';
import { type PickerFieldProps, PickerShell } from './PickerShell';
import type { OptionSearch, PickerOption } from './pickerOptions';
import { type OptionsProps, unnamed, useOptions } from './useOptions';

type Props<Row> = PickerFieldProps &
  OptionsProps<Row> & {
    value: string | null;
    /**
     * Both arguments are null after clearing.
     */
    onChange: (value: string | null, option: PickerOption | null) => void;
    /** Finds the options elsewhere, in place of `options`; keep the function the same between renders. */
    search?: OptionSearch;
    /** Names the chosen value when it is not among `options`, as with `search`. */
    valueLabel?: string;
    clearable?: boolean;
    emptyText?: string;
  };

/** Picks one of many; stays quick with ten thousand options. */
export function SelectField<Row = never>({
  value,
  onChange,
  options: given,
  query,
  toOption,
  search,
  valueLabel,
  clearable,
  emptyText,
  ...field
}: Props<Row>) {
  const [opened, setOpened] = useState(false);
  const [lastPicked, setLastPicked] = useState<PickerOption | null>(null);
  const markChanged = useMarkChanged();
  const { options, ...state } = useOptions({ options: given, query, toOption });
  // Counts only while it matches `value`: when the caller sets another one, the old label must not
  // stand for it.
  const known = lastPicked?.value === value ? lastPicked : null;
  // `valueLabel` goes before the remembered pick, so a caller who passes it has to change it
  // together with `value`, or the field may show the old name.
  const nameOf = (one: string) =>
    options.find((option) => option.value === one)?.label ??
    valueLabel ??
    known?.label ??
    unnamed(one, state);
  const text = value === null ? '' : nameOf(value);

  function pick(option: PickerOption | null) {
    setLastPicked(option);
    setOpened(false);
    markChanged();
    onChange(option?.value ?? null, option);
  }

  return (
    <PickerShell
      {...field}
      failed={state.failed}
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
          isLoading={state.isLoading}
          selected={value === null ? [] : [value]}
          onPick={pick}
          emptyText={state.failed ? <ListFailure query={state.failed} /> : emptyText}
          inSheet={inSheet}
        />
      )}
    </PickerShell>
  );
}
