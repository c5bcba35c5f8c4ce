/*
 * Shows the records of a query as a table, with an optional search, a button for a new record and
 * buttons to edit or delete each row. Creating and editing share one path: `edit` stores the row,
 * or null for a new record, and opens what `dialog` draws. Rows pass through `rowsOf` both for the
 * table and for the question whether the list is empty. Deleting goes through a confirmation first
 * and is handed to the caller.
 */
import { ActionIcon, Button, Group } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import { readAnew } from '@/shared/queryLike';
import { confirmDeletion, withAlong } from '../dialogs/confirmAction';
import type { DialogState } from '../dialogs/dialogState';
import { SearchField } from '../fields/SearchField';
import { DataTable } from '../lists/DataTable';
import { type EmptyMessage, QueryState } from '../lists/QueryState';
import type { TableSort } from '../lists/tableRows';
import type { TableColumn } from '../lists/tableView';
import { Section } from '../page/Section';
import { useAddressSearch } from '../page/useAddressSearch';

type Props<Row extends { id: string | number }> = {
  title: string;
  description?: string;
  newLabel: string;
  query: QueryLike<Row[]>;
  columns: readonly TableColumn<Row>[];
  /** Names one record in the buttons of its row, for screen readers. */
  nameOf: (row: Row) => string;
  empty: EmptyMessage;
  /**
   * `matches` is called for each row, and only while there is a search text.
   */
  search?: { placeholder: string; matches: (row: Row, text: string) => boolean };
  /** Before the usual two. */
  rowActions?: (row: Row) => ReactNode;
  headActions?: ReactNode;
  /** Left out where records are kept for good. */
  deletion?: {
    title: string | ((row: Row) => string);
    message: string;
    /** What the deletion takes along, from `countAlong`: the question then names it. */
    along?: (row: Row) => Promise<string>;
    remove: (row: Row) => void;
  };
  /**
   * Called on every render, also while closed, with `open` telling the two apart. `editing` is
   * null for a new record.
   */
  dialog: (state: DialogState & { editing: Row | null }) => ReactNode;
  /** For records that come in no order of their own. */
  initialSort?: TableSort;
  minWidth?: number;
};

/** One table of the administration: its records, with the dialog that creates and edits them. */
export function RecordList<Row extends { id: string | number }>({
  title,
  description,
  newLabel,
  query,
  columns,
  nameOf,
  empty,
  search,
  rowActions,
  headActions,
  deletion,
  dialog,
  initialSort,
  minWidth,
}: Props<Row>) {
  const [text, setText] = useAddressSearch();
  const [open, setOpen] = useState(false);
  // The row as it was when it was chosen. Closing the dialog changes only `open`, so this row
  // stays until `edit` runs again, and the closed dialog goes on receiving it.
  const [editing, setEditing] = useState<Row | null>(null);
  // Without a `search` or a text the rows pass unchanged. As `isEmpty` asks about the filtered
  // rows, a search that matches none of them counts as empty, just like a list without records.
  const rowsOf = (rows: Row[]) => (search && text ? rows.filter((row) => search.matches(row, text)) : rows);

  // The dialog follows the list, also where the record is deleted under it.
  const newest = editing && (query.data?.find(({ id }) => id === editing.id) ?? editing);

  // Serves the edit button, a click on the row and, with null, the button for a new record. Only
  // an existing row has the query read anew, because a new record has nothing stored to catch up
  // with.
  function edit(row: Row | null) {
    if (row) readAnew(query);
    setEditing(row);
    setOpen(true);
  }

  // `along` is handed on inside a function, so this method starts no count itself. The row is
  // removed only after a yes; what `remove` does is not awaited, so its failures have to be dealt
  // with by the caller.
  async function askToDelete(row: Row) {
    if (!deletion) return;
    const { title, message, along } = deletion;
    const isSure = await confirmDeletion({
      title: typeof title === 'string' ? title : title(row),
      message: along ? withAlong(message, () => along(row)) : message,
    });
    if (isSure) deletion.remove(row);
  }

  const actions: TableColumn<Row> = {
    key: 'acoes',
    title: 'Ações',
    align: 'right',
    onPhone: 'corner',
    cell: (row) => (
      <Group gap={0} justify="flex-end" wrap="nowrap">
        {rowActions?.(row)}
        <ActionIcon aria-label={`Editar ${nameOf(row)}`} title="Editar" onClick={() => edit(row)}>
          <IconPencil size={19} aria-hidden />
        </ActionIcon>
        {deletion && (
          <ActionIcon aria-label={`Excluir ${nameOf(row)}`} title="Excluir" onClick={() => askToDelete(row)}>
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        )}
      </Group>
    ),
  };

  const buttons = (
    <Group gap="xs">
      {headActions}
      <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
        {newLabel}
      </Button>
    </Group>
  );

  // The dialog stands beside `QueryState` and not inside it, so a list that turns empty or is
  // loading does not unmount a form somebody is filling in.
  return (
    <Section plain title={title} description={description} actions={buttons}>
      {search && <SearchField value={text} onChange={setText} placeholder={search.placeholder} />}
      <QueryState query={query} isEmpty={(rows) => rowsOf(rows).length === 0} empty={empty}>
        {(rows) => (
          <DataTable
            label={title}
            columns={[...columns, actions]}
            rows={rowsOf(rows)}
            rowKey={(row) => String(row.id)}
            onRowClick={edit}
            initialSort={initialSort}
            minWidth={minWidth}
          />
        )}
      </QueryState>
      {dialog({ open, onOpenChange: setOpen, editing: newest })}
    </Section>
  );
}
