/*
 * Lists one company's webhooks and lets the console create, edit and delete them. RecordList owns
 * the list and opens RecordDialog with its state; reading, saving and deleting come from
 * `workspaceWebhooks`, bound to the tenant id. Only the name, the target table and the active flag
 * can be edited.
 */
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import { nameColumn } from '@/kit/records/recordCells';
import { formatDateTime } from '@/shared/dates';
import type { RecordField } from '@/shared/recordForm';
import { workspaceWebhooks } from '../data/workspaceRecords';
import { YesNoBadge } from './YesNoBadge';

/**
 * The cast widens `target_table` to allow null, since a stored webhook may have none and `fields`
 * takes its type from here.
 */
const defaults = { nome: '', target_table: '' as string | null, ativo: true };
const fields: readonly RecordField<typeof defaults>[] = [
  { name: 'nome', label: 'Nome', kind: 'text' },
  { name: 'target_table', label: 'Tabela Alvo', kind: 'text' },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

/**
 * The dialog edits the target table as text, so `toColumns` saves an emptied field as null, while
 * 'clientes' is passed on unchanged.
 */
export function WorkspaceWebhooksPanel({ tenantId }: { tenantId: string }) {
  const remove = workspaceWebhooks.useDelete(tenantId);
  return (
    <RecordList
      title="Webhooks"
      description="Receba dados via POST de sistemas externos (ERPs, CRMs, etc.)"
      newLabel="Novo Webhook"
      query={workspaceWebhooks.useAll(tenantId)}
      nameOf={({ nome }) => nome}
      empty={{ title: 'Nenhum webhook configurado' }}
      columns={[
        nameColumn(),
        { key: 'tabela', title: 'Tabela Alvo', cell: ({ target_table }) => target_table || '—' },
        {
          key: 'ultimo',
          title: 'Último Recebimento',
          // Null until something has been received, hence the dash.
          cell: ({ last_received_at }) => (last_received_at ? formatDateTime(last_received_at) : '—'),
        },
        { key: 'ativo', title: 'Ativo', cell: ({ ativo }) => <YesNoBadge isYes={ativo} /> },
      ]}
      deletion={{
        title: 'Confirmar exclusão',
        message: 'Tem certeza que deseja remover este webhook?',
        // Only the id is passed on, although the list hands over the whole row.
        remove: ({ id }) => remove.mutate({ id }),
      }}
      dialog={({ editing, ...state }) => (
        <RecordDialog
          {...state}
          titles={['Novo Webhook', 'Editar Webhook']}
          submitLabels={['Salvar', 'Salvar']}
          fields={fields}
          defaults={defaults}
          stored={editing}
          toColumns={({ target_table, ...form }) => ({ ...form, target_table: target_table || null })}
          writes={workspaceWebhooks.writesOf(tenantId)}
        />
      )}
    />
  );
}
