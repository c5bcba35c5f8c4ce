import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { useWrite } from '@/backend/useWrite';
import { newId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import { type ManualMovementType, stockAfter } from '../rules/movements';

export type StockMovement = {
  id: string;
  produto_id: string;
  tipo: string;
  quantidade: number;
  quantidade_anterior: number | null;
  quantidade_posterior: number | null;
  observacao: string | null;
  created_at: string;
  produto: { nome: string; codigo: string | null } | null;
  pedido: { numero: number | string } | null;
};

export type MovementFilters = {
  produtoId?: string | null;
  pedidoId?: string | null;
  tipo?: string | null;
  dataInicio?: string | null;
  dataFim?: string | null;
  page?: number;
  pageSize?: number;
};

async function fetchMovements({ page = 1, pageSize = 20, ...filters }: MovementFilters) {
  let rows = supabase
    .from('movimentacoes_estoque')
    .select('*, produto:produtos(nome, codigo), pedido:pedidos(numero)', { count: 'exact' });
  if (filters.produtoId) rows = rows.eq('produto_id', filters.produtoId);
  if (filters.pedidoId) rows = rows.eq('pedido_id', filters.pedidoId);
  if (filters.tipo) rows = rows.eq('tipo', filters.tipo);
  if (filters.dataInicio) rows = rows.gte('created_at', filters.dataInicio);
  if (filters.dataFim) rows = rows.lte('created_at', filters.dataFim);
  const answer = await rows
    .order('created_at', { ascending: false })
    .order('id')
    .range((page - 1) * pageSize, page * pageSize - 1);
  const totalCount = answer.count ?? 0;
  return {
    data: dataOrThrow(answer),
    totalCount,
    totalPages: Math.ceil(totalCount / pageSize),
  };
}

export const useMovimentacoesEstoque = (filters: MovementFilters, enabled = true) => {
  const { produtoId, pedidoId, tipo, dataInicio, dataFim, page = 1, pageSize = 20 } = filters;
  return useQuery({
    queryKey: ['movimentacoes-estoque', produtoId, pedidoId, tipo, dataInicio, dataFim, page, pageSize],
    queryFn: () => fetchMovements(filters),
    enabled,
    placeholderData: keepPreviousData,
  });
};

type Stock = number | null;

const storedStock = async (productId: string): Promise<Stock> =>
  dataOrThrow(await supabase.from('produtos').select('estoque_disponivel').eq('id', productId).single())
    .estoque_disponivel;

/** Writes only over the stock that the caller knows; answers false when somebody has changed it meanwhile. */
async function changeStock(productId: string, known: Stock, next: Stock): Promise<boolean> {
  const update = supabase.from('produtos').update({ estoque_disponivel: next }).eq('id', productId);
  const rows = dataOrThrow(
    await (known === null
      ? update.is('estoque_disponivel', null)
      : update.eq('estoque_disponivel', known)
    ).select('id'),
  );
  return rows.length > 0;
}

/** Orders take stock all the time; after so many collisions something else is wrong. */
const MOST_ATTEMPTS = 10;

export type ManualMovement = {
  produtoId: string;
  produtoCodigo: string | null;
  tipo: ManualMovementType;
  quantidade: number;
  observacao: string | null;
};

export async function registerMovement({
  produtoId,
  produtoCodigo,
  tipo,
  quantidade,
  observacao,
}: ManualMovement) {
  const { data: session } = await supabase.auth.getSession();
  for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
    const stored = await storedStock(produtoId);
    const before = toNumber(stored);
    const after = stockAfter(tipo, before, quantidade);
    if (!(await changeStock(produtoId, stored, after))) continue;
    const { error } = await supabase.from('movimentacoes_estoque').insert({
      id: newId(),
      produto_id: produtoId,
      produto_codigo: produtoCodigo,
      tipo,
      quantidade,
      quantidade_anterior: before,
      quantidade_posterior: after,
      observacao:
        observacao || (tipo === 'entrada' ? 'Entrada manual de estoque' : 'Saída manual de estoque'),
      created_by: session.session?.user.id ?? null,
    });
    if (error) {
      // The user is told that it failed and will repeat it: the stock must not move twice.
      await changeStock(produtoId, after, stored);
      throw new Error(error.message, { cause: error });
    }
    return { estoqueAnterior: before, estoquePosterior: after, tipo };
  }
  throw new Error('O estoque deste produto está mudando neste momento. Tente novamente.');
}

export const useRegistrarMovimentacaoEstoque = () =>
  useWrite({
    write: registerMovement,
    success: ({ tipo }) =>
      tipo === 'entrada'
        ? 'Entrada de estoque registrada com sucesso'
        : 'Saída de estoque registrada com sucesso',
    failure: 'Erro ao registrar movimentação',
    refreshes: ['produtos', 'movimentacoes-estoque'],
  });
