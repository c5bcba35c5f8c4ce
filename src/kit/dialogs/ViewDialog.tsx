import type { ReactNode } from 'react';
import { useIsPhone } from '../page/useIsPhone';
import { PlainDialog } from './PlainDialog';

type Props = {
  opened: boolean;
  onClose: () => void;
  title: ReactNode;
  /** A name such as `lg`, or a width of its own. */
  size?: string;
  children: ReactNode;
};

/** Something to read over the page; on a phone it fills the screen. What is filled in stands in a `FormDialog`. */
export function ViewDialog({ opened, onClose, title, size = 'lg', children }: Props) {
  const isPhone = useIsPhone();
  return (
    <PlainDialog
      opened={opened}
      onClose={onClose}
      title={title}
      size={size}
      padding={isPhone ? 'md' : 'lg'}
      fillsPhone
    >
      {children}
    </PlainDialog>
  );
}
