/*
 * Lists message templates as cards, with buttons to create, edit and delete them. It reads no data
 * itself: the owner passes the query, and small functions that take category, subject and text out
 * of a row, which lets kinds of template with different columns share the list. Changes go back
 * through onEdit and onDelete, and deleting passes through a confirmation first.
 */
import { Button } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash, type TablerIcon } from '@tabler/icons-react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import type { QueryLike } from '@/shared/queryLike';
import { countOf } from '@/shared/text';
import styles from './TemplateList.module.css';

/**
 * The columns that the card reads by itself; whatever else differs between kinds of template is
 * reached through the functions in Props.
 */
type Template = { id: string; name: string; available_variables: string[] | null; created_at: string };

/**
 * Generic over the row, so that the owner's functions and onEdit receive the full row with its own
 * columns and not just the common ones.
 */
type Props<Row extends Template> = {
  query: QueryLike<Row[]>;
  empty: { icon: TablerIcon; text: string };
  categoryOf: (template: Row) => string;
  /**
   * Left out for templates without a subject; the card then has no line for it.
   */
  subjectOf?: (template: Row) => string;
  textOf: (template: Row) => string;
  /**
   * Null asks for a new template, a row for a change to that one.
   */
  onEdit: (template: Row | null) => void;
  onDelete: (id: string) => void;
};

/** Messages written once, to be sent to many. */
export function TemplateList<Row extends Template>({ query, empty, onEdit, onDelete, ...texts }: Props<Row>) {
  // Used twice under different labels, since the empty state replaces the whole list and the
  // button above it.
  const newButton = (label: string) => (
    <Button variant="default" leftSection={<IconPlus size={18} aria-hidden />} onClick={() => onEdit(null)}>
      {label}
    </Button>
  );

  async function askToDelete({ id }: Row) {
    const isSure = await confirmDeletion({
      title: 'Excluir Template',
      message: 'Tem certeza que deseja excluir este template? Esta ação não pode ser desfeita.',
    });
    // Only a confirmed answer gets here. The row is not removed from the list by hand: it goes
    // when the owner's query delivers a list without it.
    if (isSure) onDelete(id);
  }

  return (
    <QueryState
      query={query}
      empty={{ ...empty, title: 'Nenhum template criado', actions: newButton('Criar Template') }}
    >
      {(list) => (
        <div className={styles.list}>
          <div>{newButton('Novo Template')}</div>
          <div className={styles.cards}>
            {list.map((template) => (
              <article key={template.id} className={styles.card}>
                <div className={parts.line} data-spread>
                  <strong>{template.name}</strong>
                  <RowMenu
                    label={`Ações de ${template.name}`}
                    items={[
                      { label: 'Editar', icon: IconPencil, onClick: () => onEdit(template) },
                      {
                        label: 'Excluir',
                        icon: IconTrash,
                        danger: true,
                        // A fresh closure for each card, so the question concerns the row whose
                        // menu was opened.
                        onClick: () => askToDelete(template),
                      },
                    ]}
                  />
                </div>
                <div>
                  <StatusPill size="sm" tone="neutral" label={texts.categoryOf(template)} />
                </div>
                {texts.subjectOf && <div>{texts.subjectOf(template)}</div>}
                <p className={styles.text}>{texts.textOf(template)}</p>
                <div className={`${parts.line} ${parts.quiet}`} data-spread>
                  <span>{countOf(template.available_variables?.length ?? 0, 'variável', 'variáveis')}</span>
                  <span>{formatDate(template.created_at)}</span>
                </div>
              </article>
            ))}
          </div>
        </div>
      )}
    </QueryState>
  );
}
