/*
 * Creates, updates and deletes contacts, and counts what goes away with one before it is deleted.
 * The write hooks share one list of touched tables, which deletion widens. The count is a plain
 * function rather than a hook, so a confirmation dialog can call it when it needs the text.
 */
import { supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../data/catalogs';
import type { ContactColumns } from '../rules/contactForm';

const changes = ['crm_contacts'] as const;

export function useCreateCrmContact() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: (contact: ContactColumns & { id: string }) =>
      insertRow('crm_contacts', { ...contact, company_id }),
    success: 'Contato criado com sucesso!',
    failure: 'Erro ao criar contato',
    changes,
  });
}

export const useUpdateCrmContact = () =>
  useWrite({
    // The id picks the row and is kept out of the columns to write.
    write: ({ id, ...columns }: Partial<ContactColumns> & { id: string }) =>
      updateRow('crm_contacts', id, columns),
    success: 'Contato atualizado com sucesso!',
    failure: 'Erro ao atualizar contato',
    changes,
  });

/**
 * Deletion also names opportunities and activities, so that reads of those tables can count as
 * changed too.
 */
export const useDeleteCrmContact = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_contacts', id),
    success: 'Contato excluído com sucesso!',
    failure: 'Erro ao excluir contato',
    changes: [...changes, 'crm_opportunities', 'crm_activities'],
  });

/** The talk with a contact hangs on him, and so does his part of the line of time. */
export function countGoneWithContact(id: string): Promise<string> {
  // With head set, the answer carries the exact count and no rows, so a long talk costs no
  // download.
  const exact = { count: 'exact', head: true } as const;
  // Neither table is filtered by a contact column of its own, so the inner join reaches it through
  // the conversation; without inner, the filter would empty the embedded part but keep the rows.
  // The cast only quiets the types, and the query still goes to the table that was passed.
  const ofTalk = (table: 'crm_messages' | 'crm_conversation_notes') =>
    supabase
      .from(table as 'crm_messages')
      .select('id, crm_conversations!inner(contact_id)', exact)
      .eq('crm_conversations.contact_id', id);
  return countAlong([
    [ofTalk('crm_messages'), 'mensagem do WhatsApp', 'mensagens do WhatsApp'],
    [ofTalk('crm_conversation_notes'), 'nota da conversa', 'notas da conversa'],
    [
      supabase.from('crm_timeline').select('id', exact).eq('contact_id', id),
      'registro da linha do tempo',
      'registros da linha do tempo',
    ],
  ]);
}
