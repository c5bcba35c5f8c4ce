/*
 * Reads the active ideal-mix rows of a customer type in two independent queries, one for product
 * lines and one for single products with their product data joined. Both sort by prioridade and
 * then by id, so rows of equal priority keep a steady order.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

/** How the purchases of a type of customer should spread over the product lines. */
export const useMixIdealTipoCliente = (tipoClienteId: string | null | undefined) =>
  useQuery({
    queryKey: ['mix-ideal-tipo-cliente', tipoClienteId],
    reads: ['mix_ideal_tipo_cliente'],
    // The assertion on tipoClienteId relies on enabled, which holds the query back while the id is
    // null, undefined or empty.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('mix_ideal_tipo_cliente')
          .select('*')
          .eq('tipo_cliente_id', tipoClienteId!)
          .eq('ativo', true)
          .order('prioridade')
          .order('id'),
      ),
    enabled: !!tipoClienteId,
  });

/** Single products recommended to a type of customer. */
export const useMixIdealProdutos = (tipoClienteId: string | null | undefined) =>
  useQuery({
    queryKey: ['mix-ideal-produtos', tipoClienteId],
    reads: ['mix_ideal_produtos', 'produtos'],
    // Relies on enabled in the same way.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('mix_ideal_produtos')
          .select('*, produto:produtos(id, codigo, nome, preco_base, categoria, linha_produto_id)')
          .eq('tipo_cliente_id', tipoClienteId!)
          .eq('ativo', true)
          .order('prioridade')
          .order('id'),
      ),
    enabled: !!tipoClienteId,
  });
