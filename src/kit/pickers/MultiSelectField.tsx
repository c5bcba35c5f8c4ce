/*
 * Lets the user tick several options from a list that is given, read by a query or searched
 * elsewhere. The chosen values belong to the caller: a pick works out a new array from `value` and
 * hands it to `onChange`, while only the open state and the labels of picked options are kept
 * here. `useOptions` merges the options, `PickerPanel` lists them, and `PickerShell` shows the
 * names or their number.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { useMarkChanged } from '../dialogs/formChanges';
import { ListFailure } from './ListFailure';
import { PickerPanel } from './PickerPanel';
import { type PickerFieldProps, PickerShell } from './PickerShell';
import styles from './picker.module.css';
import type { OptionSearch, PickerOption } from './pickerOptions';
import { type OptionsProps, unnamed, useOptions } from './useOptions';

type Props<Row> = PickerFieldProps &
  OptionsProps<Row> & {
    value: readonly string[];
    onChange: (value: string[]) => void;
    /** Finds the options elsewhere, in place of `options`; keep the function the same between renders. */
    search?: OptionSearch;
    /** Names chosen values that are not among `options`, as with `search`. */
    valueLabels?: Readonly<Record<string, string>>;
    emptyText?: string;
  };

/** Picks several of many; the list stays open until the user is done. */
export function MultiSelectField<Row = never>({
  value,
  onChange,
  options: given,
  query,
  toOption,
  search,
  valueLabels,
  emptyText,
  ...field
}: Props<Row>) {
  const [opened, setOpened] = useState(false);
  // Labels of toggled options by value. What `search` finds need not be among `options`, so
  // without this a fresh pick could have no name on the field.
  const [picked, setPicked] = useState<Record<string, string>>({});
  const markChanged = useMarkChanged();
  const { options, ...state } = useOptions({ options: given, query, toOption });
  const nameOf = (one: string) =>
    options.find((option) => option.value === one)?.label ??
    valueLabels?.[one] ??
    picked[one] ??
    unnamed(one, state);
  // Two values read as "A, B", three as "3 selecionados"; none gives an empty text, for which the
  // shell shows its placeholder.
  const text = value.length > 2 ? `${value.length} selecionados` : value.map(nameOf).join(', ');

  function change(next: string[]) {
    markChanged();
    onChange(next);
  }

  function toggle(option: PickerOption) {
    setPicked((before) => ({ ...before, [option.value]: option.label }));
    // A value that is there goes, a new one joins at the end: toggling a in [a, b] gives [b],
    // toggling it again [b, a].
    change(
      value.includes(option.value) ? value.filter((one) => one !== option.value) : [...value, option.value],
    );
  }

  return (
    <PickerShell {...field} failed={state.failed} opened={opened} onOpenedChange={setOpened} text={text}>
      {(inSheet) => (
        <PickerPanel
          label={field.label}
          options={options}
          search={search}
          isLoading={state.isLoading}
          selected={value}
          multiple
          onPick={toggle}
          emptyText={state.failed ? <ListFailure query={state.failed} /> : emptyText}
          inSheet={inSheet}
          foot={
            <div className={styles.foot}>
              <Button variant="subtle" color="gray" disabled={value.length === 0} onClick={() => change([])}>
                Limpar
              </Button>
              <Button onClick={() => setOpened(false)}>
                {value.length > 0 ? `Concluir (${value.length})` : 'Concluir'}
              </Button>
            </div>
          }
        />
      )}
    </PickerShell>
  );
}
