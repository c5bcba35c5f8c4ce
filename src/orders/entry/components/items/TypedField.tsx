import { type KeyboardEvent, useRef, useState } from 'react';
import styles from './items.module.css';

type Props = {
  label: string;
  /** Of the line; what is typed replaces it until the field is left. */
  text: string;
  /** Shapes what is typed. */
  shape?: (typed: string) => string;
  onLeave: (text: string) => void;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
  title?: string;
  tone?: string;
  inputRef?: (input: HTMLInputElement | null) => void;
};

/** A figure typed in its line; it counts when the field is left, by Enter too. */
export function TypedField({ label, text, shape, onLeave, onKeyDown, title, tone, inputRef }: Props) {
  const [typed, setTyped] = useState<string | null>(null);
  // Escape gives the field up without its text, before React has drawn that.
  const isGivenUp = useRef(false);
  return (
    <input
      ref={inputRef}
      className={styles.field}
      aria-label={label}
      title={title}
      data-tone={tone}
      // The dialog around the lines leaves an Escape alone that only takes back what was typed.
      data-mantine-stop-propagation={typed !== null}
      inputMode="decimal"
      autoComplete="off"
      value={typed ?? text}
      onFocus={(event) => event.currentTarget.select()}
      onChange={(event) => {
        const { value } = event.currentTarget;
        // A letter over the selected amount would make it zero, and the line's discount the largest allowed.
        if (shape && value !== '' && !/\d/.test(value)) return;
        setTyped(shape ? shape(value) : value);
      }}
      onBlur={() => {
        if (!isGivenUp.current) onLeave(typed ?? text);
        isGivenUp.current = false;
        setTyped(null);
      }}
      onKeyDown={(event) => {
        if (event.key === 'Enter') event.currentTarget.blur();
        if (event.key === 'Escape' && typed !== null) {
          isGivenUp.current = true;
          event.currentTarget.blur();
        }
        onKeyDown?.(event);
      }}
    />
  );
}
