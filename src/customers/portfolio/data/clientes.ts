import { type InfiniteData, type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { matchingSearch } from '@/backend/matchingSearch';
import { fetchAllPages, isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';
import { useInfiniteQuery, useQuery } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { fetchOrReadSaved, type TellAge } from '@/offline/queries/fetchOrReadSaved';
import { fetchAndKeep, readCopy } from '@/offline/queries/savedCopies';
import { errorMessageOf } from '@/shared/errors';
import { textFinder } from '@/shared/text';
import type { Cliente } from '../rules/customer';
import {
  type ClientesPageResult,
  clientesPageSize,
  findClientes,
  initialLettersOf,
  type ListRequest,
  pageOf,
  type SearchableCliente,
  searchableClientes,
  searchedFieldsOf,
} from '../rules/customerList';
import { fetchDeviceClientes, loadOfflineClientes, useDeviceClientes } from './deviceClientes';

const MOST_ROWS = 10_000;

const savedKeyOf = (search: string) => ['clientes', search];

async function readSavedClientes(search: string, tellAge: TellAge): Promise<Cliente[]> {
  const own = await readCopy<Cliente[]>(savedKeyOf(search), tellAge);
  if (own) return own;
  const all = (await readCopy<Cliente[]>(savedKeyOf(''), tellAge)) ?? (await loadOfflineClientes());
  if (all.length === 0) throw new Error('Sem conexão e sem dados em cache');
  return [...textFinder(all, searchedFieldsOf)(search)];
}

/** One whom the pickers of this device have offered; the catalog holds a salesperson's own customers only. */
export const readOfferedCliente = async (id: string) =>
  (await readCopy<Cliente[]>(savedKeyOf('')))?.find((cliente) => cliente.id === id);

const fetchClientes = (search: string) =>
  fetchAllPages<Cliente>(async (from, to) => {
    if (from >= MOST_ROWS) return { data: [], error: null };
    const page = supabase
      .from('clientes')
      .select('*')
      .eq('status', 'ativo')
      .order('razao_social')
      .order('id')
      .range(from, to);
    return matchingSearch(page, search);
  });

/** The active customers by name, for pickers. */
export const useClientes = (search = '', enabled = true) =>
  useQuery({
    enabled,
    queryKey: savedKeyOf(search),
    // Too large to be there with the first screen: the copy is read when it is needed.
    meta: { keptOnDevice: false },
    reads: ['clientes'],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchAndKeep(savedKeyOf(search), () => fetchClientes(search)),
        (tellAge) => readSavedClientes(search, tellAge),
      ),
  });

const NOBODY: ClientesPageResult = { data: [], nextPage: undefined, totalCount: 0 };

/** Someone is still typing: what the device found is on the screen, and only the last word is asked for. */
const TYPING_PAUSE_MS = 250;

async function untilTypingRests(signal: AbortSignal) {
  await new Promise((rested) => setTimeout(rested, TYPING_PAUSE_MS));
  signal.throwIfAborted();
}

async function fetchPageOnline(
  request: ListRequest,
  page: number,
  signal: AbortSignal,
): Promise<ClientesPageResult> {
  const { customerIds, typeIds, includeInactive } = request;
  const rows = dataOrThrow(
    await withNetworkTimeout(
      supabase
        .rpc('buscar_clientes_filtrados', {
          // The procedure takes null for "no restriction", which the generated types leave out.
          p_cliente_ids: customerIds as string[],
          p_search: (request.search.trim() || null) as string,
          p_letter: (request.letter || null) as string,
          p_tipo_ids: (typeIds.length > 0 ? typeIds : null) as string[],
          p_include_inactive: includeInactive,
          p_offset: page * clientesPageSize,
          p_limit: clientesPageSize,
        })
        .abortSignal(signal),
    ),
  ) as unknown as { data: Cliente; total_count: number }[];
  return {
    data: rows.map(({ data }) => data),
    nextPage: rows.length === clientesPageSize ? page + 1 : undefined,
    totalCount: rows[0]?.total_count ?? 0,
  };
}

async function fetchPage(queryClient: QueryClient, request: ListRequest, page: number, signal: AbortSignal) {
  if (request.customerIds?.length === 0) return NOBODY;
  const fromDevice = async () => pageOf(findClientes(await fetchDeviceClientes(queryClient), request), page);
  if (isOfflineNow()) return fromDevice();
  if (page === 0 && request.search.trim()) await untilTypingRests(signal);
  try {
    return await fetchPageOnline(request, page, signal);
  } catch (error) {
    if (signal.aborted || page > 0 || !isNetworkErrorMessage(errorMessageOf(error))) throw error;
    // The signal went before the monitor noticed: the customer stands at the door all the same.
    const saved = await fromDevice();
    if (saved.totalCount === 0) throw error;
    return saved;
  }
}

type Pages = InfiniteData<ClientesPageResult, number>;

const asPages = (page: ClientesPageResult): Pages => ({ pages: [page], pageParams: [0] });

/** While the backend looks, the device shows what it finds itself; else what remains of the last answer. */
function firstGuess(
  request: ListRequest,
  device: SearchableCliente[] | undefined,
  previous: Pages | undefined,
): Pages | undefined {
  const known = device?.length
    ? device
    : searchableClientes(previous?.pages.flatMap(({ data }) => data) ?? []);
  const found = findClientes(known, request);
  return found.length > 0 ? asPages(pageOf(found, 0)) : undefined;
}

/**
 * The customers fifty at a time. The backend answers every part of the request, or the device without a network;
 * `request` stays the same object while nothing in it changes.
 */
export function useClientesInfinite(request: ListRequest, enabled = true) {
  const queryClient = useQueryClient();
  const { isEffectivelyOnline } = useOnlineStatus();
  const device = useDeviceClientes();
  const { search, letter, customerIds, includeInactive, typeIds } = request;
  const idsKey = useMemo(() => customerIds && [...customerIds].sort().join(','), [customerIds]);
  const typesKey = typeIds.length > 0 ? [...typeIds].sort().join(',') : null;
  // The same function as long as the question is the same, or the whole device is searched with every drawing.
  const guess = useCallback(
    (previous: Pages | undefined) => firstGuess(request, device, previous),
    [request, device],
  );
  return useInfiniteQuery({
    // The device's own catalog answers without a network.
    meta: { keptOnDevice: false },
    queryKey: [
      'clientes-infinite',
      search,
      letter,
      idsKey,
      includeInactive,
      typesKey,
      isEffectivelyOnline,
    ] as const,
    reads: ['clientes'],
    queryFn: ({ pageParam, signal }) => fetchPage(queryClient, request, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: ({ nextPage }) => nextPage,
    placeholderData: guess,
    gcTime: 10 * 60_000,
    enabled,
  });
}

async function fetchLetras(): Promise<Set<string>> {
  const rows = dataOrThrow(await supabase.rpc('get_letras_clientes')) as { letra: string | null }[];
  return new Set(rows.flatMap(({ letra }) => (letra ? [letra.toUpperCase()] : [])));
}

export const useClientesLetras = () =>
  useQuery({
    queryKey: ['clientes-letras'],
    reads: ['clientes'],
    queryFn: () => fetchOrReadSaved(fetchLetras, async () => initialLettersOf(await loadOfflineClientes())),
    staleTime: 30 * 60_000,
  });
