/*
 * Draws one button for each mode and keeps no state: the pressed one follows the mode prop, and a
 * click only reports its key. The explicit button type keeps a click from submitting the
 * surrounding form.
 */
import type { AuthMode } from '../rules/authForm';
import styles from './AuthModeSwitch.module.css';

const MODES: readonly [AuthMode, string][] = [
  ['login', 'Entrar'],
  ['signup', 'Vendedor'],
  ['b2b', 'Cliente'],
];

type Props = { mode: AuthMode; onChange: (mode: AuthMode) => void };

export function AuthModeSwitch({ mode, onChange }: Props) {
  return (
    <fieldset className={styles.switch} aria-label="Entrar ou criar conta">
      {MODES.map(([key, label]) => (
        <button
          key={key}
          type="button"
          className={styles.option}
          aria-pressed={mode === key}
          onClick={() => onChange(key)}
        >
          {label}
        </button>
      ))}
    </fieldset>
  );
}
