/*
 * Lets a number be entered by on-screen keys in a dialog and hands it over only on confirmation.
 * `Keypad` keeps the entry as it is typed, and the helpers of `keypadEntry` do the work on it:
 * `openingEntry` starts it, `pressKey` applies each key, `shownEntry` writes it on the display and
 * `entryValue` turns it into the number. Its `mode` goes to all four, so that they read the entry
 * alike.
 */
import { ActionIcon, Button, UnstyledButton } from '@mantine/core';
import { IconBackspace, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { PlainDialog } from '../dialogs/PlainDialog';
import {
  entryValue,
  type KeypadKey,
  type KeypadMode,
  openingEntry,
  pressKey,
  shownEntry,
} from './keypadEntry';
import styles from './NumericKeypadDialog.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Shown to begin with in currency mode only: a count is typed anew. */
  value: number;
  onConfirm: (value: number) => void;
  title?: string;
  min?: number;
  max?: number;
  allowDecimals?: boolean;
  decimalPlaces?: number;
  /** Digits fill up from the cents. */
  currencyMode?: boolean;
};

/** Large keys in place of the system's keyboard, which would cover half the order. */
export function NumericKeypadDialog({ open, onOpenChange, title = 'Digite o valor', ...keypad }: Props) {
  const close = () => onOpenChange(false);
  return (
    <PlainDialog
      opened={open}
      onClose={close}
      title={title}
      withCloseButton={false}
      size="min(20rem, 100vw - 2rem)"
      classNames={{ header: styles.header, title: styles.title, body: styles.body }}
    >
      <Keypad {...keypad} close={close} />
    </PlainDialog>
  );
}

function Keypad({
  value,
  onConfirm,
  min = 0,
  max,
  allowDecimals = true,
  decimalPlaces = 3,
  currencyMode = false,
  close,
}: Omit<Props, 'open' | 'onOpenChange' | 'title'> & { close: () => void }) {
  // In currency mode `allowDecimals` and `decimalPlaces` have no say.
  const mode: KeypadMode = currencyMode
    ? { currency: true }
    : { currency: false, allowDecimals, decimalPlaces };
  // Names the start that an entry belongs to. In currency mode a value of 12.5 gives
  // "12.5|true|3", so a new value begins a new entry; otherwise the first part is "false", and a
  // changed value leaves the typing alone.
  const opening = `${currencyMode && value}|${allowDecimals}|${decimalPlaces}`;
  const [typed, setTyped] = useState({ opening, entry: openingEntry(value, mode) });
  // An entry typed for another opening is passed over in this very render, with no effect that
  // would show the old one for a moment.
  const entry = typed.opening === opening ? typed.entry : openingEntry(value, mode);
  // Works from the state before it, not from `entry`, so two quick presses in one render both
  // count. The first key after a new opening starts from a fresh entry.
  const press = (key: KeypadKey) =>
    setTyped((before) => ({
      opening,
      entry: pressKey(before.opening === opening ? before.entry : openingEntry(value, mode), key, mode),
    }));
  // The last row has one free place: the decimal point where decimals may be typed, otherwise the
  // key that clears all.
  const corner: KeypadKey = !currencyMode && allowDecimals ? '.' : 'clear';
  const keys: readonly KeypadKey[] = ['1', '2', '3', '4', '5', '6', '7', '8', '9', corner, '0', 'backspace'];

  return (
    <>
      <output className={styles.display}>{shownEntry(entry, mode)}</output>
      <div className={styles.keys}>
        {keys.map((key) => (
          <Key key={key} name={key} onPress={() => press(key)} />
        ))}
      </div>
      <div className={styles.actions}>
        <Button variant="default" onClick={close}>
          Cancelar
        </Button>
        <Button
          data-autofocus
          onClick={() => {
            // The limits come in here and not in `press`, so the display can show a number outside
            // them while it is typed.
            onConfirm(entryValue(entry, mode, min, max));
            close();
          }}
        >
          Confirmar
        </Button>
      </div>
    </>
  );
}

function Key({ name, onPress }: { name: KeypadKey; onPress: () => void }) {
  const common = {
    className: styles.key,
    onClick: onPress,
    // The focus stays where it was, so that no system keyboard comes or goes.
    onPointerDown: (event: { preventDefault: () => void }) => event.preventDefault(),
    onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault(),
  };
  if (name === 'backspace') {
    return (
      <ActionIcon {...common} aria-label="Apagar último dígito">
        <IconBackspace size={26} aria-hidden />
      </ActionIcon>
    );
  }
  if (name === 'clear') {
    return (
      <ActionIcon {...common} aria-label="Limpar tudo" title="Limpar tudo">
        <IconX size={24} aria-hidden />
      </ActionIcon>
    );
  }
  // Digits and the point are their own caption; only the two keys above need an icon and a spoken
  // name.
  return <UnstyledButton {...common}>{name}</UnstyledButton>;
}
