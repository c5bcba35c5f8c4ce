/*
 * Reads and writes the comments of a deal. The query loads the rows and has withAuthors attach a
 * profile to each, and the three write hooks add, change and delete single rows. Each write names
 * the comments table as changed, the same table the query lists among its reads.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { fetchProfiles } from '@/access/data/profiles';
import { dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';

/** Comments say what they say without their authors, too. */
export async function withAuthors<C extends { user_id: string }>(comments: readonly C[]) {
  // Each author is asked for once, however many comments they wrote. If the profiles cannot be
  // read, the empty list stands in and the comments come back with user undefined, so callers must
  // cope with that.
  const profiles = await readOrNone(fetchProfiles([...new Set(comments.map(({ user_id }) => user_id))]), []);
  return comments.map((comment) => ({ ...comment, user: profiles.find(({ id }) => id === comment.user_id) }));
}

/** Newest first, each with who wrote it where that is known. */
export const useOpportunityComments = (dealId: string | null) =>
  useQuery({
    queryKey: ['opportunity-comments', dealId],
    reads: ['crm_opportunity_comments', 'profiles'],
    enabled: dealId !== null,
    // The cast holds because the query is disabled while dealId is null. Ordering by id as well
    // gives comments with the same created_at a stable order.
    queryFn: async () =>
      withAuthors(
        dataOrThrow(
          await supabase
            .from('crm_opportunity_comments')
            .select('*')
            .eq('opportunity_id', dealId as string)
            .order('created_at', { ascending: false })
            .order('id'),
        ),
      ),
  });
/**
 * Derived from the query's result, so it includes the possibly undefined user and follows changes
 * to withAuthors.
 */
export type OpportunityComment = NonNullable<ReturnType<typeof useOpportunityComments>['data']>[number];

const changes = ['crm_opportunity_comments'] as const;

export function useAddOpportunityComment() {
  // Undefined when nobody is signed in; the write then throws before it reaches the table, since a
  // comment needs its author's user_id.
  const userId = useAuth().user?.id;
  return useWrite({
    write: async ({ opportunityId, content }: { opportunityId: string; content: string }, ids) => {
      if (!userId) throw new Error('Usuário não autenticado');
      const comment = { id: ids(), opportunity_id: opportunityId, user_id: userId, content };
      return insertRow('crm_opportunity_comments', comment);
    },
    success: 'Comentário adicionado!',
    failure: 'Erro ao adicionar comentário',
    changes,
  });
}

export const useUpdateOpportunityComment = () =>
  useWrite({
    // Sends the content alone, so author and deal stay as they were.
    write: ({ commentId, content }: { commentId: string; content: string }) =>
      updateRow('crm_opportunity_comments', commentId, { content }),
    success: 'Comentário atualizado!',
    failure: 'Erro ao atualizar comentário',
    changes,
  });

export const useDeleteOpportunityComment = () =>
  useWrite({
    write: (commentId: string) => deleteRow('crm_opportunity_comments', commentId),
    success: 'Comentário excluído!',
    failure: 'Erro ao excluir comentário',
    changes,
  });
