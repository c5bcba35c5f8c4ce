import { Button } from '@mantine/core';
import { IconSelector } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { PickerOverlay } from './PickerOverlay';
import styles from './picker.module.css';

type Props = {
  /** The list opens as a sheet over the whole screen. */
  compact: boolean;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Heads the sheet. */
  title: string;
  /** On the button: the choice, or a prompt. */
  label: ReactNode;
  disabled?: boolean;
  id?: string;
  'aria-labelledby'?: string;
  /** The searchable list; close with `onOpenChange` after a choice. */
  children: ReactNode;
};

/** A selector whose list the caller draws, such as a `PickerPanel` with options of several lines. */
export function ResponsiveCombobox({
  compact,
  open,
  onOpenChange,
  title,
  label,
  disabled,
  children,
  ...field
}: Props) {
  const trigger = (
    <Button
      {...field}
      role="combobox"
      aria-expanded={open}
      aria-haspopup="dialog"
      variant="default"
      fullWidth
      justify="space-between"
      className={styles.combobox}
      styles={{ root: { fontWeight: 400 } }}
      rightSection={<IconSelector size={18} aria-hidden />}
      disabled={disabled}
      onClick={() => onOpenChange(compact ? true : !open)}
    >
      {label}
    </Button>
  );

  return (
    <PickerOverlay
      opened={open}
      onOpenedChange={onOpenChange}
      title={title}
      trigger={trigger}
      asSheet={compact}
      sheetHeight="100dvh"
    >
      {children}
    </PickerOverlay>
  );
}
