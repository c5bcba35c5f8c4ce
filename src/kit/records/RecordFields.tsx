/*
 * Turns a table of field descriptions into inputs, one cell for each field. `RecordFields` does
 * the layout, and `FieldInput` picks the input by the field's `kind`, reads its value by name and
 * reports an edit under that same name. Nothing typed is kept here: the caller has to merge each
 * change into `values` and pass them in again, or the inputs go on being given the old value.
 */
import { Switch, Textarea, TextInput } from '@mantine/core';
import type { ReactNode } from 'react';
import { isRequired, type RecordField } from '@/shared/recordForm';
import { CoordinateField } from '../fields/CoordinateField';
import { DateField } from '../fields/DateField';
import { DecimalField } from '../fields/DecimalField';
import { MaskedField } from '../fields/MaskedField';
import { MoneyField } from '../fields/MoneyField';
import { PercentField } from '../fields/PercentField';
import { SelectField } from '../pickers/SelectField';
import styles from './RecordFields.module.css';

/** The state of a form as its fields take it. */
export type RecordForm<Values extends object> = {
  values: Values;
  onChange: (changes: Partial<Values>) => void;
  /**
   * Keyed by the name of the field; one without an entry is drawn without an error.
   */
  errors?: Partial<Record<string, string>>;
  /** The record exists: fields that make up its identity can only be read. */
  isStored?: boolean;
};

type Props<Values extends object> = RecordForm<Values> & {
  fields: readonly RecordField<Values>[];
  /** What stands at the right end inside a text field, such as a button that looks its text up. */
  inside?: Partial<Record<keyof Values, ReactNode>>;
};

/** The fields of a record, drawn from their table. */
export function RecordFields<Values extends object>({ fields, ...form }: Props<Values>) {
  return (
    <div className={styles.fields}>
      {fields.map((field) => (
        <div
          key={field.name}
          className={`${field.half ? '' : styles.whole} ${field.kind === 'switch' ? styles.switch : ''}`}
        >
          <FieldInput field={field} {...form} />
        </div>
      ))}
    </div>
  );
}

/**
 * Kinds that end in the `default` case below are looked up here, so a new kind needs either an
 * entry or a case of its own. `whole` and `decimal` share one component and differ in the digits
 * they are given.
 */
const numberFields = { whole: DecimalField, decimal: DecimalField, money: MoneyField, percent: PercentField };

function FieldInput<Values extends object>({
  field,
  values,
  onChange,
  errors,
  isStored,
  inside,
}: Omit<Props<Values>, 'fields'> & { field: RecordField<Values> }) {
  const { name, label, description, placeholder, fixed } = field;
  const value = values[name] as unknown;
  // Reports just the one field: typing "Ana" into a field named `nome` calls `onChange({ nome:
  // 'Ana' })`, so the receiver must merge it and not replace the record.
  const change = (next: unknown) => onChange({ [name]: next } as Partial<Values>);
  // `required` is worked out from all the values, so an edit in one field can change it in
  // another. A `fixed` field can still be filled in while the record is new, and is disabled once
  // it is stored.
  const shared = {
    label,
    description,
    placeholder,
    required: isRequired(field, values),
    error: errors?.[name],
    disabled: field.disabled || (fixed && isStored),
  };
  switch (field.kind) {
    case 'text': {
      const text = {
        ...shared,
        maxLength: field.maxLength,
        type: field.type,
        // The browser would offer the person's own password.
        autoComplete: field.type === 'password' ? 'new-password' : undefined,
        leftSection: field.prefix,
        rightSection: inside?.[name],
        value: (value as string | null) ?? '',
        // `toForm` runs on each edit, before the text reaches the form, so what it returns is what
        // the input shows next.
        onChange: ({ currentTarget }: { currentTarget: { value: string } }) =>
          change(field.toForm ? field.toForm(currentTarget.value) : currentTarget.value),
      };
      return field.lines ? <Textarea {...text} minRows={field.lines} autosize /> : <TextInput {...text} />;
    }
    case 'masked':
      return (
        <MaskedField
          {...shared}
          mask={field.mask}
          rightSection={inside?.[name]}
          value={(value as string | null) ?? ''}
          onChange={change}
        />
      );
    case 'degrees':
      return (
        <CoordinateField {...shared} most={field.most} value={value as number | null} onChange={change} />
      );
    // Nothing but `true` itself counts as on: null or a missing value shows as off.
    case 'switch':
      return (
        <Switch
          label={label}
          description={description}
          checked={value === true}
          onChange={(event) => change(event.currentTarget.checked)}
        />
      );
    // `notBefore` names another field of the same record, whose present value becomes the earliest
    // date. While that one is null, `min` is undefined and sets no limit.
    case 'date':
      return (
        <DateField
          {...shared}
          value={value as string | null}
          min={field.notBefore && ((values[field.notBefore] as string | null) ?? undefined)}
          onChange={change}
          clearable
        />
      );
    case 'choice':
      return (
        <SelectField
          {...shared}
          options={field.options}
          clearable={field.clearable}
          query={field.query}
          value={value as string | null}
          onChange={change}
        />
      );
    // A `whole` number gets 0 decimal digits whatever its field says; the others get 2 unless they
    // name a number, and a named 0 is kept.
    default: {
      const NumberField = numberFields[field.kind];
      return (
        <NumberField
          {...shared}
          min={field.min}
          max={field.max}
          rangeText={field.rangeText}
          maxDigits={field.kind === 'whole' ? 0 : (field.maxDigits ?? 2)}
          value={value as number | null}
          onChange={change}
        />
      );
    }
  }
}
