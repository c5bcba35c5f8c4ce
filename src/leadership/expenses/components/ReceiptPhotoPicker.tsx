/*
 * Lets the user photograph receipts or choose them from the gallery, and turns each into a scaled
 * JPEG file with a preview. The list itself belongs to the parent: this component receives
 * `photos` and answers with a complete new list through `onPhotosChange`. Two hidden file inputs
 * do the picking, opened by the visible buttons, and both end in `take`. While pictures are being
 * scaled, the picker reports itself as busy to the form around it.
 */
import { ActionIcon, Button, Group, Loader } from '@mantine/core';
import { IconCamera, IconPhoto, IconX } from '@tabler/icons-react';
import { useRef, useState } from 'react';
import { useUnderWay } from '@/kit/fields/filesUnderWay';
import { Picture } from '@/kit/marks/Picture';
import { explainFailure } from '@/shared/errors';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { scalePicture } from '@/shared/scalePicture';
import type { ReceiptPhoto } from '../data/receipts';
import styles from './expenses.module.css';

/**
 * Handed to `scalePicture` together with `QUALITY`; both trade the legibility of small print
 * against upload size.
 */
const LONGEST_SIDE = 1600;
const QUALITY = 0.8;

type Props = {
  photos: readonly ReceiptPhoto[];
  onPhotosChange: (photos: ReceiptPhoto[]) => void;
  maxPhotos?: number;
  disabled?: boolean;
};

/**
 * Rejects when the picture cannot be scaled, which `take` catches for each file.
 */
async function preparePhoto(picked: File): Promise<ReceiptPhoto> {
  const scaled = await scalePicture(picked, LONGEST_SIDE, QUALITY);
  // `scalePicture` gives back bare image data, so it is wrapped in a file again to carry the
  // picked name along.
  const file = new File([scaled], picked.name, { type: 'image/jpeg' });
  // The preview address keeps the file in memory until it is revoked, which `remove` does. The
  // fresh id serves as the list key, as two photos may share a name.
  return { id: newId(), file, preview: URL.createObjectURL(file) };
}

/** Receipts by the rear camera or out of the gallery, made small enough for a weak signal. */
export function ReceiptPhotoPicker({ photos, onPhotosChange, maxPhotos = 5, disabled = false }: Props) {
  const camera = useRef<HTMLInputElement>(null);
  const gallery = useRef<HTMLInputElement>(null);
  const [isBusy, setIsBusy] = useState(false);
  // Tells the surrounding `FilesUnderWay`, so that the expense form cannot be saved while a photo
  // is still missing from its list.
  useUnderWay(isBusy);
  // Also true when the picker is disabled, so the buttons need to check only this and `isBusy`.
  const isFull = disabled || photos.length >= maxPhotos;

  async function take(input: HTMLInputElement) {
    // Copied into an array before the input is cleared, since clearing empties its file list.
    // Surplus files are dropped from the end: with a limit of 5 and 3 photos present, the first 2
    // of 4 picked files are taken.
    const picked = [...(input.files ?? [])].slice(0, maxPhotos - photos.length);
    // The same file can then be chosen again after it was removed.
    input.value = '';
    // Reached when nothing was chosen or no place is left; the parent's list is then not touched.
    if (picked.length === 0) return;
    setIsBusy(true);
    const added: ReceiptPhoto[] = [];
    for (const file of picked) {
      // Caught inside the loop, so one unreadable picture costs only itself: of 3 files with a bad
      // second one, the first and third are still added, in the order picked.
      try {
        added.push(await preparePhoto(file));
      } catch (error) {
        notice.error(`${file.name}: ${explainFailure(error)}`);
      }
    }
    // One call for the whole batch. Calling it per file would start from the same old `photos`
    // each time, and only the last picture would remain.
    onPhotosChange([...photos, ...added]);
    setIsBusy(false);
  }

  function remove(photo: ReceiptPhoto) {
    // Frees the memory behind the preview; the photo must not be displayed after this, so it
    // leaves the list right away.
    URL.revokeObjectURL(photo.preview);
    onPhotosChange(photos.filter((one) => one !== photo));
  }

  // Common to both inputs. The camera input adds `capture`, the gallery input adds `multiple`, so
  // the first gives a single photo at a time.
  const input = {
    type: 'file',
    hidden: true,
    accept: 'image/*',
    onChange: (event: React.ChangeEvent<HTMLInputElement>) => void take(event.currentTarget),
  };
  // With a text it is the large first invitation; without one it is the extra tile after the
  // photos, and then needs a spoken label because it shows just an icon.
  const takeButton = (text?: string) => (
    <button
      type="button"
      className={styles.take}
      aria-label={text ? undefined : 'Fotografar outro comprovante'}
      disabled={isFull || isBusy}
      onClick={() => camera.current?.click()}
    >
      {isBusy ? <Loader size="sm" /> : <IconCamera size={28} aria-hidden />}
      {text}
    </button>
  );

  return (
    <>
      <input ref={camera} {...input} capture="environment" aria-label="Fotografar comprovante" />
      <input ref={gallery} {...input} multiple aria-label="Comprovantes da galeria" />
      {photos.length === 0 ? (
        !disabled && maxPhotos > 0 && takeButton('Toque para fotografar a nota fiscal')
      ) : (
        <ul className={styles.photos}>
          {photos.map((photo) => (
            <li key={photo.id} className={styles.photo}>
              <Picture src={photo.preview} alt="Comprovante" width="100%" height="100%" />
              <ActionIcon
                aria-label={`Remover ${photo.file.name}`}
                disabled={disabled}
                onClick={() => remove(photo)}
              >
                <IconX size={18} aria-hidden />
              </ActionIcon>
            </li>
          ))}
          {!isFull && <li className={styles.photo}>{takeButton()}</li>}
        </ul>
      )}
      <Group gap="xs" mt="xs">
        <Button
          variant="default"
          leftSection={<IconPhoto size={18} aria-hidden />}
          disabled={isFull || isBusy}
          onClick={() => gallery.current?.click()}
        >
          Galeria
        </Button>
        {photos.length > 0 && (
          <Button
            variant="default"
            leftSection={<IconCamera size={18} aria-hidden />}
            disabled={isFull || isBusy}
            onClick={() => camera.current?.click()}
          >
            Câmera
          </Button>
        )}
      </Group>
    </>
  );
}
