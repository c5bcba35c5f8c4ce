/*
 * Reads shops and what they bought lately: for the promoter's own list, for a seller's portfolio
 * and for a single shop. Long lists are read page by page or in chunks of ids. The hooks for a
 * single shop lean on the lists: they start from what a list already holds, read their own copy as
 * well, and newerOf picks the later of the two. This way a shop can be shown from a list that was
 * read before the signal was lost.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { fetchInChunks } from '@/shared/chunks';
import { groupBy } from '@/shared/groupBy';
import type { VendedorId } from '@/shared/ids';
import { compareTexts } from '@/shared/text';
import { historyStart, type RecentProduct, recentProductsOf } from '../rules/history';
import { useCurrentPromotor } from './promotores';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

type Cliente = Row<'clientes'>;
export type PontoDeVenda = Pick<
  Cliente,
  'id' | 'codigo' | 'razao_social' | 'nome_fantasia' | 'cidade' | 'uf' | 'latitude' | 'longitude'
>;

const columns = 'id, codigo, razao_social, nome_fantasia, cidade, uf, bairro, endereco, latitude, longitude';

/** The customers whom the promoter looks after. */
export const useClientesPromotor = (promotorId: string | undefined) =>
  useQuery({
    queryKey: ['clientes-promotor', promotorId],
    reads: ['clientes', 'clientes_vendedores', 'promotores', 'get_clientes_carteira_promotor'],
    queryFn: async () => {
      // Sorting by id after the name gives shops of the same name a fixed order; without it a shop
      // could appear on two pages or on none.
      const rows = await fetchAllPages((from, to) =>
        supabase
          .rpc('get_clientes_carteira_promotor', { _promotor_id: promotorId! })
          .select(columns)
          .order('razao_social')
          .order('id')
          .range(from, to),
      );
      return rows as PontoDeVenda[];
    },
    enabled: promotorId !== undefined,
  });

export const useTradeVendedoresAtivos = () =>
  useQuery({
    queryKey: ['trade-vendedores-ativos'],
    reads: ['vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('id, codigo, nome')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
  });

async function fetchPortfolio(vendedorId: VendedorId): Promise<PontoDeVenda[]> {
  const links = await fetchAllPages((from, to) =>
    supabase
      .from('clientes_vendedores')
      .select('cliente_id')
      .eq('vendedor_id', vendedorId)
      .eq('ativo', true)
      .order('id')
      .range(from, to),
  );
  // A shop linked twice is asked for once. The chunks are separate requests without an order,
  // hence the sort by name over the joined rows below.
  const rows = await fetchInChunks([...new Set(links.map(({ cliente_id }) => cliente_id))], async (ids) =>
    dataOrThrow(await supabase.from('clientes').select(columns).in('id', ids)),
  );
  return rows.sort((a, b) => compareTexts(a.razao_social, b.razao_social));
}

export const useTradeClientesPorVendedor = (vendedorId: VendedorId | null) =>
  useQuery({
    queryKey: ['trade-clientes-por-vendedor', vendedorId],
    reads: ['clientes', 'clientes_vendedores'],
    queryFn: () => fetchPortfolio(vendedorId!),
    staleTime: 30 * MINUTE_MS,
    gcTime: HOUR_MS,
    enabled: vendedorId !== null,
  });

/** What was read of one shop, or of all of them where that is newer: a shop may not have been opened since. */
function newerOf<Data>(own: UseQueryResult<Data>, listed: Data | undefined, listedAt: number) {
  // Equal times keep the own result, which is the case when it was just seeded from the list. With
  // own read at 1000 and the list at 2000, the list wins. A query without data has the time 0, so
  // a list that has been read beats it.
  const isListNewer = listed !== undefined && listedAt > own.dataUpdatedAt;
  // Data and time are replaced; the loading and error states stay those of the own query.
  return isListNewer ? { ...own, data: listed, dataUpdatedAt: listedAt } : own;
}

/** One shop; a promoter who has never opened it with signal finds it among the assigned ones. */
export function useTradeCliente(id: string) {
  const promotor = useCurrentPromotor();
  const assigned = useClientesPromotor(promotor.data?.id);
  const listed = assigned.data?.find((one) => one.id === id);
  // Seeded with the list's data and time but stale at once, so the shop shows immediately and is
  // still read again by itself.
  const own = useQuery({
    queryKey: ['trade-cliente', id],
    reads: ['clientes'],
    queryFn: async () =>
      dataOrThrow(await supabase.from('clientes').select(columns).eq('id', id).single()) as PontoDeVenda,
    initialData: listed,
    initialDataUpdatedAt: assigned.dataUpdatedAt,
    // The shop may have changed since the list was read.
    staleTime: 0,
  });
  return newerOf(own, listed, assigned.dataUpdatedAt);
}

const historyColumns = 'cliente_id, produto_id, produto_codigo, produto_nome';

/**
 * The ids are split into chunks, and the rows of a chunk into pages. The newest orders come first,
 * with id to keep rows of one date in a fixed order between pages.
 */
const fetchPurchases = (clienteIds: readonly string[], months: number) =>
  fetchInChunks(clienteIds, (ids) =>
    fetchAllPages((from, to) =>
      supabase
        .from('pedido_historico')
        .select(historyColumns)
        .in('cliente_id', ids)
        .gte('data_pedido', historyStart(months))
        .order('data_pedido', { ascending: false })
        .order('id')
        .range(from, to),
    ),
  );

/** More shops than one promoter visits in weeks would only fill the device. */
const MOST_PREPARED = 300;

/** What each assigned shop has bought lately, read while there is signal: shelves are counted without. */
export function useHistoricoDaCarteira(months: number) {
  const promotor = useCurrentPromotor();
  const { data: clientes } = useClientesPromotor(promotor.data?.id);
  return useQuery({
    queryKey: ['produtos-hist-carteira', promotor.data?.id, months, clientes?.length],
    reads: ['pedido_historico'],
    queryFn: async (): Promise<Record<string, RecentProduct[]>> => {
      // Takes the first 300 in the order of the list, by razao_social: of 320 shops the last 20
      // get no entry, and useProdutosHistCliente then relies on its own reading.
      const ids = clientes!.slice(0, MOST_PREPARED).map(({ id }) => id);
      const purchases = groupBy(await fetchPurchases(ids, months), ({ cliente_id }) => cliente_id);
      // Built from ids and not from the purchases, so a shop that bought nothing gets an entry too
      // and differs from one that was not prepared.
      return Object.fromEntries(ids.map((id) => [id, recentProductsOf(purchases.get(id) ?? [])]));
    },
    staleTime: 12 * HOUR_MS,
    enabled: clientes !== undefined,
  });
}

export function useProdutosHistCliente(clienteId: string, months: number) {
  const prepared = useHistoricoDaCarteira(months);
  const listed = prepared.data?.[clienteId];
  const own = useQuery({
    queryKey: ['produtos-hist-cliente', clienteId, months],
    reads: ['pedido_historico'],
    queryFn: async () => recentProductsOf(await fetchPurchases([clienteId], months)),
    initialData: listed,
    initialDataUpdatedAt: prepared.dataUpdatedAt,
    staleTime: 0,
  });
  return newerOf(own, listed, prepared.dataUpdatedAt);
}
