/*
 * Shows a photo slot in one of two states. Without a photo it offers two hidden file inputs, one
 * asking for the camera and one for the gallery; with a photo it shows a thumbnail that opens a
 * larger view, where the photo can be removed. The photo belongs to the parent: both states report
 * through onChange, a File when one is picked and null when it is removed, and wait for new props.
 */
import { Button } from '@mantine/core';
import { IconCamera } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { Picture } from '@/kit/marks/Picture';
import styles from './trade.module.css';

type Props = {
  label: string;
  /** The picture itself or its address; null while there is none to show. */
  value: Blob | string | null;
  isFilled: boolean;
  disabled: boolean;
  onChange: (picture: File | null) => void;
};

/**
 * Turns the value into something an image can load. A string or null passes through; a Blob gets
 * an object URL, which holds the Blob in memory until the cleanup revokes it, on a new value or on
 * unmount. As this runs in an effect, the first render still has null.
 */
function useAddressOf(value: Blob | string | null) {
  const [address, setAddress] = useState<string | null>(null);
  useEffect(() => {
    if (!(value instanceof Blob)) return setAddress(value);
    const made = URL.createObjectURL(value);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [value]);
  return address;
}

/** One photo of a block: taken with the rear camera or chosen among those of the phone. */
export function TradePhotoSlot({ label, value, isFilled, disabled, onChange }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const address = useAddressOf(value);
  if (!isFilled) return <EmptySlot label={label} disabled={disabled} onChange={onChange} />;
  return (
    <div className={styles.slot}>
      <button
        type="button"
        className={styles.shown}
        aria-label={`Ver ${label}`}
        onClick={() => setIsOpen(true)}
      >
        <Picture src={address} alt="" width="100%" height="100%" />
      </button>
      <ViewDialog opened={isOpen} onClose={() => setIsOpen(false)} title={label}>
        <Picture src={address} alt={label} width="100%" height="min(70dvh, 700px)" fit="contain" />
        {!disabled && (
          <Button
            mt="md"
            color="red"
            variant="light"
            fullWidth
            onClick={() => {
              // The open state lives in this component, which stays mounted when the empty slot
              // takes over; left true, the dialog would show up again with the next photo.
              setIsOpen(false);
              onChange(null);
            }}
          >
            Remover
          </Button>
        )}
      </ViewDialog>
    </div>
  );
}

function EmptySlot({ label, disabled, onChange }: Pick<Props, 'label' | 'disabled' | 'onChange'>) {
  const camera = useRef<HTMLInputElement>(null);
  const gallery = useRef<HTMLInputElement>(null);
  const input = {
    type: 'file',
    hidden: true,
    accept: 'image/*',
    onChange: ({ currentTarget }: React.ChangeEvent<HTMLInputElement>) => {
      // Read before the value is cleared, since clearing empties the file list too. A cancelled
      // choice gives no file and reports nothing.
      const [picture] = currentTarget.files ?? [];
      // The same file can then be chosen again after it was removed.
      currentTarget.value = '';
      if (picture) onChange(picture);
    },
  };
  return (
    <div className={styles.slot}>
      <input ref={camera} {...input} capture="environment" aria-label={label} />
      <input ref={gallery} {...input} aria-label={`${label} da galeria`} />
      <button
        type="button"
        className={styles.take}
        disabled={disabled}
        onClick={() => camera.current?.click()}
      >
        <IconCamera size={26} aria-hidden />
        {label}
      </button>
      <Button
        variant="subtle"
        size="sm"
        disabled={disabled}
        aria-label={`Escolher ${label} da galeria`}
        onClick={() => gallery.current?.click()}
      >
        Galeria
      </Button>
    </div>
  );
}
