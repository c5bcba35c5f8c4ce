/*
 * Lets the user tick the columns of a customer export and hands the keys to the caller, which does
 * the export itself. The selection lives in the dialog, starts from a preset and must hold at
 * least one key before it can be submitted.
 */
import { Button, Checkbox, Group, SimpleGrid } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { countOf } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { clienteExportFields, type ExportKey, preselectedExportKeys } from '../rules/csv';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onExport: (keys: ExportKey[]) => void;
};

/** Picks the columns of the file; they stand in it in the order in which they were ticked. */
export function ExportFieldsDialog({ open, onOpenChange, onExport }: Props) {
  const [keys, setKeys] = useState(preselectedExportKeys);
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Selecionar Campos para Exportação"
      submitLabel={`Exportar (${countOf(keys.length, 'campo', 'campos')})`}
      submitDisabled={keys.length === 0}
      changed={false}
      onSubmit={() => {
        // A copy is not needed: `keys` is replaced on each change, never altered in place.
        onExport(keys);
        onOpenChange(false);
      }}
    >
      <Group gap="xs">
        <Button
          variant="default"
          size="sm"
          onClick={() => setKeys(clienteExportFields.map(({ key }) => key))}
        >
          Selecionar Todos
        </Button>
        <Button variant="default" size="sm" onClick={() => setKeys([])}>
          Limpar Seleção
        </Button>
      </Group>
      <SimpleGrid cols={2} spacing="sm">
        {clienteExportFields.map(({ key, label }) => (
          <Checkbox
            key={key}
            size="sm"
            label={label}
            checked={keys.includes(key)}
            onChange={() => setKeys(toggled(keys, key))}
          />
        ))}
      </SimpleGrid>
    </FormDialog>
  );
}
