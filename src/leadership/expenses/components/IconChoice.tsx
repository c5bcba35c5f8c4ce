import type { TablerIcon } from '@tabler/icons-react';
import styles from './expenses.module.css';

type Props = {
  label: string;
  options: readonly { value: string; label: string; icon: TablerIcon }[];
  value: string | null;
  onChange: (value: string) => void;
};

/** One of a few, by large buttons with pictures. */
export const IconChoice = ({ label, options, value, onChange }: Props) => (
  <div className={styles.choices} role="radiogroup" aria-label={label}>
    {options.map(({ value: own, label: name, icon: Icon }) => (
      // biome-ignore lint/a11y/useSemanticElements: a large button with a picture
      <button
        key={own}
        type="button"
        role="radio"
        aria-checked={own === value}
        className={styles.choice}
        onClick={() => onChange(own)}
      >
        <Icon size={26} stroke={1.7} aria-hidden />
        {name}
      </button>
    ))}
  </div>
);
