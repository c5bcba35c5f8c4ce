/*
 * Shows a row of toggle buttons over a choice that the owner holds, so a press only reports the
 * next value. `multiple` decides the shape of both `value` and `onChange`, one value or an array,
 * and `isOn` and `press` branch on it.
 */
import { formatNumber } from '@/shared/numbers';
import styles from './FilterChips.module.css';

type FilterOption<Value extends string> = { value: Value; label: string; count?: number };

type Props<Value extends string> = {
  label: string;
  options: readonly FilterOption<Value>[];
} & (
  | { multiple?: false; value: Value; onChange: (value: Value) => void }
  | { multiple: true; value: readonly Value[]; onChange: (value: Value[]) => void }
);

/** Filters in sight and one tap away; the row scrolls sideways on a phone. */
export function FilterChips<Value extends string>(props: Props<Value>) {
  // Needs `props` whole: taken apart, `value` would no longer be narrowed by `multiple`.
  const isOn = (value: Value) => (props.multiple ? props.value.includes(value) : props.value === value);

  function press(value: Value) {
    // A press on the chosen chip reports the same value again, so a single choice cannot be
    // emptied here. With `multiple`, the last one can be switched off, which gives an empty array.
    if (!props.multiple) props.onChange(value);
    else if (isOn(value)) props.onChange(props.value.filter((one) => one !== value));
    else props.onChange([...props.value, value]);
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot scroll sideways everywhere
    <div className={styles.row} role="group" aria-label={props.label}>
      {props.options.map(({ value, label, count }) => (
        <button
          key={value}
          type="button"
          className={styles.chip}
          aria-pressed={isOn(value)}
          onClick={() => press(value)}
        >
          {label}
          {count !== undefined && <span className={styles.count}>{formatNumber(count)}</span>}
        </button>
      ))}
    </div>
  );
}
