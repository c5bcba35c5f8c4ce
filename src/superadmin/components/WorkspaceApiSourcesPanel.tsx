/*
 * Lists a company's REST sources and lets an administrator add, edit or delete them. The shared
 * record list draws the rows and hands the row being edited to the dialog, while reads, writes and
 * deletions all come from the same record set, bound to the tenant id. The field list and the
 * defaults together describe the form.
 */
import { Badge, Text } from '@mantine/core';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import { nameColumn } from '@/kit/records/recordCells';
import type { RecordField } from '@/shared/recordForm';
import { workspaceApiSources } from '../data/workspaceRecords';
import { YesNoBadge } from './YesNoBadge';

/**
 * These are the starting values of a new source, and their type also limits which names the field
 * list may use: a field without a default here does not compile.
 */
const defaults = { nome: '', url: '', method: 'GET', auth_type: 'none', ativo: true };
const fields: readonly RecordField<typeof defaults>[] = [
  { name: 'nome', label: 'Nome', kind: 'text' },
  { name: 'url', label: 'URL', kind: 'text' },
  { name: 'method', label: 'Método', kind: 'text', half: true },
  { name: 'auth_type', label: 'Auth Type', kind: 'text', half: true },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

/**
 * The list also shows target_table, which is not among the form's fields, so the dialog offers no
 * input for it. The two dialog titles are given in the order new, then edit.
 */
export function WorkspaceApiSourcesPanel({ tenantId }: { tenantId: string }) {
  // Hooks bound to the tenant run in this component's own body, including the query passed
  // straight into the list; moving either behind a condition would break the order of hooks.
  const remove = workspaceApiSources.useDelete(tenantId);
  return (
    <RecordList
      title="Fontes de API REST"
      description="Configure endpoints REST para consumir dados de APIs externas"
      newLabel="Nova Fonte"
      query={workspaceApiSources.useAll(tenantId)}
      nameOf={({ nome }) => nome}
      empty={{ title: 'Nenhuma fonte de API configurada' }}
      columns={[
        nameColumn(),
        {
          key: 'url',
          title: 'URL',
          onPhone: 'wide',
          // A long URL is cut at 320 pixels to keep it from widening the table.
          cell: ({ url }) => (
            <Text truncate ff="monospace" size="sm" maw={320}>
              {url}
            </Text>
          ),
        },
        { key: 'metodo', title: 'Método', cell: ({ method }) => <Badge variant="outline">{method}</Badge> },
        { key: 'tabela', title: 'Tabela Alvo', cell: ({ target_table }) => target_table || '—' },
        { key: 'auth', title: 'Auth', cell: ({ auth_type }) => auth_type },
        { key: 'ativo', title: 'Ativo', cell: ({ ativo }) => <YesNoBadge isYes={ativo} /> },
      ]}
      deletion={{
        title: 'Confirmar exclusão',
        message: 'Tem certeza que deseja remover esta fonte de API?',
        remove: ({ id }) => remove.mutate({ id }),
      }}
      dialog={({ editing, ...state }) => (
        <RecordDialog
          {...state}
          titles={['Nova Fonte de API', 'Editar Fonte de API']}
          submitLabels={['Salvar', 'Salvar']}
          fields={fields}
          defaults={defaults}
          stored={editing}
          writes={workspaceApiSources.writesOf(tenantId)}
        />
      )}
    />
  );
}
