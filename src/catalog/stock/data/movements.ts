/*
 * Reads stock movements page by page and registers manual ones. Registering takes two writes,
 * first the product's stock and then the movement, with no transaction around them. The stock is
 * therefore written only over the value just read, and a shared map remembers attempts whose
 * outcome is unknown. A retry has to come with the same movement id, or it can't find its earlier
 * attempt.
 */
import { keepPreviousData } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { roundTo } from '@/shared/numbers';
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
  // Movements of the same moment are ordered by id, so that none slips between two pages. The
  // range includes both ends: page 2 of 20 reads rows 20 to 39.
  const answer = await rows
    .order('created_at', { ascending: false })
    .order('id')
    .range((page - 1) * pageSize, page * pageSize - 1);
  // Counts all rows that match the filters, not just this page; 41 rows at 20 a page make 3 pages.
  const totalCount = answer.count ?? 0;
  return {
    data: dataOrThrow(answer),
    totalCount,
    totalPages: Math.ceil(totalCount / pageSize),
  };
}

export const useMovimentacoesEstoque = (filters: MovementFilters, enabled = true) => {
  const { produtoId, pedidoId, tipo, dataInicio, dataFim, page = 1, pageSize = 20 } = filters;
  // Each filter is part of the key, so every combination is cached by itself. The joined names and
  // order numbers are why the other two tables are listed too. The previous rows stay in sight
  // while the next page loads.
  return useQuery({
    queryKey: ['movimentacoes-estoque', produtoId, pedidoId, tipo, dataInicio, dataFim, page, pageSize],
    reads: ['movimentacoes_estoque', 'pedidos', 'produtos'],
    queryFn: () => fetchMovements(filters),
    enabled,
    placeholderData: keepPreviousData,
  });
};

/**
 * Null is a stock that was never set. Sums treat it as a number, but the guarded write needs the
 * raw value to find the row.
 */
type Stock = number | null;

const storedStock = async (productId: string): Promise<Stock> =>
  dataOrThrow(await supabase.from('produtos').select('estoque_disponivel').eq('id', productId).single())
    .estoque_disponivel;

/** Writes only over the stock that the caller knows; answers false when somebody has changed it meanwhile. */
async function changeStock(productId: string, known: Stock, next: Stock): Promise<boolean> {
  // The known stock is part of the update's own condition, so comparing and writing happen in one
  // statement. Null needs 'is', because in SQL nothing equals null.
  const rows = await changeRows(
    supabase
      .from('produtos')
      .update({ estoque_disponivel: next })
      .eq('id', productId)
      .filter('estoque_disponivel', known === null ? 'is' : 'eq', known)
      .select('id'),
    'any',
  );
  return rows.length > 0;
}

/** Orders take stock all the time; after so many collisions something else is wrong. */
const MOST_ATTEMPTS = 10;

export type ManualMovement = {
  /** Made before the first try and kept for the next ones. */
  id: string;
  produtoId: string;
  produtoCodigo: string | null;
  tipo: ManualMovementType;
  quantidade: number;
  observacao: string | null;
};

/** Stock changes whose answers got lost, by the id of their movement. */
const unconfirmed = new Map<string, { before: number; after: number }>();

/** How much of today's stock an earlier try of the same movement has already put there or taken. */
async function alreadyMoved(movementId: string, stock: number): Promise<number> {
  const attempt = unconfirmed.get(movementId);
  if (!attempt) return 0;
  const [row] = dataOrThrow(
    await supabase
      .from('movimentacoes_estoque')
      .select('quantidade_anterior, quantidade_posterior')
      .eq('id', movementId),
  );
  // The movement was recorded, so its signed difference is already part of the stock: positive for
  // an entry, negative for a withdrawal.
  if (row) return toNumber(row.quantidade_posterior) - toNumber(row.quantidade_anterior);
  // No movement was recorded, so the stock itself has to tell. After an attempt from 10 to 15, a
  // stock of 15 counts as moved by 5, and any other value as not moved.
  return stock === attempt.after ? attempt.after - attempt.before : 0;
}

export async function registerMovement({
  id,
  produtoId,
  produtoCodigo,
  tipo,
  quantidade,
  observacao,
}: ManualMovement) {
  const { data: session } = await supabase.auth.getSession();
  for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
    // Read again on each round, because a round is repeated only when the stock was no longer the
    // one read.
    const stored = await storedStock(produtoId);
    const moved = await alreadyMoved(id, toNumber(stored));
    // Takes the earlier attempt out before counting again. If an entry of 5 already made 10 into
    // 15, this gives 10 and the result is 15 once more, not 20. Rounding removes the remains of
    // decimal arithmetic.
    const before = roundTo(toNumber(stored) - moved, 6);
    const after = stockAfter(tipo, before, quantidade);
    const earlier = unconfirmed.get(id);
    // Noted before the write, since an error thrown by the write leaves open whether it arrived;
    // the entry then stays for the next try.
    unconfirmed.set(id, { before, after });
    if (!(await changeStock(produtoId, stored, after))) {
      // Nothing was written in this round, so its note must go. An older note is put back, as it
      // may still describe a write that did arrive.
      if (earlier) unconfirmed.set(id, earlier);
      else unconfirmed.delete(id);
      continue;
    }
    try {
      await insertRow('movimentacoes_estoque', {
        id,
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
    } catch (error) {
      // Only the database gives a code; without one the movement may well be recorded, and the next try finds out.
      if (!isRefusal(error)) throw error;
      // The database refused the movement, so the stock is taken back, but only if it still holds
      // the value written here. With no earlier attempt the raw value returns, null included;
      // otherwise the stock goes back to before that attempt too.
      await changeStock(produtoId, after, moved === 0 ? stored : before);
      unconfirmed.delete(id);
      throw error;
    }
    unconfirmed.delete(id);
    return { estoqueAnterior: before, estoquePosterior: after, tipo };
  }
  // Reached only when every round found the stock changed between reading and writing.
  throw new Error('O estoque deste produto está mudando neste momento. Tente novamente.');
}

const isRefusal = (error: unknown) => !!((error as Error).cause as { code?: string } | undefined)?.code;

/**
 * Names both tables as changed, because one registration writes the movement and the product's
 * stock.
 */
export const useRegistrarMovimentacaoEstoque = () =>
  useWrite({
    write: registerMovement,
    success: ({ tipo }) =>
      tipo === 'entrada'
        ? 'Entrada de estoque registrada com sucesso'
        : 'Saída de estoque registrada com sucesso',
    failure: 'Erro ao registrar movimentação',
    changes: ['movimentacoes_estoque', 'produtos'],
  });
