/*
 * Lists the quick replies of the company by category, with search, copying and, for supervisors,
 * creating, editing and deleting. The query result goes through the text finder, then through
 * byCategory into sections. One dialog serves both creation and editing: edit sets the record and
 * opens it, and replyWrites saves what replyColumns makes of the form. Deletion takes its own path
 * through a confirmation.
 */
import { Button } from '@mantine/core';
import { IconMessage2Bolt, IconPlus } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { textFinder } from '@/shared/text';
import { CrmPage } from '../../../core/components/CrmPage';
import { useCrmQuickReplies } from '../../../core/data/catalogs';
import { isCrmSupervisorRole } from '../../../core/rules/memberRoles';
import { WordActions } from '../components/WordActions';
import styles from '../components/WordPage.module.css';
import { replyWrites, useDeleteReply } from '../data/wordWrites';
import { byCategory, replyCategories, replyDefaults, replyFields } from '../rules/words';

/**
 * Derived from the query, so the type follows whatever columns the catalog hook returns.
 */
type Reply = NonNullable<ReturnType<typeof useCrmQuickReplies>['data']>[number];

/**
 * Turns form values into columns. An untouched shortcut is '' in the form and null in the row,
 * while title and content lose outer spaces: ' Oi ' is stored as 'Oi'.
 */
const replyColumns = ({ title, shortcut, category, content }: typeof replyDefaults) => ({
  title: title.trim(),
  content: content.trim(),
  shortcut: shortcut || null,
  category,
});

export function CrmQuickRepliesPage() {
  const replies = useCrmQuickReplies();
  // Decides on the new buttons and on the actions beside each reply. Copying does not depend on
  // it.
  const canChange = isCrmSupervisorRole(useCrmCompany().companyRole);
  const remove = useDeleteReply();
  const [search, setSearch] = useAddressSearch();
  const [open, setOpen] = useState(false);
  // Stays set after the dialog closes, so creation has to put null here; otherwise the reply
  // edited last would be handed to the dialog again.
  const [editing, setEditing] = useState<Reply | null>(null);
  // The finder is built anew only when the data changes, not with every letter typed. Until data
  // is there it searches an empty list.
  const find = useMemo(
    () => textFinder(replies.data ?? [], ({ title, content, shortcut }) => [title, content, shortcut]),
    [replies.data],
  );
  // Both the empty state and the sections use this result. With a search text an empty result says
  // that nothing was found; without one it offers to create the first reply.
  const found = find(search);

  // A reply opens the dialog for editing, null for a new one. Both updates come from one event, so
  // React renders them together.
  function edit(reply: Reply | null) {
    setEditing(reply);
    setOpen(true);
  }

  async function askToDelete({ id }: Reply) {
    const isSure = await confirmDeletion({
      title: 'Excluir resposta rápida?',
      message: 'Esta ação não pode ser desfeita.',
    });
    // Nothing is deleted unless the confirmation resolves to true. Only the id is passed on, as
    // useDeleteReply needs no more of the row.
    if (isSure) remove.mutate(id);
  }

  // Yields false for those who may not change anything, which React renders as nothing. The header
  // and the empty state each call it with their own label.
  const newButton = (label: string) =>
    canChange && (
      <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
        {label}
      </Button>
    );
  return (
    <CrmPage
      title="Respostas Rápidas"
      subtitle="Mensagens prontas para agilizar o atendimento"
      actions={newButton('Nova Resposta')}
      search={
        <SearchField
          value={search}
          onChange={setSearch}
          placeholder="Buscar por título, conteúdo ou atalho..."
        />
      }
    >
      <QueryState
        query={replies}
        isEmpty={() => found.length === 0}
        empty={
          search
            ? { icon: IconMessage2Bolt, title: 'Nenhuma resposta encontrada' }
            : {
                icon: IconMessage2Bolt,
                title: 'Nenhuma resposta cadastrada',
                actions: newButton('Criar primeira resposta'),
              }
        }
      >
        {() =>
          byCategory(found, replyCategories).map(({ code, label, members }) => (
            <Section key={code} plain title={label}>
              <div className={styles.replies}>
                {members.map((reply) => (
                  <article key={reply.id} className={styles.reply}>
                    <div className={parts.line} data-spread>
                      <strong>{reply.title}</strong>
                      <span className={styles.tag}>
                        <CopyTextButton
                          text={reply.content}
                          label={`Copiar ${reply.title}`}
                          success="Copiado para a área de transferência"
                        />
                        {canChange && (
                          <WordActions
                            name={reply.title}
                            onEdit={() => edit(reply)}
                            onDelete={() => askToDelete(reply)}
                          />
                        )}
                      </span>
                    </div>
                    {reply.shortcut && <StatusPill size="sm" tone="neutral" label={`/${reply.shortcut}`} />}
                    <p>{reply.content}</p>
                  </article>
                ))}
              </div>
            </Section>
          ))
        }
      </QueryState>
      <RecordDialog
        open={open}
        onOpenChange={setOpen}
        titles={['Nova Resposta', 'Editar Resposta']}
        submitLabels={['Criar', 'Salvar']}
        fields={replyFields}
        defaults={replyDefaults}
        stored={editing}
        toColumns={replyColumns}
        writes={replyWrites}
      />
    </CrmPage>
  );
}
