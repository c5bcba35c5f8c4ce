import { Button, Drawer, Popover } from '@mantine/core';
import { IconSelector } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { useLayer } from './layers';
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
  useLayer(open && compact);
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

  if (compact) {
    return (
      <>
        {trigger}
        <Drawer
          opened={open}
          onClose={() => onOpenChange(false)}
          position="bottom"
          size="100dvh"
          title={title}
          classNames={{ content: styles.sheetContent, body: styles.sheetBody }}
          radius={0}
        >
          {children}
        </Drawer>
      </>
    );
  }
  return (
    <Popover
      opened={open}
      onChange={onOpenChange}
      width="target"
      position="bottom-start"
      trapFocus
      returnFocus
      middlewares={{ flip: true, shift: true, size: false }}
    >
      <Popover.Target popupType="dialog">
        <div>{trigger}</div>
      </Popover.Target>
      <Popover.Dropdown p={0} aria-label={title}>
        {open && children}
      </Popover.Dropdown>
    </Popover>
  );
}
