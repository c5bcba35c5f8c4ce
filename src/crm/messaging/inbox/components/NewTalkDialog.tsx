/*
 * Starts a talk either with a contact picked from the list or with a name and number typed in. The
 * mode decides which fields are drawn, what must be filled in and which of the two shapes is sent
 * to useStartTalk. On success the id of the talk goes to onStarted; whether that talk is new or
 * was there before makes no difference here.
 */
import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { SelectField } from '@/kit/pickers/SelectField';
import { contactOption, useCrmContactsByName } from '../../../core/data/catalogs';
import { useStartTalk } from '../data/conversations';

/**
 * The values are literal types through as const and have to match the union that the mode state
 * accepts.
 */
const modes = [
  { value: 'existing', label: 'Contato existente' },
  { value: 'new', label: 'Novo' },
] as const;

/**
 * contactId is the contact to begin with, or null to begin with none selected.
 */
type Props = DialogState & { contactId: string | null; onStarted: (conversationId: string) => void };

export function NewTalkDialog({ open, onOpenChange, contactId, onStarted }: Props) {
  const contacts = useCrmContactsByName();
  const start = useStartTalk();
  const [mode, setMode] = useState<'existing' | 'new'>('existing');
  // While this is null the submit button is disabled in the existing mode, and that is what the
  // non-null assertion in onSubmit relies on.
  const [chosen, setChosen] = useState<string | null>(null);
  // May stay blank: the submit check looks at the phone alone, and startTalk stores an empty name
  // as null.
  const [name, setName] = useState('');
  const [phone, setPhone] = useState('');
  // The dialog's state outlives a closing, because open is merely a prop. Without this reset, the
  // words and the choice of the last time would still be there.
  useOnOpen(open, () => {
    setMode('existing');
    setChosen(contactId);
    setName('');
    setPhone('');
  });
  // Both modes keep their own fields, so switching back and forth loses nothing typed or chosen.
  const isNew = mode === 'new';
  const close = () => onOpenChange(false);

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Nova Conversa"
      submitLabel="Iniciar"
      submitDisabled={isNew ? !phone.trim() : !chosen}
      onSubmit={() =>
        closeWhenDone(
          start.mutateAsync(isNew ? { name, phone } : { contactId: chosen! }).then(onStarted),
          close,
        )
      }
    >
      <SegmentedFilter label="Contato" options={modes} value={mode} onChange={setMode} fullWidth />
      {isNew ? (
        <>
          <TextInput
            label="Nome"
            placeholder="Nome do contato"
            value={name}
            onChange={({ currentTarget }) => setName(currentTarget.value)}
          />
          <TextInput
            label="Telefone"
            withAsterisk
            type="tel"
            placeholder="5511999999999"
            value={phone}
            onChange={({ currentTarget }) => setPhone(currentTarget.value)}
          />
        </>
      ) : (
        <SelectField
          label="Selecionar Contato"
          query={contacts}
          toOption={contactOption}
          value={chosen}
          onChange={setChosen}
          placeholder="Selecione..."
          emptyText="Nenhum contato."
        />
      )}
    </FormDialog>
  );
}
