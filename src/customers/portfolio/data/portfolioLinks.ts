/*
 * Works out which customers belong to the signed-in person's portfolio, how many they are, and
 * which customers have no salesperson. `usePortfolioOwner` decides whose portfolio is meant, and
 * the queries wait until it is known. Each answer is asked of the backend with a reader of the
 * device's own tables as the second source, joined through `fetchOrReadSaved`. The last two hooks
 * keep the lists current, one from live changes of the link table and one when the outbox shrinks.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { fetchTeamIds } from '@/access/data/hierarchy';
import { type MeuCargo, useMeuCargo } from '@/access/data/roles';
import { isLeaderCargo } from '@/access/rules/cargos';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { refreshTables, useQuery } from '@/backend/queries';
import { useLiveTable } from '@/backend/useLiveTable';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { useOfflineQueue } from '@/offline/outbox/useOfflineQueue';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCopy } from '@/offline/queries/savedCopies';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { fetchInChunks } from '@/shared/chunks';
import { asVendedorId, type VendedorId } from '@/shared/ids';

/** Who works a customer: the active rows of `clientes_vendedores`. */

type Link = { cliente_id: string; vendedor_id: VendedorId; ativo: boolean | null };
type Who = Pick<MeuCargo, 'id' | 'cargo'>;

const distinct = (links: readonly { cliente_id: string }[]) => [
  ...new Set(links.map(({ cliente_id }) => cliente_id)),
];

/**
 * Only an explicit false excludes a link; one whose `ativo` is null counts as active.
 */
const activeLinksOnDevice = async () =>
  (await readCatalogTable<Link>('clientes_vendedores')).filter(({ ativo }) => ativo !== false);

/**
 * A customer can have links with several of these salespeople, so `cliente_id` alone does not fix
 * the order of the pages; the link's id does. `distinct` then removes repeats within and across
 * chunks.
 */
async function fetchLinkedIds(vendedorIds: readonly VendedorId[]): Promise<string[]> {
  const links = await fetchInChunks(vendedorIds, (ids) =>
    fetchAllPages((from, to) =>
      supabase
        .from('clientes_vendedores')
        .select('cliente_id')
        .eq('ativo', true)
        .in('vendedor_id', ids)
        .order('cliente_id')
        .order('id')
        .range(from, to),
    ),
  );
  return distinct(links);
}

/**
 * Whether the person leads is part of the key, because the same id sees a different portfolio
 * before and after a change of role.
 */
const portfolioKey = (me: Who | null) => ['clientes-vinculados', me?.id, isLeaderCargo(me?.cargo)];

async function readSavedPortfolio(me: Who): Promise<string[]> {
  const links = await activeLinksOnDevice();
  // For a leader every active link on the device counts, without a look at who belongs to the
  // team.
  const isMine = ({ vendedor_id }: Link) => isLeaderCargo(me.cargo) || vendedor_id === me.id;
  const ids = distinct(links.filter(isMine));
  // No matching link may also mean that the table was not downloaded, so the last saved answer is
  // tried before settling for an empty list.
  return ids.length > 0 ? ids : ((await readCopy<string[]>(portfolioKey(me))) ?? []);
}

const fetchPortfolio = (me: Who) =>
  fetchOrReadSaved(
    async () => fetchLinkedIds(await fetchTeamIds(me)),
    () => readSavedPortfolio(me),
  );

/** A salesperson's own customers; for a leader those of the whole team below, too. */
function usePortfolioOwner(): Who | null {
  const me = useMeuCargo();
  const { isEffectivelyOnline } = useOnlineStatus();
  // The fetched role wins whenever there is one. The snapshot on the device stands in only without
  // a connection; while the role is still loading online the result is null, which keeps the
  // queries disabled.
  if (me.data) return me.data;
  const saved = isEffectivelyOnline ? null : getOfflineUserSnapshot()?.vendedor;
  return saved ? { id: asVendedorId(saved.id), cargo: saved.cargo } : null;
}

const portfolioCache = { staleTime: 30 * 60_000, gcTime: 60 * 60_000 };

export function useClientesVinculados() {
  const me = usePortfolioOwner();
  return useQuery({
    queryKey: portfolioKey(me),
    reads: ['clientes_vendedores', 'hierarquia_comercial'],
    // The cast holds because `enabled` keeps the query from running while `me` is null.
    queryFn: () => fetchPortfolio(me as Who),
    enabled: me !== null,
    ...portfolioCache,
  });
}

async function countOwnLinks(me: Who): Promise<number> {
  // With `head` the backend sends only the count and no rows.
  const { count, error } = await supabase
    .from('clientes_vendedores')
    .select('id', { count: 'exact', head: true })
    .eq('ativo', true)
    .eq('vendedor_id', me.id);
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

/**
 * A leader's total needs the distinct list: a customer linked to two people of the team is two
 * links but one customer. For anyone else counting the links is enough, and far cheaper than
 * reading them.
 */
const countPortfolio = async (me: Who) =>
  isLeaderCargo(me.cargo)
    ? (await fetchPortfolio(me)).length
    : fetchOrReadSaved(
        () => countOwnLinks(me),
        async () => (await readSavedPortfolio(me)).length,
      );

export function useTotalClientesVinculados() {
  const me = usePortfolioOwner();
  return useQuery({
    queryKey: ['total-clientes-vinculados', me?.id, isLeaderCargo(me?.cargo)],
    reads: ['clientes_vendedores', 'hierarquia_comercial'],
    queryFn: () => countPortfolio(me as Who),
    enabled: me !== null,
    ...portfolioCache,
  });
}

/**
 * Subtracts the customers that have an active link from all those on the device. Blocked and
 * inactive customers are not filtered out.
 */
async function readSavedSemVinculo(): Promise<string[]> {
  const linked = new Set((await activeLinksOnDevice()).map(({ cliente_id }) => cliente_id));
  const customers = await readCatalogTable<{ id: string }>('clientes');
  return customers.flatMap(({ id }) => (linked.has(id) ? [] : [id]));
}

export const fetchSemVinculo = () =>
  fetchOrReadSaved(
    () => fetchAllPages((from, to) => supabase.rpc('get_clientes_sem_vinculo').range(from, to)),
    readSavedSemVinculo,
  );

export function useClientesSemVinculo(enabled = true) {
  const { isEffectivelyOnline } = useOnlineStatus();
  // The connection state is part of the key, so the answers found with and without signal are
  // cached apart, and a change of state asks anew.
  return useQuery({
    queryKey: ['clientes-sem-vinculo', isEffectivelyOnline],
    reads: ['get_clientes_sem_vinculo'],
    queryFn: fetchSemVinculo,
    staleTime: 15 * 60_000,
    enabled,
  });
}

/** A customer given to somebody on another device appears here, and vanishes there. */
export function useClientesVinculadosRealtime() {
  const { isEffectivelyOnline } = useOnlineStatus();
  useLiveTable({ table: 'clientes_vendedores', enabled: isEffectivelyOnline });
}

/** Customers and links made without signal are in the lists once they were sent. */
export function useRefreshAfterSending() {
  const queryClient = useQueryClient();
  const { pendingCount } = useOfflineQueue();
  // A ref remembers the previous count without causing another render.
  const waiting = useRef(pendingCount);
  useEffect(() => {
    const wasSent = pendingCount < waiting.current;
    // Stored before the early return so that a rise is remembered too. Going 0, 1, 0 refreshes at
    // the last step; if only drops were stored, the 1 would be missed.
    waiting.current = pendingCount;
    if (!wasSent) return;
    void refreshTables(queryClient, 'clientes', 'clientes_vendedores');
  }, [pendingCount, queryClient]);
}
