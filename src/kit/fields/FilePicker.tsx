/*
 * Collects files from the system's chooser or from a drop and hands the new list to its owner,
 * which holds `files`; the component itself keeps only the drag highlight and the last refusal.
 * The button opens the hidden input, and both the input's change event and the drop end in `take`,
 * which sorts the offered files by `isAccepted` and size. Files that fit go out through
 * `onChange`, while the first that does not is explained under the label unless the owner passes
 * an `error`.
 */
import { CloseButton, Input } from '@mantine/core';
import { IconFile, IconUpload } from '@tabler/icons-react';
import { useId, useRef, useState } from 'react';
import { formatFileSize } from '@/shared/fileSize';
import { useMarkChanged } from '../dialogs/formChanges';
import styles from './FilePicker.module.css';

type Props = {
  label: string;
  files: readonly File[];
  onChange: (files: File[]) => void;
  /** As for a file input: ".csv,.xlsx", "image/*". */
  accept?: string;
  multiple?: boolean;
  /** Opens the camera on a phone. */
  camera?: boolean;
  /**
   * Counts for each file alone, not for their sum; 0 or nothing sets no limit.
   */
  maxBytes?: number;
  /** Said of a file that `accept` leaves out, in place of its name and the reason. */
  refusedTypeText?: string;
  hint?: string;
  disabled?: boolean;
  error?: string;
};

/** Files by tap, by keyboard or dropped onto the field. */
export function FilePicker({
  label,
  files,
  onChange,
  accept,
  multiple,
  camera,
  maxBytes,
  refusedTypeText,
  hint,
  disabled,
  error,
}: Props) {
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  const [isOver, setIsOver] = useState(false);
  const [refusal, setRefusal] = useState<string | null>(null);
  const markChanged = useMarkChanged();

  function take(list: FileList | null) {
    // Without `multiple` a drop of three files counts as its first one, and the others are not
    // tried when that one is refused.
    const offered = [...(list ?? [])].slice(0, multiple ? undefined : 1);
    if (offered.length === 0) return;
    const fitting = offered.filter(
      (file) => isAccepted(file, accept) && (!maxBytes || file.size <= maxBytes),
    );
    // One refused file does not hold back the others: of five with one too large, four are taken
    // and that one is named.
    const refused = offered.find((file) => !fitting.includes(file));
    // A file whose type passes can only have failed on size, so `maxBytes` is surely set where the
    // message formats it.
    const isTooLarge = refused && isAccepted(refused, accept);
    setRefusal(
      refused
        ? isTooLarge
          ? `${refused.name}: maior que ${formatFileSize(maxBytes!)}`
          : (refusedTypeText ?? `${refused.name}: tipo de arquivo não aceito`)
        : null,
    );
    // The list stays as it was when nothing fits, and the form does not count as changed.
    if (fitting.length === 0) return;
    markChanged();
    // A single choice replaces the former file; several are added at the end, and the same file
    // twice gives two entries.
    onChange(multiple ? [...files, ...fitting] : fitting);
  }

  return (
    <Input.Wrapper id={id} label={label} error={error ?? refusal}>
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        multiple={multiple}
        capture={camera ? 'environment' : undefined}
        onChange={(event) => {
          // Must come before the input is emptied, as that empties its file list too; `take`
          // copies the list first.
          take(event.currentTarget.files);
          // The same file can then be chosen again after it was removed.
          event.currentTarget.value = '';
        }}
      />
      <button
        type="button"
        id={id}
        className={styles.drop}
        disabled={disabled}
        data-over={isOver || undefined}
        onClick={() => input.current?.click()}
        onDragOver={(event) => {
          // Without this the browser would not let the button receive a drop.
          event.preventDefault();
          setIsOver(true);
        }}
        onDragLeave={() => setIsOver(false)}
        onDrop={(event) => {
          // Keeps the browser from opening the dropped file in place of the page.
          event.preventDefault();
          setIsOver(false);
          take(event.dataTransfer.files);
        }}
      >
        <IconUpload size={22} aria-hidden />
        <strong>
          {camera ? 'Tirar ou escolher foto' : multiple ? 'Escolher arquivos' : 'Escolher arquivo'}
        </strong>
        {hint && <span>{hint}</span>}
      </button>
      {files.length > 0 && (
        <ul className={styles.files}>
          {files.map((file, index) => (
            <li key={`${file.name}-${index}`} className={styles.file}>
              <IconFile size={18} aria-hidden />
              <span className={styles.name}>{file.name}</span>
              <span>{formatFileSize(file.size)}</span>
              <CloseButton
                aria-label={`Remover ${file.name}`}
                disabled={disabled}
                onClick={() => {
                  markChanged();
                  // By position and not by name, since two files may share a name.
                  onChange(files.filter((_, other) => other !== index));
                }}
              />
            </li>
          ))}
        </ul>
      )}
    </Input.Wrapper>
  );
}

/** Dropped files pass by the browser's own filter. */
function isAccepted(file: File, accept?: string): boolean {
  if (!accept) return true;
  return accept.split(',').some((rule) => {
    const wanted = rule.trim().toLowerCase();
    if (wanted.startsWith('.')) return file.name.toLowerCase().endsWith(wanted);
    return wanted.endsWith('/*') ? file.type.startsWith(wanted.slice(0, -1)) : file.type === wanted;
  });
}
