import { type ReactNode, useState } from 'react';
import { changedColumns } from '@/shared/changedColumns';
import {
  errorsAfterChange,
  fieldErrors,
  loadedValues,
  type RecordField,
  settledValues,
  takenFieldErrors,
} from '@/shared/recordForm';
import { closeWhenDone } from '../dialogs/closeWhenDone';
import type { DialogState } from '../dialogs/dialogState';
import { FormDialog } from '../dialogs/FormDialog';
import { useOnOpen } from '../dialogs/useOnOpen';
import { RecordFields, type RecordForm } from './RecordFields';
import { useTyped } from './useTyped';

/** What `tableWrites` answers; a record of several tables brings hooks of its own. */
export type RecordWrites<Columns, Id> = {
  useCreate: () => { mutateAsync: (record: Columns & { id: string }) => Promise<unknown> };
  useUpdate: () => { mutateAsync: (changes: Partial<Columns> & { id: Id }) => Promise<unknown> };
};

type WrittenBy<Writes> = Writes extends {
  useCreate: () => { mutateAsync: (record: infer Written, ...rest: never[]) => unknown };
}
  ? Written
  : never;

/** Otherwise a field that the table has no column for would be lost, or refused when it is too late. */
type HasColumns<Columns, Writes> = [Exclude<keyof Columns, keyof WrittenBy<Writes>>] extends [never]
  ? unknown
  : { fieldWithoutColumn: Exclude<keyof Columns, keyof WrittenBy<Writes>> };

type Props<
  Values extends object,
  Columns extends object,
  Id extends string | number,
  Writes,
> = DialogState & {
  /** Of a new record, and of a stored one. */
  titles: readonly [create: string, edit: string];
  submitLabels?: readonly [create: string, edit: string];
  fields: readonly RecordField<Values>[];
  defaults: Values;
  stored:
    | ({ [Name in keyof NoInfer<Values>]?: NoInfer<Values>[Name] | null } & { id: Id })
    | null
    | undefined;
  /** The stored record as the form shows it, where that is less than its table holds. */
  toValues?: (loaded: NoInfer<Values>) => NoInfer<Values>;
  /** The record as its table holds it, where that differs from what the form holds. */
  toColumns?: (values: Values) => Columns;
  writes: Writes & HasColumns<NoInfer<Columns>, Writes>;
  size?: 'sm' | 'md' | 'lg' | 'xl';
  /** Where `children` draw fields of the same record: these, too, are checked before it is saved. */
  checkedFields?: readonly RecordField<NoInfer<Values>>[];
  /** Under the fields of the table; takes what `RecordFields` needs to draw more of them. */
  children?: (form: RecordForm<Values>) => ReactNode;
};

/** Creates or edits one record, from a table of its fields. An edit sends only the columns that were changed. */
export function RecordDialog<
  Values extends object,
  Columns extends object = Values,
  Id extends string | number = string,
  Writes extends RecordWrites<Columns, Id> = RecordWrites<Columns, Id>,
>({
  open,
  onOpenChange,
  titles,
  submitLabels = ['Criar', 'Salvar'],
  fields,
  defaults,
  stored,
  toValues = (loaded) => loaded,
  toColumns = (values) => values as unknown as Columns,
  writes,
  size,
  checkedFields = fields,
  children,
}: Props<Values, Columns, Id, Writes>) {
  const [begun, setBegun] = useState(defaults);
  const shown = stored ? toValues(loadedValues(begun, stored)) : begun;
  const { values, seen, seenRow, change: type, forget } = useTyped(shown, stored);
  const [errors, setErrors] = useState<Partial<Record<string, string>>>({});
  const create = writes.useCreate();
  const update = writes.useUpdate();
  // Kept from one try to the next: saved again after a lost answer, a new record is not doubled.
  const newRecordId = useOnOpen(open, () => {
    setBegun(defaults);
    forget();
    setErrors({});
  });
  const change = (more: Partial<Values>) => {
    type(more);
    setErrors((before) => errorsAfterChange(before, more));
  };
  const close = () => onOpenChange(false);

  function save() {
    const columnsOf = (form: Values) => toColumns(settledValues(checkedFields, form));
    const columns = columnsOf(values);
    if (!stored) return create.mutateAsync({ id: newRecordId, ...columns });
    const changed = changedColumns(columnsOf(seen), columns, { fields: checkedFields, seenRow });
    return Object.keys(changed).length > 0
      ? update.mutateAsync({ id: stored.id, ...changed })
      : Promise.resolve();
  }

  function submit() {
    const found = fieldErrors(checkedFields, values, !!stored);
    setErrors(found);
    if (Object.keys(found).length === 0)
      return closeWhenDone(save(), close, (error) => setErrors(takenFieldErrors(error, Object.keys(values))));
  }

  const form = { values, onChange: change, errors, isStored: !!stored };
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={titles[stored ? 1 : 0]}
      submitLabel={submitLabels[stored ? 1 : 0]}
      onSubmit={submit}
      size={size}
    >
      {fields.length > 0 && <RecordFields fields={fields} {...form} />}
      {children?.(form)}
    </FormDialog>
  );
}
