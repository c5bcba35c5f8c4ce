/*
 * Draws one control for a custom field, picked by its `data_type`, and narrows the loosely typed
 * `value` to the shape that control takes. The current value stays with the caller: edits go
 * through `change`, which marks the form as changed and then passes the new value up. Only the
 * JSON box differs, since it keeps its own text after it is mounted. Values are expected in the
 * form that `coerceCustomFieldValue` gives, so numbers arrive as numbers and several choices as an
 * array.
 */
import { Input, Switch, Text, Textarea, TextInput } from '@mantine/core';
import { DateTimePicker } from '@mantine/dates';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SelectField } from '@/kit/pickers/SelectField';
import type { CustomField } from '../rules/customField';

type Props = { field: CustomField; value: unknown; onChange: (value: unknown) => void };

/**
 * A numeric string gives null here: "12" shows as empty, while 12 shows as 12. NaN, which parsing
 * a text without digits yields, is emptied as well.
 */
const numberOf = (value: unknown) => (typeof value === 'number' && !Number.isNaN(value) ? value : null);
/**
 * Booleans, arrays, objects and null become an empty text instead of something like "[object
 * Object]".
 */
const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/**
 * Half-typed JSON is passed on as plain text: `{"a":` stays that string until a later keystroke
 * makes it parse, and from then on the value is an object. An empty box needs its own check
 * because `JSON.parse('')` throws, and it would otherwise give '' instead of null.
 */
function readJson(text: string): unknown {
  if (text === '') return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** The control that fits a field's type; an emptied one gives null. */
export function CustomFieldInput({ field, value, onChange }: Props) {
  const markChanged = useMarkChanged();
  const change = (next: unknown) => {
    markChanged();
    onChange(next);
  };
  // Inactive options cannot be picked any more, though the field still carries them; a stored
  // value is not changed by this.
  const options = field.options.filter(({ active }) => active);
  const shared = {
    label: field.label,
    required: field.required,
    description: field.help_text ?? undefined,
  };
  switch (field.data_type) {
    case 'int':
      return <DecimalField {...shared} maxDigits={0} value={numberOf(value)} onChange={change} />;
    case 'decimal':
      return <DecimalField {...shared} maxDigits={6} value={numberOf(value)} onChange={change} />;
    // A value never set looks the same as false; the first click stores a real boolean.
    case 'bool':
      return (
        <Input.Wrapper {...shared} id={`cf-${field.id}`}>
          <Switch
            id={`cf-${field.id}`}
            mt={6}
            label={value === true ? 'Sim' : 'Não'}
            checked={value === true}
            onChange={(event) => change(event.currentTarget.checked)}
          />
        </Input.Wrapper>
      );
    // Cutting to ten characters leaves the day of a longer timestamp: "2024-05-01T10:30" becomes
    // "2024-05-01". An empty text turns into null.
    case 'date':
      return <DateField {...shared} clearable value={textOf(value).slice(0, 10) || null} onChange={change} />;
    case 'datetime':
      return (
        <DateTimePicker
          label={field.label}
          withAsterisk={field.required}
          description={field.help_text}
          clearable
          placeholder="dd/mm/aaaa hh:mm"
          valueFormat="DD/MM/YYYY HH:mm"
          value={textOf(value) || null}
          onChange={change}
        />
      );
    // A field that is not required gets an extra first entry with the value '', which `change`
    // receives as null, so "none" is stored one way whether it is picked or cleared.
    case 'select':
      return (
        <SelectField
          {...shared}
          placeholder={`Selecione ${field.label.toLowerCase()}`}
          clearable={!field.required}
          options={[
            ...(field.required ? [] : [{ value: '', label: '— Nenhum —' }]),
            ...options.map((option) => ({ value: option.value, label: option.label })),
          ]}
          value={textOf(value) || null}
          onChange={(chosen) => change(chosen || null)}
        />
      );
    // Anything but an array counts as nothing chosen, and members are compared as text, so [1, 2]
    // is passed as ["1", "2"]. The hint about missing options also appears when all of them are
    // inactive.
    case 'multiselect':
      return (
        <Input.Wrapper {...shared} labelElement="div">
          {options.length === 0 ? (
            <Text size="sm" c="dimmed">
              Sem opções configuradas
            </Text>
          ) : (
            <FilterChips
              label={field.label}
              multiple
              options={options}
              value={Array.isArray(value) ? value.map(String) : []}
              onChange={change}
            />
          )}
        </Input.Wrapper>
      );
    // The code is typed by hand; the target entity only changes the placeholder, and nothing here
    // looks the code up.
    case 'lookup':
      return (
        <TextInput
          {...shared}
          placeholder={`Código de ${field.lookup_entity ?? 'entidade'}`}
          value={textOf(value)}
          onChange={(event) => change(event.currentTarget.value || null)}
        />
      );
    case 'json':
      return (
        <Textarea
          {...shared}
          rows={3}
          placeholder="JSON válido"
          styles={{ input: { fontFamily: 'monospace' } }}
          defaultValue={
            typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value, null, 2)
          }
          // Rewriting the text while it is typed would move the caret.
          onChange={(event) => change(readJson(event.currentTarget.value))}
        />
      );
    // Serves 'text' and also a type that no case knows, so such a field can still be edited as
    // text.
    default:
      return (
        <TextInput
          {...shared}
          placeholder={field.help_text || `Digite ${field.label.toLowerCase()}`}
          value={textOf(value)}
          onChange={(event) => change(event.currentTarget.value || null)}
        />
      );
  }
}
