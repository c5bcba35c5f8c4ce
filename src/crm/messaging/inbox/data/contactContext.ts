/*
 * Queries and one write for what stands beside an open talk: the contact with its account, open
 * leads, internal notes and message templates. Each query names the tables it reads and puts the
 * ids it filters by into its key, so answers for different contacts or companies are cached apart.
 * Failed requests are turned into thrown errors by dataOrThrow, which is how the query learns of
 * them.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../../core/data/catalogs';

export const useInboxContact = (contactId: string) =>
  useQuery({
    queryKey: ['inbox-contact-detail', contactId],
    reads: ['crm_contacts', 'crm_accounts'],
    // The account is embedded under the name account, so contact and account arrive in one
    // request. With single, a contact that cannot be found is an error and not an empty answer.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_contacts')
          .select(
            '*, account:crm_accounts(id, razao_social, nome_fantasia, cnpj, telefone, email, cidade, uf, cliente_id, setor)',
          )
          .eq('id', contactId)
          .single(),
      ),
  });

/**
 * Waits for both ids. A contact without a clienteId therefore never asks, and its query stays
 * without data instead of returning an empty list.
 */
export function useOpenLeads(clienteId: string | null | undefined) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['inbox-contact-leads', clienteId, companyId],
    reads: ['crm_leads'],
    enabled: Boolean(clienteId) && companyId !== '',
    // The assertion on clienteId holds because enabled keeps this from running without one. The
    // order by id settles equal scores, so the same ten leads are returned each time.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_leads')
          .select('id, motivo, score, status, tipo, created_at')
          .eq('company_id', companyId)
          .eq('cliente_id', clienteId!)
          .in('status', ['NOVO', 'EM_CONTATO'])
          .order('score', { ascending: false })
          .order('id')
          .limit(10),
      ),
  });
}

/**
 * A staleTime of zero makes the notes count as outdated at once, so opening a talk again fetches
 * what colleagues have added meanwhile.
 */
export const useConversationNotes = (conversationId: string) =>
  useQuery({
    queryKey: ['inbox-conversation-notes', conversationId],
    staleTime: 0,
    reads: ['crm_conversation_notes'],
    // Gives the twenty newest notes, newest first; older ones are not reached from here.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_conversation_notes')
          .select('id, content, created_at, created_by')
          .eq('conversation_id', conversationId)
          .order('created_at', { ascending: false })
          .order('id')
          .limit(20),
      ),
  });

export function useAddNote() {
  const company_id = useCrmCompanyId();
  // A note written without a known user is stored with null as its author.
  const created_by = useAuth().user?.id ?? null;
  return useWrite({
    // The table given under changes is the one that useConversationNotes declares in reads; the
    // two names must agree for a new note to appear in the list.
    write: ({ conversationId, content }: { conversationId: string; content: string }, ids) =>
      insertRow('crm_conversation_notes', {
        id: ids(),
        conversation_id: conversationId,
        company_id,
        content,
        created_by,
      }),
    success: 'Nota adicionada',
    failure: 'Erro ao adicionar nota',
    changes: ['crm_conversation_notes'],
  });
}

/**
 * The caller decides through enabled when the templates are worth loading, for instance not before
 * a picker is opened.
 */
export function useMessageTemplates(enabled: boolean) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-campaign-templates', companyId],
    reads: ['crm_campaign_templates'],
    enabled: enabled && companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_campaign_templates')
          .select('*')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}
