import { Button } from '@mantine/core';
import { useState } from 'react';
import { useMarkChanged } from '../dialogs/formChanges';
import { PickerPanel } from './PickerPanel';
import { type PickerFieldProps, PickerShell } from './PickerShell';
import styles from './picker.module.css';
import type { OptionSearch, PickerOption } from './pickerOptions';

type Props = PickerFieldProps & {
  value: readonly string[];
  onChange: (value: string[]) => void;
  options?: readonly PickerOption[];
  /** Finds the options elsewhere, in place of `options`; keep the function the same between renders. */
  search?: OptionSearch;
  /** Names chosen values that are not among `options`, as with `search`. */
  valueLabels?: Readonly<Record<string, string>>;
  emptyText?: string;
};

const NO_OPTIONS: readonly PickerOption[] = [];

/** Picks several of many; the list stays open until the user is done. */
export function MultiSelectField({
  value,
  onChange,
  options = NO_OPTIONS,
  search,
  valueLabels,
  emptyText,
  ...field
}: Props) {
  const [opened, setOpened] = useState(false);
  const [picked, setPicked] = useState<Record<string, string>>({});
  const markChanged = useMarkChanged();
  const nameOf = (one: string) =>
    options.find((option) => option.value === one)?.label ?? valueLabels?.[one] ?? picked[one] ?? one;
  const text = value.length > 2 ? `${value.length} selecionados` : value.map(nameOf).join(', ');

  function change(next: string[]) {
    markChanged();
    onChange(next);
  }

  function toggle(option: PickerOption) {
    setPicked((before) => ({ ...before, [option.value]: option.label }));
    change(
      value.includes(option.value) ? value.filter((one) => one !== option.value) : [...value, option.value],
    );
  }

  return (
    <PickerShell {...field} opened={opened} onOpenedChange={setOpened} text={text}>
      {(inSheet) => (
        <PickerPanel
          label={field.label}
          options={options}
          search={search}
          selected={value}
          multiple
          onPick={toggle}
          emptyText={emptyText}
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
