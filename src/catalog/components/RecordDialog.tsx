import { type ReactNode, useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { newId } from '@/shared/ids';
import {
  errorsAfterChange,
  fieldErrors,
  loadedValues,
  type RecordField,
  settledValues,
} from '../rules/recordForm';
import { RecordFields } from './RecordFields';

/** What every dialog of the administration takes besides its record. */
export type DialogState = { open: boolean; onOpenChange: (open: boolean) => void };

type Props<Values extends object> = DialogState & {
  /** Of a new record, and of a stored one. */
  titles: readonly [create: string, edit: string];
  submitLabels?: readonly [create: string, edit: string];
  fields: readonly RecordField<Values>[];
  defaults: Values;
  stored: Partial<Values> | null | undefined;
  /** A new record keeps its id from one try to the next: saved again after a lost answer, it is not doubled. */
  save: (values: Values, newRecordId: string) => Promise<unknown>;
  size?: 'sm' | 'md' | 'lg' | 'xl';
  /** Under the fields of the table. */
  children?: (values: Values, change: (changes: Partial<Values>) => void) => ReactNode;
};

/** Creates or edits one record of master data, from a table of its fields. */
export function RecordDialog<Values extends object>({
  open,
  onOpenChange,
  titles,
  submitLabels = ['Criar', 'Salvar'],
  fields,
  defaults,
  stored,
  save,
  size,
  children,
}: Props<Values>) {
  const [values, setValues] = useState(defaults);
  const [newRecordId, setNewRecordId] = useState(newId);
  const [errors, setErrors] = useState<Partial<Record<string, string>>>({});
  useOnOpen(open, () => {
    setValues(loadedValues(defaults, stored));
    setErrors({});
    setNewRecordId(newId());
  });
  const change = (changes: Partial<Values>) => {
    setValues((before) => ({ ...before, ...changes }));
    setErrors((before) => errorsAfterChange(before, changes));
  };
  const close = () => onOpenChange(false);

  function submit() {
    const found = fieldErrors(fields, values, !!stored);
    setErrors(found);
    if (Object.keys(found).length === 0)
      return closeWhenDone(save(settledValues(fields, values), newRecordId), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={titles[stored ? 1 : 0]}
      submitLabel={submitLabels[stored ? 1 : 0]}
      onSubmit={submit}
      size={size}
    >
      <RecordFields fields={fields} values={values} onChange={change} errors={errors} isStored={!!stored} />
      {children?.(values, change)}
    </FormDialog>
  );
}
