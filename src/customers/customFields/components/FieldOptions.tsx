/*
 * Lists the options of a custom field and offers two boxes for adding another. The list belongs to
 * the caller: adding hands it a new array, and removing hands it the option concerned, so nothing
 * disappears here until the caller passes a shorter list. Only the text of the option being typed
 * is state of this component, and the caller is told whether any such text is waiting.
 */
import { ActionIcon, Code, Group, Stack, Text, TextInput } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { notice } from '@/shared/notices';

/** An option without id was not saved yet. */
export type DraftOption = { id?: string; value: string; label: string; order_index: number; active: boolean };

type Props = {
  options: readonly DraftOption[];
  onChange: (options: DraftOption[]) => void;
  onRemove: (option: DraftOption) => void;
  /** Whether an option is typed that has not been added. */
  onTypedChange: (isTyped: boolean) => void;
};

/** What can be chosen in a custom field. */
export function FieldOptions({ options, onChange, onRemove, onTypedChange }: Props) {
  const [value, setValue] = useState('');
  const [label, setLabel] = useState('');
  const markChanged = useMarkChanged();

  // Both boxes write through here, so the caller's flag follows each keystroke. Blanks alone do
  // not count as typed: " " and "" together trim to nothing and report false.
  function type(next: { value: string; label: string }) {
    setValue(next.value);
    setLabel(next.label);
    onTypedChange(`${next.value}${next.label}`.trim() !== '');
  }

  // The value is checked before the label, and the first one missing ends the call with a notice,
  // leaving the typed text and the list as they were.
  function add() {
    if (!value.trim()) return notice.error('Informe o valor da opção');
    if (!label.trim()) return notice.error('Informe o rótulo da opção');
    markChanged();
    // The new option goes to the end: with three options present it gets `order_index` 3. It has
    // no id, which marks it as unsaved.
    onChange([
      ...options,
      { value: value.trim(), label: label.trim(), order_index: options.length, active: true },
    ]);
    // Emptying through `type` instead of the two setters also tells the caller that nothing is
    // left waiting.
    type({ value: '', label: '' });
  }

  /** Enter adds the option: it is not meant to save the field yet. */
  const addOnEnter = (event: { key: string; preventDefault: () => void }) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    add();
  };

  // An unsaved option has no id to serve as key, so its value and place stand in for it.
  return (
    <Stack gap="xs">
      <Text fw={650}>Opções</Text>
      {options.map((option) => (
        <Group key={option.id ?? `${option.value}-${option.order_index}`} gap="sm" wrap="nowrap">
          <Code>{option.value}</Code>
          <Text style={{ flex: 1 }}>{option.label}</Text>
          <ActionIcon aria-label={`Remover ${option.label}`} onClick={() => onRemove(option)}>
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </Group>
      ))}
      <Group gap="xs" wrap="nowrap">
        <TextInput
          aria-label="Valor da opção"
          placeholder="valor"
          style={{ flex: 1 }}
          value={value}
          onChange={(event) => type({ value: event.currentTarget.value, label })}
          onKeyDown={addOnEnter}
        />
        <TextInput
          aria-label="Rótulo da opção"
          placeholder="rótulo"
          style={{ flex: 1 }}
          value={label}
          onChange={(event) => type({ value, label: event.currentTarget.value })}
          onKeyDown={addOnEnter}
        />
        <ActionIcon variant="light" color="accent" aria-label="Adicionar opção" onClick={add}>
          <IconPlus size={20} aria-hidden />
        </ActionIcon>
      </Group>
    </Stack>
  );
}
