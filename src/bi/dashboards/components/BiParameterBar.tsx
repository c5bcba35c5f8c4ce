/*
 * Shows an input for each dashboard parameter and reports the values, keyed by parameter name, to
 * the parent that holds them. When the parameter list arrives or changes, withDefaults completes
 * the values before they are reported. BiParameterInput chooses the field by type and turns the
 * stored value into what that field takes. Both select types go on to ChoiceInput, whose choices
 * are either stored with the parameter or read by a query of its own.
 */
import { NumberInput, TextInput } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { useEffect } from 'react';
import { useQuery } from '@/backend/queries';
import { DateField } from '@/kit/fields/DateField';
import { PeriodField } from '@/kit/fields/PeriodField';
import { MultiSelectField } from '@/kit/pickers/MultiSelectField';
import { SelectField } from '@/kit/pickers/SelectField';
import type { DayKey } from '@/shared/dates';
import { useBiQuery } from '@/sql/data/useBiQuery';
import {
  type BiDateRange,
  type BiParameterValue,
  type BiParameterValues,
  withDefaults,
} from '../rules/parameters';
import { type BiDashboardParameter, isQueryParameterOptions, storedChoices } from '../rules/records';
import styles from './BiParameterBar.module.css';

type BarProps = {
  /**
   * The effect below runs whenever this array is a new object, so callers should keep its identity
   * stable between renders.
   */
  parameters: readonly BiDashboardParameter[];
  /**
   * Keyed by name, not by id: two parameters of the same name would share one value.
   */
  values: BiParameterValues;
  onChange: (values: BiParameterValues) => void;
};

/** One input for each parameter; every change reaches all widgets at once. */
export function BiParameterBar({ parameters, values, onChange }: BarProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: first values are given once, when the list is read
  useEffect(() => {
    const complete = withDefaults(parameters, values);
    // Compared by identity, so the call is skipped only if withDefaults hands back the very object
    // it was given.
    if (complete !== values) onChange(complete);
  }, [parameters]);
  return (
    <section className={styles.bar} aria-label="Parâmetros">
      {parameters.map((param) => (
        <div key={param.id} className={styles.field} data-period={param.type === 'daterange' || undefined}>
          <BiParameterInput
            param={param}
            value={values[param.name]}
            onChange={(value) => onChange({ ...values, [param.name]: value })}
          />
        </div>
      ))}
    </section>
  );
}

type InputProps = {
  param: BiDashboardParameter;
  value: BiParameterValue;
  onChange: (value: BiParameterValue) => void;
};

/** A stored moment counts as its day. */
const dayOf = (value: unknown): DayKey | null =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value) ? value.slice(0, 10) : null;

function BiParameterInput({ param, value, onChange }: InputProps) {
  // The asterisk is only a mark on the label; no input here refuses an empty value.
  const label = param.required ? `${param.label} *` : param.label;
  // A range or a list, which is an object, gives '' here instead of text like "[object Object]".
  const text = typeof value === 'string' || typeof value === 'number' ? String(value) : '';
  const placeholder = `Digite ${param.label.toLowerCase()}...`;
  switch (param.type) {
    case 'date':
      return (
        <DateField
          label={label}
          value={dayOf(value)}
          placeholder="Selecione uma data"
          clearable
          onChange={(day) => onChange(day ?? undefined)}
        />
      );
    case 'daterange': {
      // typeof null is 'object' as well, so null gets through and the ?. below takes care of it.
      // Lists are objects too and have to be ruled out by name.
      const range = typeof value === 'object' && !Array.isArray(value) ? (value as BiDateRange | null) : null;
      // Each end stands for itself: a missing one is null for the field and undefined in the value
      // reported.
      return (
        <PeriodField
          label={label}
          value={{ from: dayOf(range?.start), to: dayOf(range?.end) }}
          clearable
          onChange={({ from, to }) => onChange({ start: from ?? undefined, end: to ?? undefined })}
        />
      );
    }
    case 'select':
    case 'multiselect':
      // The label already carries its asterisk, so ChoiceInput needn't look at required.
      return <ChoiceInput param={{ ...param, label }} value={value} onChange={onChange} />;
    // Reports text, not a number: typing 12,5 gives '12.5', and an emptied field gives ''. The
    // comma is only how it is displayed.
    case 'number':
      return (
        <NumberInput
          label={label}
          value={text}
          placeholder={placeholder}
          decimalSeparator=","
          hideControls
          onChange={(typed) => onChange(String(typed))}
        />
      );
    // Types without a case of their own are plain text too.
    default:
      return (
        <TextInput
          label={label}
          value={text}
          placeholder={placeholder}
          leftSection={<IconSearch size={16} aria-hidden />}
          onChange={(event) => onChange(event.currentTarget.value)}
        />
      );
  }
}

function ChoiceInput({ param, value, onChange }: InputProps) {
  const query = useBiParameterOptions(param);
  // Handwritten choices come without a query prop at all. With a query, the list is empty until
  // its data is there.
  const options = query ? { query, options: query.data ?? [] } : { options: storedChoices(param.options) };
  if (param.type === 'multiselect')
    return (
      <MultiSelectField
        label={param.label}
        placeholder="Todos"
        {...options}
        value={Array.isArray(value) ? [...value] : []}
        onChange={(chosen) => onChange(chosen)}
      />
    );
  return (
    <SelectField
      label={param.label}
      {...options}
      options={[{ value: '', label: 'Todos' }, ...options.options]}
      value={typeof value === 'string' ? value : ''}
      onChange={(chosen) => onChange(chosen ?? '')}
    />
  );
}

/** The choices that a query of the parameter's own gives; null where they are written by hand. */
function useBiParameterOptions({ options }: BiDashboardParameter) {
  const { executeQuery } = useBiQuery();
  // null for handwritten choices. useQuery is still called then, as hooks must run on each render,
  // and enabled holds it back.
  const definition = isQueryParameterOptions(options) ? options : null;
  // The definition is part of the key, so another SQL text or other column names count as another
  // query with its own result.
  const query = useQuery({
    queryKey: ['bi-parameter-options', definition],
    reads: [],
    enabled: definition !== null,
    staleTime: 0,
    retry: false,
    queryFn: async () => {
      const { query: sql, label_column, value_column } = definition!;
      const reply = await executeQuery(sql);
      // A failed query comes back as a reply, not as an exception. Throwing turns it into the
      // error state of the query that the field is given.
      if (!reply.success) throw new Error(reply.error);
      // A null or absent column becomes ''. With id as the value column and nome as the label, a
      // row of id 7 and a null nome gives the value '7' and an empty label.
      const choices = (reply.data ?? []).map((row) => ({
        label: String(row[label_column] ?? ''),
        value: String(row[value_column] ?? ''),
      }));
      return choices.filter(({ value }) => value !== '');
    },
  });
  return definition && query;
}
