/*
 * Asks the backend who did not buy chosen products, when customers last bought, who has open
 * recommended actions, and who has overdue or open bills. Apart from the overdue customers, which
 * come as whole rows, the hooks hand out Sets or Maps keyed by customer id, so a list can look up
 * each row directly. The two overdue queries go through `fetchOrReadSaved` and share
 * `summarizeOverdueBoletosOffline` as their source on the device. The other hooks have no such
 * second source here.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { actionPriorityWeight } from '@/customers/actions/rules/recommendedActions';
import { fetchOrReadSaved, type TellAge } from '@/offline/queries/fetchOrReadSaved';
import { fetchAndKeep, readCopy } from '@/offline/queries/savedCopies';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { fetchInChunks } from '@/shared/chunks';
import {
  type Boleto,
  type BoletosVencidosInfo,
  summarizeOverdueBoletos,
} from '../../receivables/rules/boleto';
import type { Cliente } from '../rules/customer';
import { loadOfflineClientes } from './deviceClientes';

/**
 * What the backend knows about many customers at once: the list's marks and its heavier filters. The answers of
 * procedures are read page by page, too: a large company has more customers than one answer holds.
 */

export function useClientesNaoCompraram(
  produtoIds: readonly string[],
  grupoIds: readonly string[],
  dias: number | null,
) {
  const tenantId = useTenantId();
  // Sorted copies make the order of picking irrelevant: choosing b then a gives the same query key
  // as a then b, so both share one cached answer. The caller's arrays stay untouched.
  const products = [...produtoIds].sort();
  const groups = [...grupoIds].sort();
  return useQuery({
    queryKey: ['clientes-nao-compraram', tenantId, products, groups, dias],
    reads: ['clientes', 'itens_pedido', 'pedidos', 'produtos'],
    enabled: Boolean(tenantId) && products.length + groups.length > 0,
    queryFn: async (): Promise<Set<string>> => {
      // An unused criterion is sent as null, not as an empty list or a 0. With two products, no
      // group and `dias` 0, only `p_produto_ids` holds a value.
      const asked = {
        p_produto_ids: products.length > 0 ? products : null,
        p_grupo_ids: groups.length > 0 ? groups : null,
        p_dias: dias && dias > 0 ? dias : null,
      };
      const rows: (string | { id: string })[] = await fetchAllPages((from, to) =>
        supabase.rpc('get_clientes_que_nao_compraram', asked).range(from, to),
      );
      // A row may be a bare id or an object with an id. Both are reduced to the id, and empty ones
      // are dropped.
      return new Set(rows.map((row) => (typeof row === 'string' ? row : row.id)).filter(Boolean));
    },
  });
}

export const useClientesUltimaCompra = (enabled = true) =>
  useQuery({
    queryKey: ['clientes-ultima-compra'],
    reads: ['pedidos'],
    enabled,
    queryFn: async (): Promise<Map<string, string>> => {
      const rows = await fetchAllPages((from, to) =>
        supabase.rpc('get_clientes_ultima_compra').order('cliente_id').range(from, to),
      );
      // A row lacking the id or the date is skipped, so a customer without a known purchase is
      // absent from the Map instead of holding an empty date. `passesFilters` relies on that
      // absence.
      return new Map(
        rows.flatMap(({ cliente_id, ultima_compra }) =>
          cliente_id && ultima_compra ? [[cliente_id, ultima_compra] as const] : [],
        ),
      );
    },
  });

export type ClienteAcoesInfo = { count: number; maxPrioridade: string };

/**
 * A priority that is not in the table weighs 0, so it can never displace one already found.
 */
const weightOf = (priority: string) => actionPriorityWeight[priority] ?? 0;

export function useClientesComAcoes() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['clientes-com-acoes', tenantId],
    reads: ['recommend_actions'],
    enabled: Boolean(tenantId),
    queryFn: async (): Promise<Map<string, ClienteAcoesInfo>> => {
      const found = new Map<string, ClienteAcoesInfo>();
      // Pages are cut by position, so the rows need a fixed order. Without the sort by the unique
      // id, a row could show up on two pages and be counted twice, or on none.
      const rows = await fetchAllPages((from, to) =>
        supabase
          .from('recommend_actions')
          .select('cliente_id, prioridade')
          .eq('tenant_id', tenantId as string)
          .in('status', ['sugerida', 'aceita', 'em_execucao'])
          .order('id')
          .range(from, to),
      );
      for (const { cliente_id, prioridade } of rows) {
        if (!cliente_id) continue;
        const known = found.get(cliente_id);
        // Only a strictly higher weight replaces the known priority, so on a tie the row read
        // first stays. Three rows of one customer weighing 1, 3 and 2 end as count 3 with the
        // priority of the second row.
        const isMoreUrgent = !known || weightOf(prioridade) > weightOf(known.maxPrioridade);
        found.set(cliente_id, {
          count: (known?.count ?? 0) + 1,
          maxPrioridade: isMoreUrgent ? prioridade : known.maxPrioridade,
        });
      }
      return found;
    },
  });
}

async function fetchOverdueClientes(): Promise<Cliente[]> {
  // Ids come first and rows second. The ids are split into chunks because an `in` filter travels
  // in the request's URL, whose length is limited.
  const ids = await fetchAllPages((from, to) =>
    supabase.rpc('get_clientes_boletos_vencidos_ids').range(from, to),
  );
  return fetchInChunks(ids, async (chunk) =>
    dataOrThrow(await supabase.from('clientes').select('*').in('id', chunk)),
  );
}

export const summarizeOverdueBoletosOffline = async () =>
  summarizeOverdueBoletos(await readCatalogTable<Boleto>('boletos'));

const OVERDUE_KEY = ['clientes', 'boletos_vencidos'];

/** The last answer, else those whose downloaded bills are overdue: an empty list would say that nobody owes. */
async function readSavedOverdueClientes(tellAge: TellAge): Promise<Cliente[]> {
  const saved = await readCopy<Cliente[]>(OVERDUE_KEY, tellAge);
  // An empty copy is treated like a missing one, so the downloaded bills are still consulted
  // before the answer is an empty list.
  if (saved?.length) return saved;
  const overdue = await summarizeOverdueBoletosOffline();
  // The customers on the device are loaded only when at least one of them has an overdue bill.
  return overdue.size === 0 ? [] : (await loadOfflineClientes()).filter(({ id }) => overdue.has(id));
}

/** Whole rows, blocked and inactive customers too: who owes is looked for whatever their status. */
export const useClientesComBoletosVencidos = (enabled = true) =>
  useQuery({
    queryKey: OVERDUE_KEY,
    meta: { keptOnDevice: false },
    reads: ['boletos', 'clientes'],
    enabled,
    // The fetch and the reader use the same key, so the reader looks where the last answer was
    // kept.
    queryFn: () =>
      fetchOrReadSaved(() => fetchAndKeep(OVERDUE_KEY, fetchOverdueClientes), readSavedOverdueClientes),
  });

/**
 * Kept outside the hook so that `select` has the same identity on each render; an inline function
 * would build a new Set every time. The cache itself holds the plain array.
 */
const asSet = (ids: string[]) => new Set(ids);

export const useClientesComBoletosAbertos = () =>
  useQuery({
    queryKey: ['clientes', 'boletos_abertos'],
    reads: ['boletos'],
    queryFn: (): Promise<string[]> =>
      fetchAllPages((from, to) => supabase.rpc('get_clientes_boletos_abertos_ids').range(from, to)),
    select: asSet,
  });

const SUMMARY_KEY = ['boletos', 'vencidos_info'];

const byCliente = (infos: readonly BoletosVencidosInfo[]) =>
  new Map(infos.map((info) => [info.clienteId, info]));

async function readSavedOverdueSummary(tellAge: TellAge) {
  // Here the downloaded bills go first and the saved copy second, the reverse of
  // `readSavedOverdueClientes`. A failed read becomes null, so the copy is still tried, just as
  // when no bill is overdue.
  const counted = await summarizeOverdueBoletosOffline().catch(() => null);
  if (counted && counted.size > 0) return [...counted.values()];
  return (await readCopy<BoletosVencidosInfo[]>(SUMMARY_KEY, tellAge)) ?? [];
}

async function fetchOverdueSummary(): Promise<BoletosVencidosInfo[]> {
  const rows = await fetchAllPages((from, to) =>
    supabase.rpc('get_boletos_vencidos_resumo').order('cliente_id').range(from, to),
  );
  // Rows without a customer cannot be keyed by `byCliente` and are dropped. Missing figures become
  // 0, and `Number` also takes sums that arrive as text.
  return rows.flatMap(({ cliente_id, dias_atraso, valor_total, quantidade }) =>
    cliente_id
      ? [
          {
            clienteId: cliente_id,
            diasAtraso: Number(dias_atraso ?? 0),
            valorTotal: Number(valor_total ?? 0),
            quantidadeBoletos: Number(quantidade ?? 0),
          },
        ]
      : [],
  );
}

/** Who owes, since when and how much. */
export const useBoletosVencidosResumo = () =>
  useQuery({
    queryKey: SUMMARY_KEY,
    reads: ['boletos'],
    staleTime: 10 * 60_000,
    queryFn: () => fetchOrReadSaved(fetchOverdueSummary, readSavedOverdueSummary),
    select: byCliente,
  });
