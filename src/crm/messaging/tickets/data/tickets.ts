/*
 * Reads and writes support tickets and their comments in Supabase. The list is read per company
 * and status, a single ticket and its comments by ticket id. Each write names tables in changes,
 * the counterpart of reads in the queries. A status change gets its timestamps from stampsFor, and
 * the first comment on a ticket also records the first response.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../../core/data/catalogs';
import { stampsFor, type ticketDefaults } from '../rules/tickets';

/**
 * Shared by the list and the single ticket, so that both have the same shape and a list row can
 * stand in for the single one in the detail dialog.
 */
const COLUMNS =
  '*, account:crm_accounts(id, razao_social, nome_fantasia), contact:crm_contacts(id, name, phone)';
/**
 * The tables COLUMNS draws from; a join added there belongs here too.
 */
const reads = ['crm_tickets', 'crm_accounts', 'crm_contacts'] as const;

/**
 * 'all' is no stored status but the lack of a filter. Newest first, with id settling equal times
 * so that the order stays the same between reads.
 */
async function fetchTickets(companyId: string, status: string) {
  const all = supabase.from('crm_tickets').select(COLUMNS).eq('company_id', companyId);
  return dataOrThrow(
    await (status === 'all' ? all : all.eq('status', status))
      .order('created_at', { ascending: false })
      .order('id'),
  );
}
export type Ticket = Awaited<ReturnType<typeof fetchTickets>>[number];

export function useCrmTickets(status: string) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-tickets', companyId, status],
    reads,
    enabled: companyId !== '',
    queryFn: () => fetchTickets(companyId, status),
  });
}

/** Read at each opening, like its comments: a colleague may have answered a minute ago. */
export const useCrmTicket = (id: string) =>
  useQuery({
    queryKey: ['crm-ticket', id],
    staleTime: 0,
    reads,
    // When no row has this id, single() answers with an error, not with null.
    queryFn: async () =>
      dataOrThrow(await supabase.from('crm_tickets').select(COLUMNS).eq('id', id).single()),
  });

export const useCrmTicketComments = (ticketId: string) =>
  useQuery({
    queryKey: ['crm-ticket-comments', ticketId],
    staleTime: 0,
    reads: ['crm_ticket_comments'],
    // Oldest first, the reverse of the ticket list.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_ticket_comments')
          .select('*')
          .eq('ticket_id', ticketId)
          .order('created_at')
          .order('id'),
      ),
  });

export function useCreateCrmTicket() {
  const company_id = useCrmCompanyId();
  const created_by = useAuth().user?.id ?? null;
  return useWrite({
    write: ({ descricao, account_id, ...ticket }: typeof ticketDefaults & { id: string }) => {
      if (!company_id) throw new Error('Empresa não encontrada');
      // Empty fields are left out rather than written: with only a title typed, neither descricao
      // nor account_id is in the row. Spreading '' or null adds nothing.
      const given = { ...(descricao && { descricao }), ...(account_id && { account_id }) };
      return insertRow('crm_tickets', { ...ticket, ...given, company_id, created_by });
    },
    success: 'Ticket criado com sucesso!',
    failure: 'Erro ao criar ticket',
    changes: ['crm_tickets', 'crm_timeline'],
  });
}

export const useSetTicketStatus = () =>
  useWrite({
    // Status and timestamp go in one update, so 'resolvido' is not stored without its resolved_at.
    write: ({ id, status }: { id: string; status: string }) =>
      updateRow('crm_tickets', id, { status, ...stampsFor(status) }),
    success: 'Ticket atualizado com sucesso!',
    failure: 'Erro ao atualizar ticket',
    changes: ['crm_tickets'],
  });

type NewComment = { ticketId: string; content: string; isInternal: boolean };

export function useAddCrmTicketComment() {
  const userId = useAuth().user?.id;
  return useWrite({
    write: async ({ ticketId, content, isInternal }: NewComment, ids) => {
      // Comes first: if it fails, the ticket is not marked as answered.
      const comment = await insertRow('crm_ticket_comments', {
        id: ids(),
        ticket_id: ticketId,
        user_id: userId,
        content,
        is_internal: isInternal,
      });
      // Only where nobody answered before, however many write at this moment. Without it the comment still stands.
      await changeRows(
        supabase
          .from('crm_tickets')
          .update({ first_response_at: new Date().toISOString() })
          .eq('id', ticketId)
          .is('first_response_at', null)
          .select('id'),
        'any',
      ).catch(console.error);
      return comment;
    },
    success: 'Comentário adicionado!',
    failure: 'Erro ao adicionar comentário',
    changes: ['crm_ticket_comments', 'crm_tickets'],
  });
}
