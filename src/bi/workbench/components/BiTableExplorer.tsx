/*
 * Lists the tables in groups and unfolds one at a time to show its columns. The names are read
 * once on mount, the columns only when a table is opened, and what was found is kept per table
 * while the component stays mounted. Previewing a table and inserting a column are passed to the
 * parent as plain text.
 */
import { ActionIcon, Button, Loader, Text } from '@mantine/core';
import { IconChevronRight, IconEye, IconTable } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useBiQuery } from '@/sql/data/useBiQuery';
import type { TableColumn } from '@/sql/rules/biReply';
import { groupTables } from '../rules/tableGroups';
import styles from './BiTableExplorer.module.css';

/**
 * onInsertTable is called with a column in its table, as in "pedidos.status", ready to be put into
 * a query.
 */
type Props = { onPreview: (table: string) => void; onInsertTable: (text: string) => void };

export function BiTableExplorer({ onPreview, onInsertTable }: Props) {
  // The hook is used twice so that each read has its own error: one for the list of tables, shown
  // at the top, and one for columns, shown under the open table.
  const tableList = useBiQuery();
  const columnList = useBiQuery();
  // Null until the first answer, which keeps the spinner up. An empty array counts as an answer
  // and shows zero tables.
  const [tables, setTables] = useState<string[] | null>(null);
  const [open, setOpen] = useState<string | null>(null);
  // A table without a key is still loading, an empty array is an answer that brought no columns,
  // and a filled one is kept for the next opening.
  const [columns, setColumns] = useState<{ [table: string]: TableColumn[] }>({});
  const { listTables } = tableList;

  // Also serves the retry button. The old names stay until the new ones come, so the page spinner
  // does not return.
  const read = () => listTables().then((found) => setTables(found.map(({ table_name }) => table_name)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, as the view opens
  useEffect(() => {
    void read();
  }, []);

  async function toggle(table: string) {
    // open keeps the value of this render even after setOpen, so the next line still compares with
    // the state before the click.
    setOpen(open === table ? null : table);
    // Nothing is read when closing, or when the columns are known. An empty array has length 0, so
    // a table whose read brought nothing is asked again on its next opening.
    if (open === table || columns[table]?.length) return;
    const found = await columnList.getColumns(table);
    // Merges into the newest state, because columns of another table may have arrived during the
    // wait; spreading the columns of this render would drop them.
    setColumns((known) => ({ ...known, [table]: found }));
  }

  if (!tables) return <PageSpinner />;
  return (
    <section className={styles.explorer} aria-label="Explorador de Tabelas">
      <h2>Explorador de Tabelas</h2>
      {tableList.error ? (
        <div role="alert">
          <Text c="red">{tableList.error}</Text>
          <Button variant="default" mt="xs" loading={tableList.loading} onClick={read}>
            Tentar novamente
          </Button>
        </div>
      ) : (
        <Text c="dimmed">{tables.length} tabelas disponíveis</Text>
      )}
      <div className={styles.groups}>
        {groupTables(tables).map(([group, names]) => (
          <section key={group}>
            <h3>
              {group} ({names.length})
            </h3>
            {names.map((table) => (
              <div key={table}>
                <div className={styles.table}>
                  <button type="button" aria-expanded={open === table} onClick={() => toggle(table)}>
                    <IconChevronRight size={16} aria-hidden />
                    <IconTable size={16} aria-hidden />
                    <span title={table}>{table}</span>
                  </button>
                  <ActionIcon
                    title="Preview"
                    aria-label={`Preview de ${table}`}
                    onClick={() => onPreview(table)}
                  >
                    <IconEye size={17} aria-hidden />
                  </ActionIcon>
                </div>
                {open === table && (
                  <div className={styles.columns}>
                    {!columns[table] && (
                      <Text size="sm" c="dimmed">
                        <Loader size={12} /> Carregando colunas...
                      </Text>
                    )}
                    {columnList.error && columns[table]?.length === 0 && (
                      <Text size="sm" c="red" role="alert">
                        {columnList.error}
                      </Text>
                    )}
                    {columns[table]?.map(({ column_name, data_type }) => (
                      <button
                        key={column_name}
                        type="button"
                        title="Inserir no editor"
                        onClick={() => onInsertTable(`${table}.${column_name}`)}
                      >
                        <code>{column_name}</code>
                        <small>{data_type}</small>
                      </button>
                    ))}
                  </div>
                )}
              </div>
            ))}
          </section>
        ))}
      </div>
    </section>
  );
}
