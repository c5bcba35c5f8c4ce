/*
 * Spreads the fields of one form over tabs and brings forward a tab with an error. The values and
 * errors belong to the form that the owner passes in; only the choice of the open tab is kept
 * here.
 */
import { Tabs } from '@mantine/core';
import type { TablerIcon } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { RecordFields, type RecordForm } from '@/kit/records/RecordFields';
import type { RecordField } from '@/shared/recordForm';
import styles from './TabbedFields.module.css';

export type FieldTab<Values extends object> = {
  id: string;
  label: string;
  icon: TablerIcon;
  fields: readonly RecordField<Values>[];
};

type Props<Values extends object> = {
  tabs: readonly FieldTab<Values>[];
  form: RecordForm<Values>;
};

/** A long record on tabs. What keeps it from being saved may stand on another one: that one then opens. */
export function TabbedFields<Values extends object>({ tabs, form }: Props<Values>) {
  const [open, setOpen] = useState(tabs[0]?.id ?? '');
  const { errors } = form;
  // Runs when the errors or the tabs change, not when a tab is clicked, so a person may leave a
  // faulty tab. That holds only if the owner passes the same tabs array on each render.
  useEffect(() => {
    const hasError = (tab: FieldTab<Values>) => tab.fields.some(({ name }) => errors?.[name]);
    setOpen((current) => {
      const faulty = tabs.filter(hasError);
      // With errors on the first and second tab, someone on the second stays there, while someone
      // on the third is taken to the first. Without errors nothing moves.
      return faulty.length === 0 || faulty.some(({ id }) => id === current) ? current : faulty[0]!.id;
    });
  }, [errors, tabs]);
  return (
    <Tabs value={open} onChange={(id) => id && setOpen(id)} keepMounted={false}>
      <Tabs.List className={styles.tabs}>
        {tabs.map(({ id, label, icon: Icon }) => (
          <Tabs.Tab key={id} value={id} leftSection={<Icon size={18} aria-hidden />} aria-label={label}>
            <span className={styles.label}>{label}</span>
          </Tabs.Tab>
        ))}
      </Tabs.List>
      {tabs.map(({ id, fields }) => (
        <Tabs.Panel key={id} value={id} pt="md">
          <RecordFields fields={fields} {...form} />
        </Tabs.Panel>
      ))}
    </Tabs>
  );
}
