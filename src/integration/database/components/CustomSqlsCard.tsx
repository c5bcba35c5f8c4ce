/*
 * Lists the saved SQL queries, lets the user create, edit and delete them, and runs one against
 * the outside database. A run goes through database.query, and its rows or its error message end
 * up in one result state, which opens the result dialog by being non-null. Running needs an active
 * connection, while editing and deleting don't.
 */
import { ActionIcon, Button, Code, Stack, Text } from '@mantine/core';
import { IconCode, IconPencil, IconPlayerPlay, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { notice } from '@/shared/notices';
import type { SqlRow } from '@/sql/rules/biReply';
import { CustomSqlDialog } from '../../components/CustomSqlDialog';
import { RowsTable } from '../../components/RowsTable';
import { type CustomSql, useCustomSqls } from '../../data/customSqls';
import { useExternalDbConfigs } from '../../data/externalDbConfigs';
import type { OutsideDatabase } from './useOutsideDatabase';

/**
 * Limits the rows drawn, not the rows fetched: a query that returns 250 rows is reported as 250
 * but shows the first 100.
 */
const MOST_ROWS = 100;

/**
 * An error comes with an empty rows list, so the view must check error before it looks at the
 * rows; otherwise a failure would read as "no records".
 */
type Result = { name: string; rows: SqlRow[]; error?: string };

export function CustomSqlsCard({ database }: { database: OutsideDatabase }) {
  const { query, save, remove } = useCustomSqls();
  const { activeConfig } = useExternalDbConfigs();
  // Null while the dialog is for a new query; whether it is open is kept in isOpen.
  const [editing, setEditing] = useState<CustomSql | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  // The id of the query under way, which puts the loading state on that row's button alone.
  const [running, setRunning] = useState<string | null>(null);
  // Doubles as the open state of the result dialog: setting it opens the dialog and null closes
  // it. The name is stored along with the rows, so the title stays that of the query that was run.
  const [result, setResult] = useState<Result | null>(null);
  const edit = (customSql: CustomSql | null) => {
    setEditing(customSql);
    setIsOpen(true);
  };

  // Nothing is deleted unless the user confirms; the message shows the query's name so that the
  // right one can be recognised.
  async function askToDelete({ id, name }: CustomSql) {
    const isSure = await confirmDeletion({ title: 'Excluir consulta SQL?', message: name });
    if (isSure) remove.mutate(id);
  }

  // Marks the row as running, waits for the answer, then fills the result and shows a notice. Both
  // outcomes open the dialog, so an error message can still be read there after its notice has
  // gone.
  async function run({ id, name, sql }: CustomSql) {
    setRunning(id);
    // Sends the SQL as saved; database.query reports a failed query through success and error in
    // its reply, which is why the outcome is read from there.
    const { success, data, error } = await database.query(sql);
    setRunning(null);
    // Both are needed: a reply marked as successful but without data is handled as a failure. An
    // empty array still counts as data and gives "0 registros".
    if (success && data) {
      setResult({ name, rows: data });
      notice.success(`Consulta executada: ${data.length} registros`);
    } else {
      // Using || rather than ?? lets the general message replace an empty error text too, which
      // SqlResult would otherwise take for no error.
      const message = error || 'Erro ao executar consulta';
      setResult({ name, rows: [], error: message });
      notice.error(message);
    }
  }

  return (
    <Section
      title="SQLs Customizados"
      actions={
        <Button variant="default" leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Nova Consulta SQL
        </Button>
      }
    >
      <QueryState query={query} empty={{ icon: IconCode, title: 'Nenhuma consulta salva' }}>
        {(customSqls) => (
          <DataTable
            label="SQLs customizados"
            rows={customSqls}
            rowKey={({ id }) => id}
            columns={[
              { key: 'nome', title: 'Nome', width: '28%', onPhone: 'title', cell: ({ name }) => name },
              {
                key: 'sql',
                title: 'SQL',
                onPhone: 'wide',
                // Cut to one line to keep rows even; the title attribute still gives the full
                // statement on hover.
                cell: ({ sql }) => (
                  <Text size="sm" ff="monospace" lineClamp={1} title={sql}>
                    {sql}
                  </Text>
                ),
              },
              {
                key: 'acoes',
                title: 'Ações',
                width: 150,
                onPhone: 'wide',
                cell: (customSql) => (
                  <div className={parts.line}>
                    <ActionIcon
                      variant="subtle"
                      title={activeConfig ? 'Executar consulta' : 'Configure uma conexão ativa'}
                      aria-label={`Executar ${customSql.name}`}
                      disabled={!activeConfig}
                      loading={running === customSql.id}
                      onClick={() => void run(customSql)}
                    >
                      <IconPlayerPlay size={18} aria-hidden />
                    </ActionIcon>
                    <ActionIcon
                      variant="subtle"
                      aria-label={`Editar ${customSql.name}`}
                      onClick={() => edit(customSql)}
                    >
                      <IconPencil size={18} aria-hidden />
                    </ActionIcon>
                    <ActionIcon
                      variant="subtle"
                      color="red"
                      aria-label={`Excluir ${customSql.name}`}
                      onClick={() => askToDelete(customSql)}
                    >
                      <IconTrash size={18} aria-hidden />
                    </ActionIcon>
                  </div>
                ),
              },
            ]}
          />
        )}
      </QueryState>
      <CustomSqlDialog open={isOpen} onOpenChange={setIsOpen} customSql={editing} onSave={save.mutateAsync} />
      <ViewDialog
        opened={result !== null}
        onClose={() => setResult(null)}
        title={`Resultado: ${result?.name ?? ''}`}
        size="xl"
      >
        {result && <SqlResult {...result} />}
      </ViewDialog>
    </Section>
  );
}

/**
 * Chooses between three views: the error text, the table or a line saying that nothing was found.
 * The count is taken from the full list before it is cut to MOST_ROWS.
 */
const SqlResult = ({ rows, error }: Result) => (
  <Stack gap="sm">
    <p className={parts.quiet}>
      {error ? 'Erro ao executar a consulta' : `${rows.length} registros encontrados`}
    </p>
    {error ? (
      <Code block>{error}</Code>
    ) : rows.length > 0 ? (
      <RowsTable label="Resultado da consulta" rows={rows.slice(0, MOST_ROWS)} maxHeight={480} />
    ) : (
      <Text>Nenhum registro encontrado</Text>
    )}
  </Stack>
);
