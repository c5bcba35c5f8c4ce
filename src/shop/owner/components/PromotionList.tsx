/*
 * Draws the common frame of the shop's rules and promotions: a toolbar, a list of cards with a
 * switch, edit and remove buttons, and the dialog for one row. The caller supplies the rows, the
 * content of a card and the dialog, while this component holds which row is being edited and
 * whether the dialog is open. Switching writes straight to the given table, removal is handed back
 * to the caller, and both creating and editing go through edit.
 */
import { ActionIcon, Button, Switch } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash, type TablerIcon } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { DataList } from '@/kit/lists/DataList';
import parts from '@/kit/look/parts.module.css';
import type { QueryLike } from '@/shared/queryLike';
import { readAnew } from '@/shared/queryLike';
import { type SwitchedTable, useSwitchPromotion } from '../data/promotions';
import styles from './PromotionList.module.css';

/**
 * The least that a row must have: an id to find it by and the state that its switch shows.
 */
type Promotion = { id: string; ativo: boolean };

type Props<Row extends Promotion> = {
  /**
   * Must be the table from which the rows of the query come, since the switch writes to it by the
   * row's id.
   */
  table: SwitchedTable;
  query: QueryLike<Row[]>;
  description?: string;
  newLabel: string;
  /** Before the button for a new one. */
  actions?: ReactNode;
  empty: { icon: TablerIcon; title: string; text?: string; newLabel: string };
  nameOf: (row: Row) => string;
  /** It has no effect any more, whether switched on or not. */
  isSpent?: (row: Row) => boolean;
  renderRow: (row: Row) => ReactNode;
  rowActions?: (row: Row) => ReactNode;
  onRemove: (id: string) => void;
  /**
   * Called on every render, also while closed, so the dialog has to heed the open flag. A null in
   * editing means a new row.
   */
  dialog: (state: DialogState & { editing: Row | null }) => ReactNode;
};

/** Rules and promotions of the shop, each with its switch. */
export function PromotionList<Row extends Promotion>({
  table,
  query,
  description,
  newLabel,
  actions,
  empty,
  nameOf,
  isSpent,
  renderRow,
  rowActions,
  onRemove,
  dialog,
}: Props<Row>) {
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState<Row | null>(null);
  const change = useSwitchPromotion(table);
  // The row is looked up again by its id on each render, so that a list read anew brings its fresh
  // values into the dialog. The copy from the click serves when the list has no data or no longer
  // holds the row.
  const newest = editing && (query.data?.find(({ id }) => id === editing.id) ?? editing);
  // What was just switched shows it while the answer is on its way.
  const isOn = ({ id, ativo }: Row) =>
    change.isPending && change.variables.id === id ? change.variables.ativo : ativo;

  function edit(row: Row | null) {
    // Only a stored row can be out of date. The reading is not awaited: the dialog opens at once
    // with the row at hand.
    if (row) readAnew(query);
    setEditing(row);
    setOpen(true);
  }

  // On the cards, data-off is either true or undefined. React would write a false as the text
  // "false", and a style that asks only for the attribute would still match.
  return (
    <>
      <div className={`${parts.toolbar} ${styles.head}`} data-spread>
        <p className={parts.quiet}>{description}</p>
        <div className={parts.toolbar}>
          {actions}
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
            {newLabel}
          </Button>
        </div>
      </div>
      <DataList
        query={query}
        itemKey={({ id }) => id}
        empty={{
          icon: empty.icon,
          title: empty.title,
          text: empty.text,
          actions: (
            <Button variant="default" onClick={() => edit(null)}>
              {empty.newLabel}
            </Button>
          ),
        }}
        renderItem={(row) => (
          <article className={styles.card} data-off={!isOn(row) || isSpent?.(row) || undefined}>
            <Switch
              aria-label={`${nameOf(row)}: ativo`}
              checked={isOn(row)}
              onChange={(event) => change.mutate({ id: row.id, ativo: event.currentTarget.checked })}
            />
            <div className={styles.body}>{renderRow(row)}</div>
            <div className={styles.actions}>
              {rowActions?.(row)}
              <ActionIcon aria-label={`Editar ${nameOf(row)}`} onClick={() => edit(row)}>
                <IconPencil size={19} aria-hidden />
              </ActionIcon>
              <ActionIcon aria-label={`Remover ${nameOf(row)}`} onClick={() => onRemove(row.id)}>
                <IconTrash size={19} aria-hidden />
              </ActionIcon>
            </div>
          </article>
        )}
      />
      {dialog({ open, onOpenChange: setOpen, editing: newest })}
    </>
  );
}

/** The first line of a card: its name and marks. */
export const CardTitle = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <div className={styles.title}>
    <b>{title}</b>
    {children}
  </div>
);

export const CardText = ({ children }: { children: ReactNode }) => <p className={styles.text}>{children}</p>;
