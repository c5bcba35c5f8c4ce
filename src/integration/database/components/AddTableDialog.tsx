/*
 * Lets the user pick one of the company's tables and give it a display name, then adds both to the
 * synchronisation through the panel's custom tables. Tables already in the panel are left out of
 * the choice, and choosing one proposes a label that can still be edited. The dialog closes
 * through closeWhenDone, which is handed the pending write.
 */
import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { useQuery } from '@/backend/queries';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { capitalize } from '@/shared/text';
import { publicTablesQuery } from '../../data/tables';
import type { SyncPanel } from './useSyncPanel';

/**
 * Turns a key into a readable label by capitalizing its underscore-separated words:
 * grupos_produtos becomes "Grupos Produtos".
 */
const labelOf = (key: string) => key.split('_').map(capitalize).join(' ');

export function AddTableDialog({ open, onOpenChange, sync }: DialogState & { sync: SyncPanel }) {
  const query = useQuery({ ...publicTablesQuery, enabled: open });
  const [key, setKey] = useState<string | null>(null);
  const [label, setLabel] = useState('');
  // Clears the choice and label of an earlier visit at each opening.
  useOnOpen(open, () => {
    setKey(null);
    setLabel('');
  });
  // Holds the keys the panel already has, standard or added, so that no table can be chosen twice.
  const listed = new Set(sync.tables.map((table) => table.key));
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Adicionar Tabela à Sincronização"
      submitLabel="Adicionar"
      submitDisabled={key === null}
      onSubmit={() =>
        closeWhenDone(sync.customTables.add.mutateAsync({ key: key!, label: label.trim() || key! }), () =>
          onOpenChange(false),
        )
      }
    >
      <p className={parts.quiet}>
        Selecione uma tabela existente no sistema para incluí-la na sincronização.
      </p>
      <SelectField
        label="Tabela"
        placeholder="Pesquisar tabela..."
        emptyText="Nenhuma tabela encontrada"
        query={query}
        options={
          query.data?.filter((name) => !listed.has(name)).map((value) => ({ value, label: value })) ?? []
        }
        value={key}
        onChange={(chosen) => {
          // A new choice replaces even a label typed by hand, and clearing the choice empties it.
          setKey(chosen);
          setLabel(chosen ? labelOf(chosen) : '');
        }}
      />
      <TextInput
        label="Nome de exibição"
        placeholder="ex: Categorias de Produto"
        value={label}
        onChange={({ currentTarget }) => setLabel(currentTarget.value)}
      />
    </FormDialog>
  );
}
