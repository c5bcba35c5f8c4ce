/*
 * Lists the active vendedores whose cargo is diretor, gerente or coordenador, sorted by nome, with
 * the id to settle equal names.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

/** Who may be responsible for an expense. */
export const useExpenseSupervisors = () =>
  useQuery({
    queryKey: ['supervisores-despesas'],
    reads: ['vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('id, codigo, nome, cargo')
          .eq('ativo', true)
          .in('cargo', ['diretor', 'gerente', 'coordenador'])
          .order('nome')
          .order('id'),
      ),
  });
