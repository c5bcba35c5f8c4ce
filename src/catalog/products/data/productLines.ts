/*
 * Reads the product lines of linhas_produto through two queries, one for the whole table and one
 * for the rows whose ativo is true. Both sort by ordem and then by id, so lines that share an
 * ordem keep a steady order.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

export type ProductLine = {
  id: string;
  codigo: string;
  nome: string;
  cor: string | null;
  icone: string | null;
  ativo: boolean | null;
  ordem: number | null;
};

/** Also those no longer in use. */
export const useLinhasProduto = () =>
  useQuery({
    queryKey: ['linhas-produto'],
    reads: ['linhas_produto'],
    queryFn: async (): Promise<ProductLine[]> =>
      dataOrThrow(await supabase.from('linhas_produto').select('*').order('ordem').order('id')),
  });

/**
 * A null ativo fails the filter just as false does.
 */
export const useLinhasProdutoAtivas = (enabled = true) =>
  useQuery({
    queryKey: ['linhas-produto', 'ativas'],
    reads: ['linhas_produto'],
    queryFn: async (): Promise<ProductLine[]> =>
      dataOrThrow(
        await supabase.from('linhas_produto').select('*').eq('ativo', true).order('ordem').order('id'),
      ),
    enabled,
  });
