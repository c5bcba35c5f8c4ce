/*
 * Asks for a typed phrase before it empties the given tables, then tells which were emptied and
 * which were not. Once the phrase matches, the keys go to `wipeTables`, the data of their tables
 * is refreshed and the dialog closes. One run can end with both notices, since some tables may
 * succeed while others fail.
 */
import { Alert, Badge, Text, TextInput } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { refreshTables } from '@/backend/queries';
import type { TableName } from '@/backend/tableEffects';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { notice } from '@/shared/notices';
import { physicalTable } from '../../rules/tables';
import { wipeTables } from '../data/wipeTables';

/**
 * Compared as typed, without trimming or folding case: "apagar tudo" or a trailing space keeps the
 * button disabled.
 */
const PHRASE = 'APAGAR TUDO';

export function WipeDialog({ open, onOpenChange, keys }: DialogState & { keys: readonly string[] }) {
  const [typed, setTyped] = useState('');
  const queryClient = useQueryClient();
  // Without this, a phrase typed on an earlier opening would still unlock the button.
  useOnOpen(open, () => setTyped(''));

  async function wipe() {
    const { wiped, failed } = await wipeTables(keys);
    // Covers the failed keys too, because a table can lose some of its rows and still be reported
    // as failed. A key need not be a table's name: `estoque` stands for a column of `produtos`.
    void refreshTables(queryClient, ...keys.map((key) => physicalTable(key) as TableName));
    onOpenChange(false);
    if (wiped.length > 0) notice.success(`${wiped.length} tabela(s) limpa(s) com sucesso`);
    if (failed.length > 0)
      notice.error(
        `Erro em ${failed.length} tabela(s): ${failed.map(({ key, message }) => `${key}: ${message}`).join(', ')}`,
      );
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Atenção: Operação Irreversível"
      submitLabel="Apagar Dados"
      submitDisabled={typed !== PHRASE}
      changed={false}
      danger
      onSubmit={wipe}
    >
      <Alert color="red" icon={<IconAlertTriangle aria-hidden />}>
        Você está prestes a apagar TODOS os dados das tabelas selecionadas.
      </Alert>
      <Text fw={600}>Tabelas que serão limpas:</Text>
      <div className={parts.toolbar}>
        {keys.map((key) => (
          <Badge key={key} variant="default" tt="none">
            {key}
          </Badge>
        ))}
      </div>
      <TextInput
        label={
          <>
            Digite <b>{PHRASE}</b> para confirmar:
          </>
        }
        placeholder={PHRASE}
        autoComplete="off"
        value={typed}
        onChange={({ currentTarget }) => setTyped(currentTarget.value)}
      />
    </FormDialog>
  );
}
