/*
 * Creates or edits one dashboard parameter: its SQL name, label, type, default and, for a select,
 * where its choices come from. start spreads the record into form state that holds both sources
 * side by side, and submit folds the one in use back into the single options column. Testing the
 * options query proposes columns for label and value, and the column pickers and the preview wait
 * for a successful test. Choices edits the handwritten list and returns a new list to the form on
 * each change.
 */
import { ActionIcon, Button, Group, NumberInput, Pill, Stack, Switch, Text, TextInput } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import type { Update } from '@/backend/types';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { SelectField } from '@/kit/pickers/SelectField';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { columnsOf } from '@/sql/rules/biReply';
import { useTestRun } from '../data/useTestRun';
import {
  type BiDashboardParameter,
  type BiOptionItem,
  biParameterKinds,
  isQueryParameterOptions,
  placeholderName,
  placeholdersOf,
  storedChoices,
} from '../rules/records';
import styles from './dialogs.module.css';

/**
 * Required takes away the optional marks of the update type, so submit has to name all of these
 * columns, even those it sets to null. The added part narrows name, label and type to plain
 * strings.
 */
export type ParameterChanges = Required<
  Pick<
    Update<'bi_dashboard_parameters'>,
    'name' | 'label' | 'type' | 'default_value' | 'required' | 'order_index' | 'options'
  >
> & { name: string; label: string; type: string };

type Props = {
  opened: boolean;
  onClose: () => void;
  /** The one that is edited; none for a new one. */
  parameter: BiDashboardParameter | null;
  /** Of the parameters that there are, for the place of a new one. */
  count: number;
  /**
   * Serves new and edited parameters alike and gets no id, so the caller has to know which one is
   * open.
   */
  onSave: (changes: ParameterChanges) => Promise<unknown>;
};

/**
 * as const keeps the two values as literals, from which start takes the type of source.
 */
const sources = [
  { value: 'manual', label: 'Manual' },
  { value: 'query', label: 'Query SQL' },
] as const;

/**
 * Without a parameter it gives the values of a new one: type date, required, and placed last. With
 * three parameters there, count 3 becomes its order, after 0, 1 and 2.
 */
const start = (parameter: BiDashboardParameter | null, count: number) => {
  const options = parameter?.options;
  // The shape of options decides the source: a query definition makes it 'query', and whatever
  // else is stored, null included, is read as handwritten choices.
  const fromQuery = isQueryParameterOptions(options) ? options : null;
  // The fallbacks use ?? because an order of 0 and a required of false are real values, which ||
  // would replace.
  return {
    name: parameter?.name ?? '',
    label: parameter?.label ?? '',
    type: parameter?.type ?? 'date',
    defaultValue: parameter?.default_value ?? '',
    required: parameter?.required ?? true,
    order: parameter?.order_index ?? count,
    source: (fromQuery ? 'query' : 'manual') as (typeof sources)[number]['value'],
    choices: fromQuery ? [] : storedChoices(options),
    query: fromQuery?.query ?? '',
    labelColumn: fromQuery?.label_column ?? null,
    valueColumn: fromQuery?.value_column ?? null,
  };
};

export function BiParameterDialog({ opened, onClose, parameter, count, onSave }: Props) {
  // This runs for the first render only; later openings are filled by useOnOpen.
  const [form, setForm] = useState(() => start(parameter, count));
  const run = useTestRun();
  // Nothing here clears run on opening, so it may still hold the columns and rows of an earlier
  // test. This flag keeps them hidden until a test succeeds in the present opening.
  const [isTested, setIsTested] = useState(false);
  useOnOpen(opened, () => {
    // Starts over from the current parameter and count, so edits that were left unsaved at the
    // last closing don't come back.
    setForm(start(parameter, count));
    setIsTested(false);
  });
  // Merges into the latest state rather than the rendered one, so several changes in a row don't
  // undo each other.
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const isSelect = form.type === 'select';
  const isManual = form.source === 'manual';
  // 'nome' stands in while no name is typed, so that the hint always has an example to show. A
  // second placeholder exists only for types that yield two, and the hint then switches to the
  // wording with between.
  const [first, last] = placeholdersOf(form.name || 'nome', form.type);
  // Counts only for a select, where it enables the submit button. Handwritten needs at least one
  // choice; a query needs its text and both columns but no test, so a stored query parameter can
  // be saved right after opening.
  const hasOptions = isManual
    ? form.choices.length > 0
    : !!(form.query.trim() && form.labelColumn && form.valueColumn);

  // Only the source in use is saved: a query typed before switching back to manual is left out,
  // and so are choices when the query is used. Types other than select save null. An empty default
  // is saved as null too, not as ''.
  const submit = () =>
    onSave({
      name: placeholderName(form.name.trim()),
      label: form.label.trim(),
      type: form.type,
      default_value: form.defaultValue || null,
      required: form.required,
      order_index: form.order,
      options: !isSelect
        ? null
        : isManual
          ? form.choices
          : { query: form.query, label_column: form.labelColumn, value_column: form.valueColumn },
    });

  // Reached from the button and from the editor's own run command. Only the button is disabled for
  // blank text, so run.test is also given a message for a missing query.
  async function test() {
    const reply = await run.test(form.query, {
      missing: 'Digite uma query SQL',
      found: 'registros encontrados',
    });
    // Also set when the test fails, which hides the pickers and the preview of an earlier success.
    setIsTested(!!reply);
    if (!reply) return;
    // With two columns the first is proposed for the label and the second for the value. A single
    // column serves as both, and without any column both stay null. This first is another one than
    // the placeholder above.
    const [first = null, second = first] = columnsOf(reply);
    // Fills only what is still null, so columns that were stored or picked before are kept.
    // Reading before instead of form also keeps what was typed while the query ran.
    setForm((before) => ({
      ...before,
      labelColumn: before.labelColumn ?? first,
      valueColumn: before.valueColumn ?? second,
    }));
  }

  const columnOptions = run.columns.map((value) => ({ value, label: value }));
  // The preview shows at most five of these rows: with 8 found there are five pills and then "+3".
  const found = run.reply?.data ?? [];
  // Changing the type away from select empties the handwritten choices and sets the source to
  // manual, but leaves the query text in the form. The default is picked from a list only where
  // handwritten choices exist, and is free text otherwise. The order can be edited only for an
  // existing parameter, as a new one takes its place from count.
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title={parameter ? 'Editar Parâmetro' : 'Adicionar Parâmetro'}
      size="lg"
      submitLabel={parameter ? 'Salvar' : 'Adicionar'}
      submitDisabled={!form.name.trim() || !form.label.trim() || (isSelect && !hasOptions)}
      onSubmit={submit}
    >
      <Stack>
        <TextInput
          label="Nome do Parâmetro"
          withAsterisk
          placeholder="ex: data_inicio"
          // By the day: as a moment, the last day would end when it begins.
          description={
            last
              ? `Use estes nomes no SQL, como em data_pedido::date between ${first} and ${last}`
              : `Use este nome no SQL: ${first}`
          }
          value={form.name}
          onChange={(event) => change({ name: placeholderName(event.currentTarget.value) })}
        />
        <TextInput
          label="Label (exibição)"
          withAsterisk
          placeholder="ex: Data Início"
          value={form.label}
          onChange={(event) => change({ label: event.currentTarget.value })}
        />
        <SelectField
          label="Tipo"
          options={biParameterKinds}
          value={form.type}
          valueLabel={form.type}
          onChange={(type) =>
            change({ type: type ?? 'date', ...(type === 'select' ? {} : { choices: [], source: 'manual' }) })
          }
        />
        {isSelect && (
          <div>
            <span className={styles.caption}>Opções de Seleção *</span>
            <Stack gap="sm">
              <SegmentedFilter
                label="Origem das opções"
                options={sources}
                value={form.source}
                onChange={(source) => change({ source })}
              />
              {isManual ? (
                <Choices choices={form.choices} onChange={(choices) => change({ choices })} />
              ) : (
                <>
                  <SqlEditor
                    label="Query SQL"
                    placeholder="SELECT id, nome FROM vendedores WHERE ativo = true ORDER BY nome"
                    description="A query deve retornar colunas para label e valor das opções."
                    value={form.query}
                    onChange={(query) => change({ query })}
                    onRun={test}
                  />
                  <Button
                    variant="default"
                    loading={run.isRunning}
                    disabled={!form.query.trim()}
                    onClick={test}
                  >
                    Testar Query
                  </Button>
                  {isTested && run.columns.length > 0 && (
                    <div className={styles.pair}>
                      <SelectField
                        label="Coluna Label"
                        placeholder="Selecione..."
                        clearable
                        options={columnOptions}
                        value={form.labelColumn}
                        onChange={(labelColumn) => change({ labelColumn })}
                      />
                      <SelectField
                        label="Coluna Valor"
                        placeholder="Selecione..."
                        clearable
                        options={columnOptions}
                        value={form.valueColumn}
                        onChange={(valueColumn) => change({ valueColumn })}
                      />
                    </div>
                  )}
                  {isTested && found.length > 0 && form.labelColumn && form.valueColumn && (
                    <div>
                      <span className={styles.caption}>Preview das opções:</span>
                      <Group gap={6}>
                        {found.slice(0, 5).map((row, index) => (
                          <Pill key={index}>{String(row[form.labelColumn!] ?? '')}</Pill>
                        ))}
                        {found.length > 5 && <Pill>+{found.length - 5}</Pill>}
                      </Group>
                    </div>
                  )}
                </>
              )}
            </Stack>
          </div>
        )}
        {isSelect && isManual && form.choices.length > 0 ? (
          <SelectField
            label="Valor Padrão"
            placeholder="Nenhum"
            clearable
            options={form.choices}
            value={form.defaultValue || null}
            onChange={(value) => change({ defaultValue: value ?? '' })}
          />
        ) : (
          <TextInput
            label="Valor Padrão"
            placeholder={
              form.type === 'date'
                ? 'YYYY-MM-DD ou deixe vazio'
                : isSelect && !isManual
                  ? 'Valor padrão (será validado)'
                  : 'Valor padrão opcional'
            }
            description={
              form.type === 'date'
                ? 'Deixe vazio para usar a data atual automaticamente'
                : form.type === 'daterange'
                  ? 'Deixe vazio para usar o mês atual automaticamente'
                  : undefined
            }
            value={form.defaultValue}
            onChange={(event) => change({ defaultValue: event.currentTarget.value })}
          />
        )}
        <Switch
          label="Obrigatório"
          checked={form.required}
          onChange={(event) => change({ required: event.currentTarget.checked })}
        />
        {parameter && (
          <NumberInput
            label="Ordem"
            min={0}
            allowDecimal={false}
            value={form.order}
            onChange={(order) => change({ order: Number(order) || 0 })}
          />
        )}
      </Stack>
    </FormDialog>
  );
}

type ChoicesProps = { choices: readonly BiOptionItem[]; onChange: (choices: BiOptionItem[]) => void };

function Choices({ choices, onChange }: ChoicesProps) {
  // These drafts belong to this component and not to the dialog's form, so text that wasn't added
  // is no part of what is saved. They are also gone once the source is switched to the query,
  // which unmounts it.
  const [label, setLabel] = useState('');
  const [value, setValue] = useState('');
  function add() {
    // The button is disabled for a blank label, but Enter gets here regardless of it, so the check
    // is needed here as well.
    if (!label.trim()) return;
    // A label typed as " Ativo " is stored as "Ativo". If the value is blank, it is derived from
    // that trimmed label by placeholderName. The new choice goes last, in a new array, and the
    // given one stays untouched.
    onChange([...choices, { label: label.trim(), value: value.trim() || placeholderName(label.trim()) }]);
    // Both drafts are emptied so that the next choice can be typed right away.
    setLabel('');
    setValue('');
  }
  // Shared by both inputs, so Enter adds the choice from either one.
  const addOnEnter = (event: React.KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    // Inside a form, Enter in a text input submits by default; here it is meant to add a choice
    // and leave the dialog open.
    event.preventDefault();
    add();
  };
  // A pill is removed by its place, not by its value, so of two equal choices only the one clicked
  // goes. The remove button is given a label and aria-hidden false so that screen readers can find
  // it.
  return (
    <>
      {choices.length > 0 && (
        <Group gap={6}>
          {choices.map((choice, place) => (
            <Pill
              key={place}
              size="lg"
              withRemoveButton
              removeButtonProps={{ 'aria-label': `Remover ${choice.label}`, 'aria-hidden': false }}
              onRemove={() => onChange(choices.filter((_, at) => at !== place))}
            >
              {choice.label} ({choice.value})
            </Pill>
          ))}
        </Group>
      )}
      <Group wrap="nowrap" gap="xs">
        <TextInput
          flex={1}
          aria-label="Label da opção"
          placeholder="Label (ex: Ativo)"
          value={label}
          onChange={(event) => setLabel(event.currentTarget.value)}
          onKeyDown={addOnEnter}
        />
        <TextInput
          flex={1}
          aria-label="Valor da opção"
          placeholder="Valor (opcional)"
          value={value}
          onChange={(event) => setValue(event.currentTarget.value)}
          onKeyDown={addOnEnter}
        />
        <ActionIcon aria-label="Adicionar opção" variant="default" disabled={!label.trim()} onClick={add}>
          <IconPlus size={18} aria-hidden />
        </ActionIcon>
      </Group>
      <Text size="sm" c="dimmed">
        Se o valor não for informado, será gerado automaticamente.
      </Text>
    </>
  );
}
