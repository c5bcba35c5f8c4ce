import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

type NewDashboard = { name: string; description: string; is_public?: boolean };

/** Those that the backend shows to the caller, the last changed first. */
export function useBiDashboards() {
  const { user } = useAuth();
  const query = useQuery({
    queryKey: ['bi-dashboards'],
    reads: ['bi_dashboards'],
    enabled: !!user,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('bi_dashboards')
          .select('*')
          .order('updated_at', { ascending: false })
          .order('id'),
      ),
  });
  const create = useWrite({
    write: (input: NewDashboard, ids) => insertRow('bi_dashboards', { id: ids(), ...input }),
    success: 'Dashboard criado com sucesso',
    failure: 'Erro ao criar dashboard',
    changes: ['bi_dashboards'],
  });
  const remove = useWrite({
    write: (id: string) => deleteRow('bi_dashboards', id),
    success: 'Dashboard removido com sucesso',
    failure: 'Erro ao remover dashboard',
    changes: ['bi_dashboards'],
  });
  return { query, create, remove };
}

export const useUpdateBiDashboard = () =>
  useWrite({
    write: ({ id, ...changes }: Update<'bi_dashboards'> & { id: string }) =>
      updateRow('bi_dashboards', id, changes),
    success: 'Configurações salvas',
    failure: 'Erro ao atualizar dashboard',
    changes: ['bi_dashboards'],
  });
