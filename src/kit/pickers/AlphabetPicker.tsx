import styles from './AlphabetPicker.module.css';

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

type Props = {
  value: string | null;
  onSelect: (letter: string) => void;
  /** Letters that have entries stand out. */
  available: ReadonlySet<string>;
};

/** The first letter of what is looked for. */
export function AlphabetPicker({ value, onSelect, available }: Props) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a set of buttons, not of fields
    <div className={styles.letters} role="group" aria-label="Letra inicial">
      {LETTERS.map((letter) => (
        <button
          key={letter}
          type="button"
          className={styles.letter}
          aria-pressed={letter === value}
          data-available={available.has(letter) || undefined}
          onClick={() => onSelect(letter)}
        >
          {letter}
        </button>
      ))}
    </div>
  );
}
