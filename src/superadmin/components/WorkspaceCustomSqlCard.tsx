/*
 * Keeps a company's saved SQL queries and runs them on demand. The record list handles adding,
 * editing and deleting, with the SQL itself edited in a dedicated editor inside the dialog.
 * Running a row sends its text to the workspace backend, and the answer, good or bad, is stored as
 * one result object that the second dialog displays as a table or an error.
 */
import { ActionIcon, Alert, Code, Text } from '@mantine/core';
import { IconPlayerPlay } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import { explainFailure } from '@/shared/errors';
import type { RecordField } from '@/shared/recordForm';
import { countOf } from '@/shared/text';
import { BiResultsTable } from '@/sql/components/BiResultsTable';
import type { SqlRow } from '@/sql/rules/biReply';
import { workspaceCustomSqls } from '../data/workspaceRecords';
import { runWorkspaceQuery } from '../data/workspaceSync';
import { WorkspaceSqlEditor } from './WorkspaceSqlEditor';

/**
 * The SQL has a default but no entry in the field list: the dialog's child draws the editor for it
 * and writes back through the same onChange as the ordinary fields.
 */
const defaults = { name: '', sql: '' };
const fields: readonly RecordField<typeof defaults>[] = [
  { name: 'name', label: 'Nome', kind: 'text', placeholder: 'ex: vw_historico_pedido' },
];

/**
 * Success and failure share this shape. A failure carries no rows and an error text, and the
 * presence of that text decides what the dialog shows.
 */
type Result = { name: string; rows: SqlRow[]; columns?: string[]; error?: string };

export function WorkspaceCustomSqlCard({ tenantId }: { tenantId: string }) {
  const query = workspaceCustomSqls.useAll(tenantId);
  const remove = workspaceCustomSqls.useDelete(tenantId);
  // Holds one row's id, so the spinner follows the query started last.
  const [runningId, setRunningId] = useState<string | null>(null);
  const [result, setResult] = useState<Result | null>(null);
  // Kept apart from the result, so closing the dialog leaves its title and rows in place instead
  // of blanking them while it disappears.
  const [isShown, setIsShown] = useState(false);

  // The failure is caught and turned into a result, so the steps after the request run either way:
  // the spinner stops and the dialog opens.
  async function run({ id, name, sql }: { id: string; name: string; sql: string }) {
    setRunningId(id);
    const answer = await runWorkspaceQuery(tenantId, sql).catch((error) => ({
      rows: [],
      error: explainFailure(error),
    }));
    // Clears the spinner only if it still belongs to this run. Start A, then B: when A returns,
    // the current id is B and stays; when B returns, it becomes null.
    setRunningId((current) => (current === id ? null : current));
    // The name is taken from the row that was run, not from the present state, so the title fits
    // the rows even when two runs overlap.
    setResult({ name, ...answer });
    setIsShown(true);
  }

  return (
    <>
      <RecordList
        title="SQLs Customizados"
        newLabel="Nova Consulta SQL"
        query={query}
        nameOf={({ name }) => name}
        empty={{ title: 'Nenhuma consulta SQL' }}
        columns={[
          { key: 'nome', title: 'Nome', onPhone: 'title', cell: ({ name }) => name },
          {
            key: 'sql',
            title: 'SQL',
            isMain: true,
            onPhone: 'wide',
            // Shortened to one line for the list; the full text is passed to the editor when the
            // row is opened.
            cell: ({ sql }) => (
              <Text truncate ff="monospace" size="sm" maw={480}>
                {sql}
              </Text>
            ),
          },
        ]}
        rowActions={(row) => (
          <ActionIcon
            aria-label={`Executar ${row.name}`}
            title="Executar consulta"
            loading={runningId === row.id}
            onClick={() => run(row)}
          >
            <IconPlayerPlay size={19} aria-hidden />
          </ActionIcon>
        )}
        deletion={{
          title: 'Confirmar exclusão',
          message: 'Tem certeza que deseja remover este SQL customizado?',
          remove: ({ id }) => remove.mutate({ id }),
        }}
        dialog={({ editing, ...state }) => (
          <RecordDialog
            {...state}
            titles={['Nova Consulta SQL', 'Editar Consulta SQL']}
            submitLabels={['Salvar', 'Salvar']}
            size="lg"
            fields={fields}
            defaults={defaults}
            stored={editing}
            writes={workspaceCustomSqls.writesOf(tenantId)}
          >
            {({ values, onChange }) => (
              <WorkspaceSqlEditor
                tenantId={tenantId}
                value={values.sql}
                placeholder="SELECT * FROM ..."
                onChange={(sql) => onChange({ sql })}
              />
            )}
          </RecordDialog>
        )}
      />
      <ViewDialog
        opened={isShown}
        onClose={() => setIsShown(false)}
        size="xl"
        title={`Resultado: ${result?.name ?? ''}`}
      >
        {result?.error ? (
          <Alert color="red" title="Erro ao executar a consulta">
            <Code>{result.error}</Code>
          </Alert>
        ) : (
          <>
            <Text c="dimmed">
              {countOf(result?.rows.length ?? 0, 'registro encontrado', 'registros encontrados')}
            </Text>
            <BiResultsTable data={result?.rows} columns={result?.columns} />
          </>
        )}
      </ViewDialog>
    </>
  );
}
