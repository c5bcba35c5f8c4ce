/*
 * Creates or edits a webhook in a dialog with tabs. All fields live in one form state above the
 * tabs, so what was typed survives a change of tab although the hidden panels are unmounted. On
 * submit the form goes to the save hook together with an id and, for an existing webhook, the form
 * as it was seen, which is what tells an update from an insert. The dialog is handed to its close
 * function along with the pending save.
 */
import { Switch, Tabs, Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useTableColumns } from '@/customers/customFields/data/customFields';
import { webhookTables } from '@/integration/rules/tables';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { notice } from '@/shared/notices';
import { useSaveWebhook } from '../data/webhooks';
import { type Webhook, webhookForm } from '../rules/webhook';
import { WebhookEndpoint } from './WebhookEndpoint';
import { WebhookPairs } from './WebhookPairs';
import styles from './webhooks.module.css';

export function WebhookSourceDialog({
  open,
  onOpenChange,
  webhook,
}: DialogState & { webhook: Webhook | null }) {
  // A null webhook gives the blank form. `seen` is the state that the edits are later compared
  // with, and `newId` is the id a new webhook will be stored under.
  const { form, seen, change, newId } = useDialogForm(open, webhookForm(webhook));
  const [tab, setTab] = useState<string | null>('general');
  // The dialog stays mounted while it is closed, so the tab last used would otherwise still be
  // selected at the next opening. For a new webhook that could be "endpoint", which then has
  // neither tab nor panel.
  useOnOpen(open, () => setTab('general'));
  const save = useSaveWebhook();
  // The second argument is false until a table is chosen, as there are no columns to ask for
  // before that. The mapping and the upsert key both choose from this one query.
  const columns = useTableColumns(form.target_table, form.target_table !== '');
  const close = () => onOpenChange(false);

  async function submit() {
    // A name of nothing but spaces counts as missing, because it would be trimmed to an empty one
    // when saved. The return comes before the save, so nothing is written and the form keeps what
    // was typed.
    if (!form.nome.trim()) return notice.error('Nome é obrigatório');
    const id = webhook?.id ?? newId;
    // For a new webhook `webhook && seen` is null, which the save hook takes as an insert. For an
    // existing one it is the form as seen, and the save becomes an update of the columns that
    // differ from it.
    await closeWhenDone(save.mutateAsync({ id, form, seen: webhook && seen }), close);
  }

  // The endpoint tab and its panel hang on the same condition and must appear together: the
  // address is built from the id and token of a stored row, which a new webhook does not have yet.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={webhook ? 'Editar Webhook' : 'Novo Webhook'}
      size="lg"
      submitLabel={webhook ? 'Salvar' : 'Criar Webhook'}
      onSubmit={submit}
    >
      <p className={parts.quiet}>
        {webhook ? 'Edite a configuração do webhook' : 'Configure um endpoint para receber dados via POST'}
      </p>
      <Tabs value={tab} onChange={setTab} keepMounted={false}>
        <Tabs.List aria-label="Webhook" mb="md" className={styles.tabs}>
          <Tabs.Tab value="general">Geral</Tabs.Tab>
          <Tabs.Tab value="mapping">Mapeamento</Tabs.Tab>
          {webhook && <Tabs.Tab value="endpoint">Endpoint</Tabs.Tab>}
          <Tabs.Tab value="advanced">Avançado</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="general" className={styles.panel}>
          <TextInput
            label="Nome *"
            placeholder="Ex: Webhook ERP Pedidos"
            value={form.nome}
            onChange={({ currentTarget }) => change({ nome: currentTarget.value })}
          />
          <Textarea
            label="Descrição"
            placeholder="Descrição do webhook"
            rows={2}
            value={form.description}
            onChange={({ currentTarget }) => change({ description: currentTarget.value })}
          />
          <SelectField
            label="Tabela Destino"
            placeholder="Selecione a tabela"
            options={webhookTables.map(({ key, label }) => ({ value: key, label }))}
            value={form.target_table || null}
            onChange={(target_table) => change({ target_table: target_table ?? '' })}
          />
        </Tabs.Panel>
        <Tabs.Panel value="mapping" className={styles.panel}>
          <WebhookPairs pairs={form.pairs} onChange={(pairs) => change({ pairs })} columns={columns} />
        </Tabs.Panel>
        {webhook && (
          <Tabs.Panel value="endpoint" className={styles.panel}>
            <WebhookEndpoint webhook={webhook} />
          </Tabs.Panel>
        )}
        <Tabs.Panel value="advanced" className={styles.panel}>
          <SelectField
            label="Chave de Upsert"
            description="Coluna usada para identificar registros existentes (upsert)"
            placeholder="Selecione a coluna"
            query={columns}
            toOption={({ column_name }) => ({ value: column_name, label: column_name })}
            value={form.upsert_key}
            valueLabel={form.upsert_key}
            onChange={(key) => change({ upsert_key: key ?? '' })}
          />
          <Textarea
            label="SQL Pós-Importação"
            placeholder="UPDATE ..."
            rows={3}
            classNames={{ input: styles.code }}
            value={form.post_import_sql}
            onChange={({ currentTarget }) => change({ post_import_sql: currentTarget.value })}
          />
          <Switch
            label="Soft Delete ativado"
            description="Cada envio deve trazer a lista inteira: o que não vier nele é marcado como inativo, até vir de novo."
            checked={form.soft_delete_enabled}
            onChange={({ currentTarget }) => change({ soft_delete_enabled: currentTarget.checked })}
          />
        </Tabs.Panel>
      </Tabs>
    </FormDialog>
  );
}
