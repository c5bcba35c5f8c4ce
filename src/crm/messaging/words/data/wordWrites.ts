/*
 * Write hooks for the tags and quick replies of a CRM company. Every hook hands useWrite its
 * success and failure texts, the names of the tables it changes and a write function that calls
 * one of the row helpers. Creation adds the company id that was read while the hook rendered;
 * updates and deletions go by row id alone.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../../core/data/catalogs';

export type TagColumns = { name: string; color: string; category: string | null };
export type ReplyColumns = {
  title: string;
  content: string;
  shortcut: string | null;
  category: string | null;
};

/**
 * The one-element tuple type keeps the table name literal. useDeleteTag names three tables, which
 * this type would reject, so it spells its options out.
 */
const told = (
  success: string,
  failureTitle: string,
  changes: readonly ['crm_tags' | 'crm_quick_replies'],
) => ({
  success,
  failureTitle,
  changes,
});

export const tagWrites = {
  useCreate() {
    const company_id = useCrmCompanyId();
    return useWrite({
      ...told('Tag criada com sucesso', 'Erro ao criar tag', ['crm_tags']),
      // company_id stands after the spread, so it wins over a property of that name in the tag.
      write: (tag: TagColumns & { id: string }) => insertRow('crm_tags', { ...tag, company_id }),
    });
  },
  useUpdate: () =>
    useWrite({
      ...told('Tag atualizada', 'Erro ao atualizar tag', ['crm_tags']),
      // Taking id out keeps it from the changed columns: { id, color } sends color alone.
      write: ({ id, ...changes }: Partial<TagColumns> & { id: string }) => updateRow('crm_tags', id, changes),
    }),
};
export const useDeleteTag = () =>
  useWrite({
    success: 'Tag excluída',
    failureTitle: 'Erro ao excluir tag',
    // Deals lose it, too.
    changes: ['crm_tags', 'crm_opportunity_tags', 'crm_opportunities'],
    write: (id: string) => deleteRow('crm_tags', id),
  });

export const replyWrites = {
  useCreate() {
    const company_id = useCrmCompanyId();
    // Without a user the reply is stored with null as its creator.
    const created_by = useAuth().user?.id ?? null;
    return useWrite({
      ...told('Resposta rápida criada', 'Erro ao criar resposta', ['crm_quick_replies']),
      write: (reply: ReplyColumns & { id: string }) =>
        insertRow('crm_quick_replies', { ...reply, company_id, created_by }),
    });
  },
  useUpdate: () =>
    useWrite({
      ...told('Resposta atualizada', 'Erro ao atualizar resposta', ['crm_quick_replies']),
      write: ({ id, ...changes }: Partial<ReplyColumns> & { id: string }) =>
        updateRow('crm_quick_replies', id, changes),
    }),
};
export const useDeleteReply = () =>
  useWrite({
    ...told('Resposta excluída', 'Erro ao excluir resposta', ['crm_quick_replies']),
    write: (id: string) => deleteRow('crm_quick_replies', id),
  });
