/*
 * Creates or edits one custom field together with its options. Opening fills the form from the
 * given field or from defaults; submitting checks the input, writes the field and then its
 * options, which need the field's id. Ids are put into state as soon as they are known, so a
 * repeated attempt continues with what is stored. Removing a stored option does not wait for the
 * submit: it is deleted as soon as the user confirms.
 */
import { Group, SimpleGrid, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { useCustomFieldMutations } from '../data/customFields';
import {
  type CustomField,
  customFieldDataTypes,
  customFieldLookupTargets,
  type EntityType,
  hasOptions,
  slugifyCustomFieldKey,
} from '../rules/customField';
import { type DraftOption, FieldOptions } from './FieldOptions';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  entityType: EntityType;
  /** None for a new field. */
  editingField: CustomField | null;
};

/**
 * The lookup settings are filled in even though the type starts as 'text', so switching to
 * 'lookup' begins with a matching set. Until then save writes them as null.
 */
const newField = {
  label: '',
  key: '',
  data_type: 'text',
  required: false,
  help_text: '',
  active: true,
  lookup_entity: 'vendedores',
  lookup_match_field: 'codigo',
  lookup_label_field: 'nome',
};
/**
 * Inferred from the defaults: each text is a plain string and never null, which is what the inputs
 * need.
 */
type Draft = typeof newField;

/**
 * Turns nullable columns into input values. A field that is no lookup gets the default lookup
 * settings, ready in case its type is changed.
 */
const draftOf = (field: CustomField): Draft => ({
  label: field.label,
  key: field.key,
  data_type: field.data_type,
  required: field.required,
  help_text: field.help_text ?? '',
  active: field.active,
  lookup_entity: field.lookup_entity ?? newField.lookup_entity,
  lookup_match_field: field.lookup_match_field ?? newField.lookup_match_field,
  lookup_label_field: field.lookup_label_field ?? newField.lookup_label_field,
});

export function CustomFieldEditorDialog({ open, onOpenChange, entityType, editingField }: Props) {
  const [draft, setDraft] = useState(newField);
  const [options, setOptions] = useState<DraftOption[]>([]);
  // While false, the key follows the label. Editing starts with true, so a new label does not
  // change a key that is already stored.
  const [isKeyTyped, setIsKeyTyped] = useState(false);
  // Set by FieldOptions and read only in submit, where it stops a save that would lose the typed
  // text.
  const [isOptionTyped, setIsOptionTyped] = useState(false);
  /** Of a field that this dialog has saved already: a second attempt goes on with it. */
  const [savedId, setSavedId] = useState<string | null>(null);
  const { create, update, createOption, updateOption, deleteOption } = useCustomFieldMutations();
  // All state is set back together, savedId included: one left over from an earlier field would
  // send a new field down the update path and overwrite that earlier one.
  useOnOpen(open, () => {
    setDraft(editingField ? draftOf(editingField) : newField);
    setOptions(editingField?.options ?? []);
    setIsKeyTyped(editingField !== null);
    setIsOptionTyped(false);
    setSavedId(editingField?.id ?? null);
  });
  // Merges into the latest draft rather than the rendered one, so two changes in a row do not undo
  // each other.
  const change = (changes: Partial<Draft>) => setDraft((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);

  async function save() {
    const { lookup_entity, lookup_match_field, lookup_label_field, ...own } = draft;
    const isLookup = draft.data_type === 'lookup';
    // Brings the draft into the shape of the row. The label " Segmento " loses its spaces, an
    // empty help text becomes null, and a type other than 'lookup' clears the three lookup
    // columns. An edited field keeps its place, while a new one gets 0.
    const columns = {
      ...own,
      entity_type: entityType,
      label: draft.label.trim(),
      key: draft.key.trim(),
      help_text: draft.help_text || null,
      lookup_entity: isLookup ? lookup_entity : null,
      lookup_match_field: isLookup ? lookup_match_field : null,
      lookup_label_field: isLookup ? lookup_label_field : null,
      order_index: editingField?.order_index ?? 0,
      default_value: null,
      validation_json: null,
      visibility_json: null,
    };
    // A local copy, because setSavedId does not change savedId within this run and the options
    // need the id right away.
    let fieldId = savedId;
    if (fieldId) {
      // In a second attempt at a new field there is no editingField, so the comparison runs
      // against an empty object.
      const changes = changedColumns(editingField ?? {}, columns);
      // Without changes no request is sent, so the success notice has to come from here.
      if (Object.keys(changes).length > 0) await update.mutateAsync({ id: fieldId, ...changes });
      else notice.success('Campo atualizado');
    }
    if (!fieldId) {
      fieldId = await create.mutateAsync(columns);
      // Has to come before the options are written, because a failure among them ends save at that
      // point.
      setSavedId(fieldId);
    }
    // For a type without options the list is not written. It stays in state, so switching back
    // within the same dialog shows it again.
    if (hasOptions(draft.data_type)) await saveOptions(fieldId);
  }

  // Writes one option after another and stops at the first failure. Those already written keep
  // their ids in state, and the rest are left for the next attempt.
  async function saveOptions(fieldId: string) {
    for (const [position, { id, value, label, active, order_index }] of options.entries()) {
      if (id) {
        // Finds only options that came with the field. One created by an earlier attempt has no
        // stored counterpart here and is compared with an empty object.
        const stored = editingField?.options.find((option) => option.id === id);
        const changes = changedColumns(stored ?? {}, { value, label, active });
        if (Object.keys(changes).length > 0) await updateOption.mutateAsync({ id, ...changes });
      }
      if (!id) {
        // Options that were taken out again before the first save leave no gaps, and no place twice.
        const place = editingField ? order_index : position;
        // In a new field, adding three options and taking out the second gives places 0 and 1. In
        // an edited field each option keeps the order_index it carries.
        const option = { field_id: fieldId, value, label, active, order_index: place };
        const newId = await createOption.mutateAsync(option);
        // An unsaved option has no id to be found by, so its position identifies it. With the id
        // in place, another attempt updates the option where it would otherwise create it twice.
        setOptions((before) => before.map((one, at) => (at === position ? { ...one, id: newId } : one)));
      }
    }
  }

  // Stops at the first problem with a notice, before anything is written. Label and key are tested
  // trimmed, so one made of spaces counts as missing.
  function submit() {
    if (!draft.label.trim()) return notice.error('Label é obrigatório');
    if (!draft.key.trim()) return notice.error('Chave é obrigatória');
    // Matters only for a type with options: for the others the option input is not on screen, and
    // the user could not clear it.
    if (isOptionTyped && hasOptions(draft.data_type)) {
      return notice.error('Adicione a opção digitada ou apague-a antes de salvar');
    }
    // Calling save() starts the writing at once, so the checks have to stand above this line.
    return closeWhenDone(save(), close);
  }

  // A draft without an id exists only in this dialog and goes without a question. A stored one is
  // confirmed and deleted right away, so closing the dialog without saving does not bring it back.
  async function removeOption(option: DraftOption) {
    if (option.id) {
      const isSure = await confirmDeletion({
        title: 'Remover opção?',
        message: option.label,
        confirmLabel: 'Remover',
      });
      if (!isSure) return;
      // Awaited before the list changes: if the deletion fails, the option stays visible.
      await deleteOption.mutateAsync(option.id);
    }
    // Compares the objects themselves, because several unsaved options may all lack an id.
    setOptions((before) => before.filter((one) => one !== option));
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={editingField ? 'Editar campo' : 'Novo campo personalizado'}
      submitLabel={editingField ? 'Salvar' : 'Criar campo'}
      onSubmit={submit}
    >
      <TextInput
        label="Label"
        withAsterisk
        placeholder="ex: Segmento de Mercado"
        value={draft.label}
        onChange={({ currentTarget: { value: label } }) =>
          change(isKeyTyped ? { label } : { label, key: slugifyCustomFieldKey(label) })
        }
      />
      <TextInput
        label="Chave (slug)"
        withAsterisk
        placeholder="ex: segmento_mercado"
        description="Identificador único por entidade. Apenas letras, números e underscore."
        styles={{ input: { fontFamily: 'monospace' } }}
        value={draft.key}
        onChange={(event) => {
          // From the first keystroke here the label no longer overwrites the key, even if the key
          // is emptied again.
          setIsKeyTyped(true);
          change({ key: event.currentTarget.value });
        }}
      />
      <SelectField
        label="Tipo de dado"
        options={customFieldDataTypes.map(({ type, label }) => ({ value: type, label }))}
        value={draft.data_type}
        onChange={(type) => change({ data_type: type ?? 'text' })}
      />
      {draft.data_type === 'lookup' && <LookupSettings draft={draft} change={change} />}
      {hasOptions(draft.data_type) && (
        <FieldOptions
          options={options}
          onChange={setOptions}
          onRemove={(option) => void removeOption(option)}
          onTypedChange={setIsOptionTyped}
        />
      )}
      <Textarea
        label="Texto de ajuda"
        rows={2}
        placeholder="Instrução opcional para o usuário"
        value={draft.help_text}
        onChange={(event) => change({ help_text: event.currentTarget.value })}
      />
      <Group gap="xl">
        <Switch
          label="Obrigatório"
          checked={draft.required}
          onChange={(event) => change({ required: event.currentTarget.checked })}
        />
        <Switch
          label="Ativo"
          checked={draft.active}
          onChange={(event) => change({ active: event.currentTarget.checked })}
        />
      </Group>
    </FormDialog>
  );
}

/**
 * Has no state of its own; the settings live in the dialog's draft and so survive a switch of type
 * and back.
 */
type LookupProps = { draft: Draft; change: (changes: Partial<Draft>) => void };

const LookupSettings = ({ draft, change }: LookupProps) => (
  <Stack gap="sm">
    <Text fw={650}>Configuração do Lookup</Text>
    <SelectField
      label="Entidade de origem"
      options={customFieldLookupTargets.map(({ target, label }) => ({ value: target, label }))}
      value={draft.lookup_entity}
      onChange={(chosen) => {
        // A new source brings its own match and display columns, replacing what was typed in the
        // two inputs, because column names of one source need not exist in another.
        const known = customFieldLookupTargets.find(({ target }) => target === chosen);
        // A cleared or unknown choice leaves the draft as it was, so the source is never empty.
        if (!known) return;
        // All three go in one change, so the draft does not pair one source with the columns of
        // another.
        change({
          lookup_entity: known.target,
          lookup_match_field: known.match,
          lookup_label_field: known.display,
        });
      }}
    />
    <SimpleGrid cols={2}>
      <TextInput
        label="Campo de match"
        placeholder="ex: codigo"
        value={draft.lookup_match_field}
        onChange={(event) => change({ lookup_match_field: event.currentTarget.value })}
      />
      <TextInput
        label="Campo de exibição"
        placeholder="ex: nome"
        value={draft.lookup_label_field}
        onChange={(event) => change({ lookup_label_field: event.currentTarget.value })}
      />
    </SimpleGrid>
  </Stack>
);
