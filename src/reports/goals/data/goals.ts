/*
 * Reads a month's goals and the sales that count towards them, and writes goals. The hooks for one
 * user and `keepGoals` share the query builders, so both work under the same keys. Sales from the
 * backend pass through `plusOwnSales`, which adds this device's own orders. The admin hooks read
 * everybody's goals under keys of their own, and `fetchAdminMetasVendas` joins the revenue goals
 * to what each person has sold.
 */
import { useCallback } from 'react';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { fetchGoalScope } from '@/access/data/sellerScope';
import { tableWrites } from '@/access/data/tableWrites';
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { type OwnOrder, useWithOwnOrders } from '@/offline/outbox/ownOrders';
import { queryClient } from '@/offline/queries/queryClient';
import { takenAt } from '@/offline/rules/storedRecords';
import type { LoginId } from '@/shared/ids';
import { piecesOf } from '@/shared/orderFigures';
import { toNumber } from '@/shared/toNumber';
import { type GoalMonth, monthBounds, monthOf } from '../rules/goalMonth';

/** Others sell and set goals while nobody looks; each time the page opens it asks again, which costs little. */
const staleTime = 0;

export type MetaVendas = { id: string; vendedor_id: LoginId; valor_meta: number };

/**
 * `produto` comes from the join and may be null, so a goal may have to be shown without a product
 * name.
 */
export type MetaProduto = {
  id: string;
  vendedor_id: LoginId;
  produto_id: string;
  quantidade_meta: number;
  produto: { id: string; nome: string; codigo: string | null } | null;
};

/**
 * Pieces by `produto_id`. A product may have no entry, which `plusOwnSales` takes for 0.
 */
export type VendasRealizadas = { valorTotal: number; quantidadePorProduto: Record<string, number> };

/** Without a login, the goals of the whole company. */
async function fetchMetasVendas({ mes, ano }: GoalMonth, login?: LoginId): Promise<MetaVendas[]> {
  const read = supabase
    .from('metas_vendas')
    .select('id, vendedor_id, valor_meta')
    .eq('mes', mes)
    .eq('ano', ano);
  // The order by `id` gives the rows a fixed sequence, which the database does not promise by
  // itself.
  return dataOrThrow(await (login ? read.eq('vendedor_id', login) : read).order('id'));
}

/**
 * The oldest goal comes first, and `id` decides between goals of the same instant, so the list
 * does not shift from one read to the next.
 */
async function fetchMetasProdutos({ mes, ano }: GoalMonth, login?: LoginId): Promise<MetaProduto[]> {
  const read = supabase
    .from('metas_produtos')
    .select('id, vendedor_id, produto_id, quantidade_meta, produto:produtos (id, nome, codigo)')
    .eq('mes', mes)
    .eq('ano', ano);
  // The cast switches the compiler's check off: a change to the columns selected above has to be
  // made in `MetaProduto` by hand.
  return dataOrThrow(
    await (login ? read.eq('vendedor_id', login) : read).order('created_at').order('id'),
  ) as unknown as MetaProduto[];
}

/** The goals of whoever the screens show: the signed-in user, or the one who is simulated. */
export function useMetasVendas({ mes, ano }: GoalMonth) {
  const { effectiveUserId } = useEffectiveUser();
  // The `!` only quiets the compiler. Without a user the query is still described, with null in
  // its key, but `enabled` keeps it from running.
  return useQuery({
    ...metasVendasQuery({ mes, ano }, effectiveUserId!),
    enabled: effectiveUserId !== null,
    staleTime,
  });
}

export function useMetasProdutos({ mes, ano }: GoalMonth) {
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    ...metasProdutosQuery({ mes, ano }, effectiveUserId!),
    enabled: effectiveUserId !== null,
    staleTime,
  });
}

/**
 * The rpc has to wait for the scope, which settles whose sales are added up.
 */
async function fetchVendasRealizadas(month: GoalMonth, login: LoginId): Promise<VendasRealizadas> {
  const p_vendedores = await fetchGoalScope(login);
  return dataOrThrow(
    await supabase.rpc('get_vendas_realizadas', { ...monthBounds(month), p_vendedores }),
  ) as VendasRealizadas;
}

/** What this device has sold since the figures were read. */
function plusOwnSales(
  known: VendasRealizadas,
  orders: readonly OwnOrder[],
  month: GoalMonth,
): VendasRealizadas {
  // `mes` counts from 1 and `Date` from 0, so `month.mes` already means the following month: 12
  // gives 1 January of the next year. Both are local time, as in `monthBounds`.
  const first = new Date(month.ano, month.mes - 1, 1);
  const next = new Date(month.ano, month.mes, 1);
  const counted = orders.filter((order) => takenAt(order) >= first && takenAt(order) < next);
  // A copy, since `known` belongs to the caller: adding to it in place would count the same orders
  // again at the next call.
  const quantidadePorProduto = { ...known.quantidadePorProduto };
  for (const item of counted.flatMap(({ itens }) => itens)) {
    const id = String(item.produto_id);
    // With 12 pieces known and two own items of 3 and 5, the product ends at 20.
    quantidadePorProduto[id] = (quantidadePorProduto[id] ?? 0) + piecesOf(item);
  }
  // Gross and with drafts, as the backend counts what goals are about.
  const valorTotal = counted.reduce(
    (sum, { pedido }) => sum + toNumber(pedido.valor_total),
    known.valorTotal,
  );
  return { valorTotal, quantidadePorProduto };
}

/** What counts towards the goals: the own sales, a leader's whole team's, the company's for who only administers. */
export function useVendasRealizadas({ mes, ano }: GoalMonth) {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  const sales = useQuery({
    ...vendasRealizadasQuery({ mes, ano }, effectiveUserId!),
    enabled: effectiveUserId !== null,
    staleTime,
  });
  // Depends on the two numbers and not on the month object, which `useGoalMonth` makes anew at
  // each render; the function would change each time with it.
  const withOwnSales = useCallback(
    (known: VendasRealizadas, orders: readonly OwnOrder[]) => plusOwnSales(known, orders, { mes, ano }),
    [mes, ano],
  );
  // While somebody is simulated the figures are that person's, and the orders of this device stay
  // out of them.
  return useWithOwnOrders(sales, withOwnSales, !isSimulating);
}

/**
 * The hook and `keepGoals` both need this key: if one of them built its own, the page would not
 * find what was fetched ahead. The login is part of it, so a simulated user's goals stay apart
 * from those of the signed-in one.
 */
const metasVendasQuery = ({ mes, ano }: GoalMonth, login: LoginId) => {
  const queryKey = ['metas_vendas', mes, ano, login];
  return queryOptions({
    queryKey,
    reads: ['metas_vendas'],
    queryFn: () => fetchMetasVendas({ mes, ano }, login),
  });
};

/**
 * `produtos` is among the tables read because each goal brings its product's name and code along.
 */
const metasProdutosQuery = ({ mes, ano }: GoalMonth, login: LoginId) => {
  const queryKey = ['metas_produtos', mes, ano, login];
  return queryOptions({
    queryKey,
    reads: ['metas_produtos', 'produtos'],
    queryFn: () => fetchMetasProdutos({ mes, ano }, login),
  });
};

const vendasRealizadasQuery = ({ mes, ano }: GoalMonth, login: LoginId) => {
  const queryKey = ['vendas_realizadas', mes, ano, login];
  return queryOptions({
    queryKey,
    reads: ['hierarquia_comercial', 'itens_pedido', 'pedidos', 'user_roles', 'vendedores'],
    queryFn: () => fetchVendasRealizadas({ mes, ano }, login),
  });
};

/** This month's goals, and what counts towards them, for a day without a network. */
export async function keepGoals(login: LoginId): Promise<void> {
  const month = monthOf(new Date());
  // The three reads run side by side. One that fails rejects the whole call, but the others still
  // run to their end.
  await Promise.all([
    queryClient.fetchQuery(metasVendasQuery(month, login)),
    queryClient.fetchQuery(metasProdutosQuery(month, login)),
    queryClient.fetchQuery(vendasRealizadasQuery(month, login)),
  ]);
}

/**
 * `goalTotals` skips a goal if any login in `acima` has a goal in the same list.
 */
export type AdminMetaVendas = MetaVendas & {
  total_vendas: number;
  nome: string | null;
  /** Whose goals hold this one. */
  acima: LoginId[];
};

/**
 * The goals lead: somebody who has sold but has no goal this month does not appear.
 */
async function fetchAdminMetasVendas(month: GoalMonth): Promise<AdminMetaVendas[]> {
  const [goals, sold] = await Promise.all([
    fetchMetasVendas(month),
    supabase.rpc('get_vendas_realizadas_equipe', monthBounds(month)),
  ]);
  // The rpc reports a failure in its answer instead of rejecting, so `Promise.all` lets it through
  // and it is thrown only here.
  const people = dataOrThrow(sold) as Record<
    string,
    { nome: string | null; total: number; acima: LoginId[] }
  >;
  return goals.map((goal) => {
    // Somebody missing from the answer counts as 0 sold, without a name and with nobody above.
    const { nome = null, total = 0, acima = [] } = people[goal.vendedor_id] ?? {};
    return { ...goal, total_vendas: total, nome, acima };
  });
}

/** Everybody's goals, each with what counts towards it. */
export const useAdminMetasVendas = ({ mes, ano }: GoalMonth) =>
  useQuery({
    queryKey: ['admin-metas-vendas', mes, ano],
    staleTime,
    reads: ['hierarquia_comercial', 'metas_vendas', 'pedidos', 'profiles', 'vendedores'],
    queryFn: () => fetchAdminMetasVendas({ mes, ano }),
  });

export const useAdminMetasProdutos = ({ mes, ano }: GoalMonth) =>
  useQuery({
    queryKey: ['admin-metas-produtos', mes, ano],
    staleTime,
    reads: ['metas_produtos', 'produtos'],
    // No login is passed, so the read is narrowed by the month alone.
    queryFn: () => fetchMetasProdutos({ mes, ano }),
  });

/** For the administrators' own goals, on the goals page. */
export const minhasMetasVendas = tableWrites('metas_vendas', {
  create: { success: 'Meta de valor cadastrada com sucesso!', failure: 'Erro ao cadastrar meta de valor' },
  update: { success: 'Meta de valor atualizada!', failure: 'Erro ao atualizar meta' },
  remove: { success: 'Meta removida!', failure: 'Erro ao remover meta' },
});

export const minhasMetasProdutos = tableWrites('metas_produtos', {
  create: {
    success: 'Meta de produto cadastrada com sucesso!',
    failure: 'Erro ao cadastrar meta de produto',
  },
  update: { success: 'Meta de produto atualizada!', failure: 'Erro ao atualizar meta' },
  remove: { success: 'Meta removida!', failure: 'Erro ao remover meta' },
});

/** For everybody's goals, in the administration. */
export const adminMetasVendas = tableWrites('metas_vendas', {
  create: { success: 'Meta criada com sucesso', failure: 'Erro ao criar meta' },
  update: { success: 'Meta atualizada com sucesso', failure: 'Erro ao atualizar meta' },
  remove: { success: 'Meta excluída com sucesso', failure: 'Erro ao excluir meta' },
});

/**
 * The admin pair writes to the same two tables as the `minhas` pair; only the messages differ.
 */
export const adminMetasProdutos = tableWrites('metas_produtos', {
  create: { success: 'Meta de produto criada com sucesso', failure: 'Erro ao criar meta de produto' },
  update: { success: 'Meta de produto atualizada com sucesso', failure: 'Erro ao atualizar meta de produto' },
  remove: { success: 'Meta de produto excluída com sucesso', failure: 'Erro ao excluir meta de produto' },
});
