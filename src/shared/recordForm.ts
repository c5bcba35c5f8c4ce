import { takenConstraintOf } from './errors';
import { formatNumber } from './numbers';
import type { QueryLike } from './queryLike';

/** Under a limit that is kept with the record and that nobody enforces. */
export const FOR_INFORMATION = 'Só para informação: o sistema não aplica esta regra.';

type Common<Values> = {
  name: keyof Values & string;
  label: string;
  description?: string;
  placeholder?: string;
  required?: boolean;
  /** Must be filled only while this switch is on. */
  requiredIf?: keyof Values & string;
  /** In place of the usual text under an empty field. */
  requiredText?: string;
  /** Shares its line with the next one on a wide screen. */
  half?: boolean;
  /** Part of what the record is: fixed once it exists. */
  fixed?: boolean;
  /** Another field makes this one needless. */
  disabled?: boolean;
  /** Stops people's work while it is on. */
  danger?: boolean;
};

export type RecordField<Values> = Common<Values> &
  (
    | {
        kind: 'text';
        maxLength?: number;
        lines?: number;
        type?: 'email' | 'password';
        /** Stands before the text without being part of it. */
        prefix?: string;
        /** Brings what is typed into its form at once. */
        toForm?: (text: string) => string;
        /** What is wrong with a text that was typed, or null. */
        faultOf?: (text: string) => string | null;
      }
    | { kind: 'masked'; mask: 'cnpj' | 'cpfCnpj' | 'phone' | 'cep'; maxLength?: number }
    | {
        kind: 'whole' | 'decimal' | 'money' | 'percent';
        min?: number;
        max?: number;
        /** After the comma; two when left out. */
        maxDigits?: number;
        /** Only multiples of it. */
        step?: number;
        /** What an emptied field is saved as; no value when left out. */
        whenEmpty?: number;
        /** Said of a value outside the limits, where bringing it back to them could go unnoticed and do harm. */
        rangeText?: string;
      }
    | { kind: 'switch' }
    | {
        kind: 'date';
        /** The field that holds the first day which may be chosen here. */
        notBefore?: keyof Values & string;
      }
    | {
        kind: 'choice';
        options: readonly { value: string; label: string }[];
        clearable?: boolean;
        /** What the options are read with. */
        query?: QueryLike<readonly unknown[]>;
      }
    /** `most` is 90 for a latitude, 180 for a longitude. */
    | { kind: 'degrees'; most: number }
  );

const isBlank = (value: unknown) =>
  value === null || value === undefined || (typeof value === 'string' && value.trim() === '');

const isOutside = (value: number | null, { min, max }: { min?: number; max?: number }) =>
  value !== null && ((min !== undefined && value < min) || (max !== undefined && value > max));

export const isRequired = <Values extends object>(
  { required, requiredIf }: RecordField<Values>,
  values: Values,
): boolean => required || (requiredIf !== undefined && values[requiredIf] === true);

/** The text to show under each field that keeps the record from being saved. */
export function fieldErrors<Values extends object>(
  fields: readonly RecordField<Values>[],
  values: Values,
  isStored = false,
) {
  const errors: Partial<Record<string, string>> = {};
  for (const field of fields) {
    const { name, fixed, requiredText = 'Preencha este campo' } = field;
    // Nobody could fill a field that only can be read.
    if (fixed && isStored) continue;
    const value = values[name as keyof Values];
    if (isRequired(field, values) && isBlank(value)) errors[name] = requiredText;
    if ('faultOf' in field && !isBlank(value)) {
      const fault = field.faultOf?.(String(value));
      if (fault) errors[name] = fault;
    }
    if (field.kind === 'degrees' && Number.isNaN(value)) errors[name] = 'Coordenada inválida';
    if ('rangeText' in field && isOutside(value as number | null, field)) errors[name] = field.rangeText;
    if ('step' in field && field.step && !Number.isInteger(Number(value) / field.step)) {
      errors[name] = `Use passos de ${formatNumber(field.step, 2)}`;
    }
    // Typing stops at the limit; what was looked up or imported may go beyond it.
    const most = 'maxLength' in field ? field.maxLength : undefined;
    if (most && typeof value === 'string' && value.length > most)
      errors[name] = `No máximo ${most} caracteres`;
  }
  return errors;
}

/** The record to save: emptied numbers take the value that stands for them. */
export function settledValues<Values extends object>(
  fields: readonly RecordField<Values>[],
  values: Values,
): Values {
  const settled = { ...values } as Record<string, unknown>;
  for (const field of fields) {
    if ('whenEmpty' in field && isBlank(settled[field.name])) settled[field.name] = field.whenEmpty;
  }
  return settled as Values;
}

/** A fault is told until its field changes; whether all is well is for the next attempt to say. */
export const errorsAfterChange = <Errors extends object>(errors: Errors, changes: object) =>
  Object.fromEntries(Object.entries(errors).filter(([name]) => !(name in changes))) as Errors;

/** The stored record as a form shows it: what is missing takes the value of a new record, 0 and "no" stay. */
export function loadedValues<Values extends object>(
  defaults: Values,
  stored: { [Name in keyof Values]?: Values[Name] | null } | null | undefined,
): Values {
  const loaded = { ...defaults };
  if (!stored) return loaded;
  for (const name of Object.keys(defaults) as (keyof Values)[]) {
    loaded[name] = stored[name] ?? defaults[name];
  }
  return loaded;
}

/** Marks the fields, mostly the code, whose value belongs to another record; none for any other failure. */
export function takenFieldErrors(error: unknown, names: readonly string[]): Partial<Record<string, string>> {
  // The table's own name may hold that of a column.
  const columns = takenConstraintOf(error)?.split('tenant_id').at(-1);
  const taken = names.filter((name) => columns?.includes(`_${name}_`));
  return Object.fromEntries(taken.map((name) => [name, 'Outro registro já usa este valor']));
}
