/*
 * Controlled inputs for the type, date and description of an activity. Nothing is stored here:
 * each input hands onChange only the key that it changed, so the owner has to merge that part into
 * the values and pass them back. A cleared type arrives as null and is replaced by the one before,
 * which keeps type a string.
 */
import { Textarea } from '@mantine/core';
import { DateTimeField } from '@/kit/fields/DateTimeField';
import { SelectField } from '@/kit/pickers/SelectField';
import { crmActivityTypes } from '../rules/vocabulary';

export type ActivityFieldValues = { type: string; due_date: string; description: string };

type Props = { values: ActivityFieldValues; onChange: (changes: Partial<ActivityFieldValues>) => void };

/** What every activity says besides its title. */
export const ActivityFields = ({ values, onChange }: Props) => (
  <>
    <SelectField
      label="Tipo"
      options={crmActivityTypes}
      value={values.type}
      onChange={(type) => onChange({ type: type ?? values.type })}
    />
    <DateTimeField label="Data" value={values.due_date} onChange={(due_date) => onChange({ due_date })} />
    <Textarea
      label="Descrição"
      placeholder="Detalhes da atividade..."
      autosize
      minRows={3}
      value={values.description}
      onChange={({ currentTarget }) => onChange({ description: currentTarget.value })}
    />
  </>
);
