import { Switch } from '@mantine/core';
import styles from './flex.module.css';

type Props = { label: string; description: string; checked: boolean; onChange: (checked: boolean) => void };

/** A rule that is on or off, with what it means as it stands. */
export const SwitchRow = ({ label, description, checked, onChange }: Props) => (
  <div className={styles.choice}>
    <Switch
      label={label}
      description={description}
      labelPosition="left"
      checked={checked}
      onChange={(event) => onChange(event.currentTarget.checked)}
      styles={{ root: { flex: 1 }, body: { justifyContent: 'space-between', gap: 16 } }}
    />
  </div>
);
