/*
 * Copies the line configuration of another customer type to the type being edited. The pick lives
 * only in local state; on submit it goes to the mutation as the origin with `typeId` as the
 * destination, and closeWhenDone gets the promise together with the callback that closes the
 * dialog.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { useCopyMixIdealTipoCliente } from '../data/idealMixWrites';

type Props = DialogState & {
  typeId: string;
  types: readonly { id: string; codigo: string; descricao: string }[];
};

export function CopyMixDialog({ open, onOpenChange, typeId, types }: Props) {
  // Null means nothing is picked and keeps the submit button disabled, which is what lets the
  // submit handler use `source!`.
  const [source, setSource] = useState<string | null>(null);
  const copy = useCopyMixIdealTipoCliente();
  // The parent keeps this dialog mounted while closed, so without this reset the previous pick
  // would still be there on reopening.
  useOnOpen(open, () => setSource(null));
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Copiar Configuração"
      submitLabel={copy.isPending ? 'Copiando...' : 'Copiar'}
      submitDisabled={!source}
      onSubmit={() =>
        closeWhenDone(copy.mutateAsync({ fromTipoClienteId: source!, toTipoClienteId: typeId }), () =>
          onOpenChange(false),
        )
      }
    >
      <Text>Selecione o tipo de cliente de onde deseja copiar a configuração de linhas.</Text>
      <SelectField
        label="Copiar de:"
        placeholder="Selecione o tipo de cliente"
        options={types.map(({ id, codigo, descricao }) => ({ value: id, label: `${codigo} - ${descricao}` }))}
        value={source}
        onChange={setSource}
      />
    </FormDialog>
  );
}
