import { Input } from '@mantine/core';
import { useId } from '@mantine/hooks';
import { type ReactNode, useState } from 'react';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { PickerPanel } from '@/kit/pickers/PickerPanel';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { ResponsiveCombobox } from '@/kit/pickers/ResponsiveCombobox';
import styles from './header.module.css';

type Props = {
  label: string;
  required?: boolean;
  /** Heads the sheet. */
  title: string;
  value: string;
  /** What is chosen, in words; the prompt stands for nothing. */
  text: string | null;
  prompt: string;
  searchPlaceholder: string;
  emptyText: string;
  options: readonly PickerOption[];
  onPick: (value: string) => void;
  disabled?: boolean;
  note?: ReactNode;
};

/** One choice of the order's header. */
export function HeaderPicker({
  label,
  required,
  title,
  value,
  text,
  prompt,
  searchPlaceholder,
  emptyText,
  options,
  onPick,
  disabled,
  note,
}: Props) {
  const id = useId();
  const isCompact = useIsBelowDesktop();
  const [opened, setOpened] = useState(false);
  return (
    <Input.Wrapper
      id={id}
      label={label}
      withAsterisk={required}
      labelElement="div"
      labelProps={{ id: `${id}-label` }}
      // Nothing here may stay open.
      data-obstacle={!value || undefined}
    >
      <ResponsiveCombobox
        id={id}
        aria-labelledby={`${id}-label ${id}`}
        compact={isCompact}
        open={opened}
        onOpenChange={setOpened}
        title={title}
        disabled={disabled}
        label={<span className={text ? undefined : styles.prompt}>{text || prompt}</span>}
      >
        <PickerPanel
          label={label}
          options={options}
          selected={value ? [value] : []}
          onPick={(option) => {
            setOpened(false);
            if (option.value !== value) onPick(option.value);
          }}
          emptyText={emptyText}
          searchPlaceholder={searchPlaceholder}
          inSheet={isCompact}
        />
      </ResponsiveCombobox>
      {note}
    </Input.Wrapper>
  );
}
