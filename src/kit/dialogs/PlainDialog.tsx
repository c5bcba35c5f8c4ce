import { Drawer, Modal, type ModalProps } from '@mantine/core';
import { SavedCopiesInPlace } from '../lists/SavedCopies';
import { UnreadReads } from '../lists/UnreadReads';
import { useIsPhone } from '../page/useIsPhone';
import { useLayer } from './layers';

type Props = Pick<
  ModalProps,
  | 'opened'
  | 'onClose'
  | 'title'
  | 'size'
  | 'padding'
  | 'withCloseButton'
  | 'closeOnClickOutside'
  | 'returnFocus'
  | 'transitionProps'
  | 'attributes'
  | 'children'
> & {
  /** Slides in from there, in place of standing in the middle. */
  side?: 'left' | 'right' | 'bottom';
  /** On a phone it fills the screen. */
  fillsPhone?: boolean;
  classNames?: Partial<Record<'content' | 'header' | 'title' | 'body', string>>;
};

/**
 * The frame under every dialog, for what is neither a form nor something to read. Escape and the device's back button
 * close the uppermost one only, and the focus goes back to where it was.
 */
export function PlainDialog({ side, fillsPhone = false, onClose, children, ...rest }: Props) {
  const content = (
    <SavedCopiesInPlace>
      <UnreadReads isOverPage />
      {children}
    </SavedCopiesInPlace>
  );
  const dialog = { ...rest, children: content };
  const isPhone = useIsPhone();
  const isTop = useLayer(dialog.opened);
  const close = () => isTop() && onClose();
  // The second press of a double one would do the deed again while the dialog fades.
  const styles = dialog.opened ? undefined : { content: { pointerEvents: 'none' as const } };
  if (side) return <Drawer {...dialog} styles={styles} position={side} onClose={close} />;
  const isFull = fillsPhone && isPhone;
  return (
    <Modal {...dialog} styles={styles} onClose={close} fullScreen={isFull} radius={isFull ? 0 : undefined} />
  );
}
