/*
 * Registers one more table for a company's synchronisation and tells the parent its key. Name and
 * label are kept here, saved through the tenant's mutation, and the parent hears of the key once
 * closeWhenDone runs its follow-up.
 */
import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { useSaveWorkspaceSyncCustomTable } from '../data/workspaceSync';

type Props = { tenantId: string; opened: boolean; onClose: () => void; onAdd: (key: string) => void };

export function NewSyncTableDialog({ tenantId, opened, onClose, onAdd }: Props) {
  const [name, setName] = useState('');
  const [label, setLabel] = useState('');
  const save = useSaveWorkspaceSyncCustomTable(tenantId);
  // The dialog stays in use between openings, so what was typed last time is cleared here.
  useOnOpen(opened, () => {
    setName('');
    setLabel('');
  });
  // One trimmed key serves the submit button, the save and onAdd: " impostos_produto " is saved
  // and announced as "impostos_produto", and spaces alone keep the button disabled.
  const key = name.trim();
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Adicionar Tabela de Sincronização"
      submitLabel="Adicionar"
      submitDisabled={!key}
      busy={save.isPending}
      onSubmit={() =>
        closeWhenDone(save.mutateAsync({ table_key: key, table_label: label || name }), () => {
          onAdd(key);
          onClose();
        })
      }
    >
      <TextInput
        label="Nome da tabela (no banco local)"
        placeholder="ex: impostos_produto"
        value={name}
        onChange={(event) => setName(event.currentTarget.value)}
      />
      <TextInput
        label="Label (nome amigável)"
        placeholder="ex: Impostos por Produto"
        value={label}
        onChange={(event) => setLabel(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
