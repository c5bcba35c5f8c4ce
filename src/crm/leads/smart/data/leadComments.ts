/*
 * Reads, adds and deletes the comments on a lead. Both writes share one constant naming the table
 * they change, the same name that the query lists under reads.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { withAuthors } from '@/crm/core/pipeline/data/comments';

export const useLeadComments = (leadId: string) =>
  useQuery({
    queryKey: ['lead-comments', leadId],
    staleTime: 0,
    reads: ['crm_lead_comments', 'profiles'],
    // Newest first; the id settles the order of comments with equal created_at, so it does not
    // vary between reads.
    queryFn: async () =>
      withAuthors(
        dataOrThrow(
          await supabase
            .from('crm_lead_comments')
            .select('*')
            .eq('lead_id', leadId)
            .order('created_at', { ascending: false })
            .order('id'),
        ),
      ),
  });

const changes = ['crm_lead_comments'] as const;

export function useAddLeadComment() {
  const userId = useAuth().user?.id;
  return useWrite({
    // The user is checked before the insert, so without a signed-in user nothing is sent and the
    // write fails.
    write: async ({ leadId, content }: { leadId: string; content: string }, ids) => {
      if (!userId) throw new Error('Usuário não autenticado');
      return insertRow('crm_lead_comments', { id: ids(), lead_id: leadId, user_id: userId, content });
    },
    success: 'Comentário adicionado',
    failure: 'Erro ao adicionar comentário',
    changes,
  });
}

export const useDeleteLeadComment = () =>
  useWrite({
    write: (commentId: string) => deleteRow('crm_lead_comments', commentId),
    success: 'Comentário excluído',
    failure: 'Erro ao excluir comentário',
    changes,
  });
