/*
 * Collects the name, tables, limit and expiry of a new API key, creates it and then shows the full
 * key. Two dialogs share the work: the form, ruled by `open`, and the view of the key, ruled by
 * `fullKey`. Submitting checks the form, turns its strings into column values and hands them to
 * the mutation. Success swaps the first dialog for the second; failure leaves the form open with
 * its input.
 */
import { Alert, Button, Checkbox, Group, SimpleGrid, Stack, TextInput } from '@mantine/core';
import { IconAlertTriangle, IconKey } from '@tabler/icons-react';
import { useState } from 'react';
import { apiKeyTables } from '@/integration/rules/tables';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { toggled } from '@/shared/toggled';
import { useCreateApiKey } from '../data/apiKeys';
import { expiryOf, keyExpiries, requestLimitOf } from '../rules/apiKey';
import styles from './CreateApiKeyDialog.module.css';

/**
 * Limit and expiry stay strings, as the inputs deliver them, until submit converts them. 60 is
 * also what requestLimitOf gives for input it cannot use.
 */
const emptyForm = { name: '', tables: [] as string[], limit: '60', expiry: 'never' };

export function CreateApiKeyDialog() {
  const [open, setOpen] = useState(false);
  const [form, setForm] = useState(emptyForm);
  // Merges into the latest state, so that two changes in a row do not undo each other.
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  // Null keeps the second dialog shut. Closing that dialog sets it back to null, which drops the
  // key from this state.
  const [fullKey, setFullKey] = useState<string | null>(null);
  const create = useCreateApiKey();
  // The reset is handed over as a callback, and the id that comes back is sent along with the
  // columns on submit.
  const id = useOnOpen(open, () => setForm(emptyForm));
  // Comparing lengths is enough, since the form takes its tables from apiKeyTables alone.
  const isAll = form.tables.length === apiKeyTables.length;

  async function submit() {
    const name = form.name.trim();
    if (!name) return notice.error('Informe um nome para a chave');
    if (form.tables.length === 0) return notice.error('Selecione pelo menos uma tabela');
    // A choice without a number of days becomes null, which expiryOf turns into a key without an
    // end.
    const days = keyExpiries.find(({ value }) => value === form.expiry)?.days ?? null;
    // A chosen table such as produtos is stored as produtos:read, and the key list cuts it at the
    // colon again to show the name.
    const columns = {
      name,
      permissions: form.tables.map((table) => `${table}:read`),
      rate_limit: requestLimitOf(form.limit),
      expires_at: expiryOf(days),
    };
    // Both outcomes are handled inside `then`, so a failure neither rejects submit nor closes the
    // form.
    await create.mutateAsync({ id, columns }).then(
      (key) => {
        // The mutation resolves to the full key, and storing it is what opens the second dialog.
        setFullKey(key);
        setOpen(false);
      },
      () => {}, // Its notice has told it.
    );
  }

  return (
    <>
      <Button leftSection={<IconKey size={18} aria-hidden />} onClick={() => setOpen(true)}>
        Gerar Nova Chave
      </Button>
      <FormDialog
        opened={open}
        onClose={() => setOpen(false)}
        title="Nova Chave de API"
        submitLabel={create.isPending ? 'Gerando...' : 'Gerar Chave'}
        onSubmit={submit}
      >
        <TextInput
          label="Nome da Chave"
          placeholder="Ex: ERP Produção"
          value={form.name}
          onChange={({ currentTarget }) => change({ name: currentTarget.value })}
        />
        <fieldset className={styles.tables}>
          <Group justify="space-between" mb="xs">
            <legend>Tabelas Permitidas</legend>
            <Button
              variant="subtle"
              size="compact-sm"
              onClick={() => change({ tables: isAll ? [] : apiKeyTables.map(({ key }) => key) })}
            >
              {isAll ? 'Desmarcar Tudo' : 'Selecionar Tudo'}
            </Button>
          </Group>
          <SimpleGrid cols={2} spacing="xs" className={styles.grid}>
            {apiKeyTables.map((table) => (
              <Checkbox
                key={table.key}
                label={table.label}
                checked={form.tables.includes(table.key)}
                onChange={() => change({ tables: toggled(form.tables, table.key) })}
              />
            ))}
          </SimpleGrid>
        </fieldset>
        <SimpleGrid cols={2}>
          <TextInput
            label="Limite (req/min)"
            type="number"
            min={1}
            max={1000}
            value={form.limit}
            onChange={({ currentTarget }) => change({ limit: currentTarget.value })}
          />
          <SelectField
            label="Expiração"
            options={keyExpiries}
            value={form.expiry}
            onChange={(expiry) => change({ expiry: expiry ?? 'never' })}
          />
        </SimpleGrid>
      </FormDialog>
      <ViewDialog opened={fullKey !== null} onClose={() => setFullKey(null)} title="Chave Gerada">
        <Stack>
          <Alert color="yellow" icon={<IconAlertTriangle size={20} aria-hidden />}>
            Copie esta chave agora. Ela não será exibida novamente!
          </Alert>
          <div className={styles.key}>
            <TextInput
              readOnly
              aria-label="Chave"
              value={fullKey ?? ''}
              classNames={{ input: styles.code }}
              onFocus={({ currentTarget }) => currentTarget.select()}
            />
            <CopyTextButton
              text={fullKey ?? ''}
              label="Copiar chave"
              success="Chave copiada!"
              failure="Não foi possível copiar. Selecione a chave e copie-a antes de fechar"
            />
          </div>
          <Button fullWidth onClick={() => setFullKey(null)}>
            Fechar
          </Button>
        </Stack>
      </ViewDialog>
    </>
  );
}
