import { IconMinus, IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import styles from './UnitStepper.module.css';

type Props = {
  /** The product that is counted. */
  of: string;
  value: number;
  onStep: (change: 1 | -1) => void;
  onType: (text: string) => void;
  canStepDown?: boolean;
  disabled?: boolean;
};

/** Plain elements: the catalog draws dozens of them with every letter of its search. */
export function UnitStepper({ of, value, onStep, onType, canStepDown = true, disabled }: Props) {
  // What is being typed stays as it is, also while it is empty.
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <div className={styles.stepper}>
      <button
        type="button"
        aria-label={`Diminuir quantidade de ${of}`}
        disabled={disabled || !canStepDown}
        onClick={() => onStep(-1)}
      >
        <IconMinus size={16} aria-hidden />
      </button>
      <input
        aria-label={`Quantidade de ${of}`}
        inputMode="numeric"
        autoComplete="off"
        maxLength={5}
        disabled={disabled}
        value={typed ?? value}
        onFocus={(event) => event.currentTarget.select()}
        onChange={({ currentTarget }) => {
          setTyped(currentTarget.value);
          onType(currentTarget.value);
        }}
        onBlur={() => setTyped(null)}
      />
      <button
        type="button"
        aria-label={`Aumentar quantidade de ${of}`}
        disabled={disabled}
        onClick={() => onStep(1)}
      >
        <IconPlus size={16} aria-hidden />
      </button>
    </div>
  );
}
