import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

export type Operation = { id: string; codigo: string; descricao: string; ativo: boolean | null };

/** Every operation code, also those no longer in use: older combos may still carry them. */
export const useAllOperacoes = (enabled = true) =>
  useQuery({
    queryKey: ['operacoes', 'todas-incluindo-inativas'],
    reads: ['operacoes'],
    queryFn: async (): Promise<Operation[]> =>
      dataOrThrow(
        await supabase
          .from('operacoes')
          .select('id, codigo, descricao, ativo')
          .order('descricao')
          .order('id'),
      ),
    enabled,
  });
