/*
 * Reads the saved queries for a signed-in user and offers the writes that add and remove them. The
 * read and both writes name the same table, in reads and in changes, and those names have to stay
 * in step.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

export type SavedQuery = Row<'bi_saved_queries'>;
/**
 * description is always a string here, so a query saved without one carries an empty text.
 */
type NewQuery = Pick<SavedQuery, 'name' | 'sql' | 'is_public'> & { description: string };

export function useBiSavedQueries() {
  const { user } = useAuth();
  const query = useQuery({
    queryKey: ['bi-saved-queries'],
    reads: ['bi_saved_queries'],
    enabled: !!user,
    // Latest update first; the id settles ties, so that rows with equal times keep the same order
    // between reads.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('bi_saved_queries')
          .select('*')
          .order('updated_at', { ascending: false })
          .order('id'),
      ),
  });
  const save = useWrite({
    write: (input: NewQuery, ids) => insertRow('bi_saved_queries', { id: ids(), ...input }),
    success: 'Query salva com sucesso',
    failure: 'Erro ao salvar query',
    changes: ['bi_saved_queries'],
  });
  const remove = useWrite({
    write: (id: string) => deleteRow('bi_saved_queries', id),
    success: 'Query removida com sucesso',
    failure: 'Erro ao remover query',
    changes: ['bi_saved_queries'],
  });
  return { query, save, remove };
}
