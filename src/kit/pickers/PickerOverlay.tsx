import { Drawer, Popover } from '@mantine/core';
import type { ReactNode } from 'react';
import { useLayer } from '../dialogs/layers';
import styles from './picker.module.css';

type Props = {
  opened: boolean;
  onOpenedChange: (opened: boolean) => void;
  title: string;
  trigger: ReactNode;
  /** From below over the page, in place of a dropdown under the trigger. */
  asSheet: boolean;
  sheetHeight: string;
  minWidth?: number;
  children: ReactNode;
};

/** Where a picker's list appears. */
export function PickerOverlay({
  opened,
  onOpenedChange,
  title,
  trigger,
  asSheet,
  sheetHeight,
  minWidth,
  children,
}: Props) {
  useLayer(opened);
  if (asSheet) {
    return (
      <>
        {trigger}
        <Drawer
          opened={opened}
          onClose={() => onOpenedChange(false)}
          position="bottom"
          size={sheetHeight}
          title={title}
          classNames={{ content: styles.sheetContent, body: styles.sheetBody }}
        >
          {children}
        </Drawer>
      </>
    );
  }
  return (
    <Popover
      opened={opened}
      onChange={onOpenedChange}
      width="target"
      position="bottom-start"
      trapFocus
      returnFocus
      // The trigger itself says what it opens; the box around it has no role that could.
      withRoles={false}
      middlewares={{ flip: true, shift: true, size: false }}
    >
      <Popover.Target>
        <div>{trigger}</div>
      </Popover.Target>
      <Popover.Dropdown p={0} miw={minWidth} role="dialog" aria-label={title}>
        {opened && children}
      </Popover.Dropdown>
    </Popover>
  );
}
