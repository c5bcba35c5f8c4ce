import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { fetchTeamIds } from '@/access/data/hierarchy';
import { type MeuCargo, useMeuCargo } from '@/access/data/roles';
import { isLeaderCargo } from '@/access/rules/cargos';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { updateRow } from '@/backend/rowWrites';
import { onTableChange } from '@/backend/tableChanges';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { isOfflineNow, useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { useOfflineQueue } from '@/offline/outbox/useOfflineQueue';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { getOfflineScope, getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { getQueryCache, putQueryCache } from '@/offline/store/queryCache';
import { fetchInChunks } from '@/shared/chunks';
import { asVendedorId, type VendedorId } from '@/shared/ids';

/** Who works a customer: the active rows of `clientes_vendedores`. A link is switched off, never deleted. */

type Link = { cliente_id: string; vendedor_id: string; ativo: boolean | null };
type Who = Pick<MeuCargo, 'id' | 'cargo'>;

const distinct = (links: readonly { cliente_id: string }[]) => [
  ...new Set(links.map(({ cliente_id }) => cliente_id)),
];

const activeLinksOnDevice = async () =>
  (await readCatalogTable<Link>('clientes_vendedores')).filter(({ ativo }) => ativo !== false);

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

async function fetchPortfolio(me: Who): Promise<string[]> {
  const isLeader = isLeaderCargo(me.cargo);
  const { userId, tenantId } = getOfflineScope();
  const mirrorKey = JSON.stringify([
    'clientes-vinculados',
    userId ?? 'anon',
    tenantId ?? 'no-tenant',
    me.id,
    isLeader,
  ]);
  if (isOfflineNow()) {
    const links = await activeLinksOnDevice();
    const ids = distinct(isLeader ? links : links.filter(({ vendedor_id }) => vendedor_id === me.id));
    if (ids.length === 0) return (await getQueryCache<string[]>(mirrorKey)) ?? [];
    await putQueryCache(mirrorKey, ids).catch(() => {});
    return ids;
  }
  const ids = await fetchLinkedIds(await fetchTeamIds(me));
  await putQueryCache(mirrorKey, ids).catch(() => {});
  return ids;
}

/** A salesperson's own customers; for a leader those of the whole team below, too. */
function usePortfolioOwner(): Who | null {
  const me = useMeuCargo();
  const { isEffectivelyOnline } = useOnlineStatus();
  if (me.data) return me.data;
  const saved = isEffectivelyOnline ? null : getOfflineUserSnapshot()?.vendedor;
  return saved ? { id: asVendedorId(saved.id), cargo: saved.cargo } : null;
}

const portfolioCache = { staleTime: 30 * 60_000, gcTime: 60 * 60_000 };

export function useClientesVinculados() {
  const me = usePortfolioOwner();
  return useQuery({
    queryKey: ['clientes-vinculados', me?.id, isLeaderCargo(me?.cargo)],
    queryFn: () => fetchPortfolio(me as Who),
    enabled: me !== null,
    ...portfolioCache,
  });
}

async function countPortfolio(me: Who): Promise<number> {
  if (isOfflineNow() || isLeaderCargo(me.cargo)) return (await fetchPortfolio(me)).length;
  const { count, error } = await supabase
    .from('clientes_vendedores')
    .select('id', { count: 'exact', head: true })
    .eq('ativo', true)
    .eq('vendedor_id', me.id);
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

export function useTotalClientesVinculados() {
  const me = usePortfolioOwner();
  return useQuery({
    queryKey: ['total-clientes-vinculados', me?.id, isLeaderCargo(me?.cargo)],
    queryFn: () => countPortfolio(me as Who),
    enabled: me !== null,
    ...portfolioCache,
  });
}

export async function fetchSemVinculo(): Promise<string[]> {
  if (!isOfflineNow()) {
    return fetchAllPages((from, to) => supabase.rpc('get_clientes_sem_vinculo').range(from, to));
  }
  const linked = new Set((await activeLinksOnDevice()).map(({ cliente_id }) => cliente_id));
  const customers = await readCatalogTable<{ id: string }>('clientes');
  return customers.flatMap(({ id }) => (linked.has(id) ? [] : [id]));
}

export function useClientesSemVinculo(enabled = true) {
  const { isEffectivelyOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['clientes-sem-vinculo', isEffectivelyOnline],
    queryFn: fetchSemVinculo,
    staleTime: 15 * 60_000,
    enabled,
  });
}

const PORTFOLIO_HEADS = ['clientes-vinculados', 'clientes-sem-vinculo', 'total-clientes-vinculados'];

/** A customer given to somebody on another device appears here, and vanishes there. */
export function useClientesVinculadosRealtime() {
  const queryClient = useQueryClient();
  const { isEffectivelyOnline } = useOnlineStatus();
  useEffect(() => {
    if (!isEffectivelyOnline) return;
    const refresh = () => {
      for (const head of PORTFOLIO_HEADS) void queryClient.invalidateQueries({ queryKey: [head] });
    };
    // A reallocation of many customers comes as many changes.
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = onTableChange(
      { channel: 'clientes-vendedores-realtime', table: 'clientes_vendedores' },
      () => {
        clearTimeout(timer);
        timer = setTimeout(refresh, 300);
      },
    );
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [queryClient, isEffectivelyOnline]);
}

/** Customers and links made without signal are in the lists once they were sent. */
export function useRefreshAfterSending() {
  const queryClient = useQueryClient();
  const { pendingCount } = useOfflineQueue();
  const waiting = useRef(pendingCount);
  useEffect(() => {
    const wasSent = pendingCount < waiting.current;
    waiting.current = pendingCount;
    if (!wasSent) return;
    for (const head of ['clientes-infinite', ...PORTFOLIO_HEADS]) {
      void queryClient.invalidateQueries({ queryKey: [head] });
    }
  }, [pendingCount, queryClient]);
}

const ALREADY_YOURS = 'Este cliente já está vinculado a você.';

/** The id of the link that is now active, and whether it was before. */
export async function activateLink(clienteId: string, vendedorId: VendedorId) {
  const links = dataOrThrow(
    await supabase
      .from('clientes_vendedores')
      .select('id, ativo')
      .eq('cliente_id', clienteId)
      .eq('vendedor_id', vendedorId)
      .order('ativo', { ascending: false })
      .order('id')
      .limit(1),
  );
  const [earlier] = links;
  if (earlier) {
    await updateRow('clientes_vendedores', earlier.id, {
      ativo: true,
      data_vinculo: new Date().toISOString(),
    });
    return { id: earlier.id, wasActive: earlier.ativo };
  }
  const link = { cliente_id: clienteId, vendedor_id: vendedorId } as Insert<'clientes_vendedores'>;
  const created = dataOrThrow(await supabase.from('clientes_vendedores').insert(link).select('id').single());
  return { id: created.id, wasActive: false };
}

async function endLinks(clienteId: string, keptId?: string) {
  const links = supabase
    .from('clientes_vendedores')
    .update({ ativo: false })
    .eq('cliente_id', clienteId)
    .eq('ativo', true);
  dataOrThrow(await (keptId ? links.neq('id', keptId) : links).select('id'));
}

/**
 * Leaves the customer with this salesperson alone. The new link comes first: a signal lost halfway leaves one
 * salesperson too many, never a customer whom nobody serves.
 */
export async function moveCliente(clienteId: string, vendedorId: VendedorId) {
  const kept = await activateLink(clienteId, vendedorId);
  await endLinks(clienteId, kept.id);
}

/** Of the person who is signed in, whoever an administrator looks at the app as. */
export async function fetchOwnVendedorId(): Promise<VendedorId | null> {
  const { data } = await supabase.auth.getSession();
  const userId = data.session?.user.id;
  if (!userId) return null;
  const own = dataOrThrow(
    await supabase.from('vendedores').select('id').eq('user_id', userId).maybeSingle(),
  ) as { id: string } | null;
  return own && asVendedorId(own.id);
}

export async function linkToMe(clienteId: string) {
  const own = await fetchOwnVendedorId().catch(() => null);
  if (!own) throw new Error('Cadastro de vendedor não encontrado. Complete seu cadastro primeiro.');
  const { data: active, error } = await supabase
    .from('clientes_vendedores')
    .select('id')
    .eq('cliente_id', clienteId)
    .eq('vendedor_id', own)
    .eq('ativo', true)
    .limit(1);
  if (error) throw new Error(error.message, { cause: error });
  if (active.length > 0) throw new Error(ALREADY_YOURS);
  try {
    await activateLink(clienteId, own);
  } catch (failure) {
    const { cause } = failure as { cause?: { code?: string } };
    // Another device of the same person was quicker.
    throw cause?.code === '23505' ? new Error(ALREADY_YOURS) : failure;
  }
}

const LINK_HEADS = ['clientes-vinculados', 'clientes-sem-vinculo', 'clientes'];
const ADMIN_HEADS = [...LINK_HEADS, 'admin-clientes-vinculados'];

export const useVincularCliente = () =>
  useWrite({
    write: linkToMe,
    success: { title: 'Cliente vinculado', description: 'O cliente foi adicionado à sua carteira.' },
    failureTitle: 'Erro ao vincular cliente',
    refreshes: LINK_HEADS,
  });

export const useVincularClienteVendedor = () =>
  useWrite({
    write: ({ clienteId, vendedorId }: { clienteId: string; vendedorId: VendedorId }) =>
      activateLink(clienteId, vendedorId),
    success: { title: 'Cliente vinculado', description: 'O cliente foi adicionado à carteira do vendedor.' },
    failureTitle: 'Erro ao vincular cliente',
    refreshes: ADMIN_HEADS,
  });

export const useDesvincularClienteTodos = () =>
  useWrite({
    write: (clienteId: string) => endLinks(clienteId),
    success: { title: 'Cliente desvinculado', description: 'O cliente foi desvinculado do vendedor.' },
    failureTitle: 'Erro ao desvincular cliente',
    refreshes: ADMIN_HEADS,
  });

export const useRealocarCliente = () =>
  useWrite({
    write: ({ clienteId, novoVendedorId }: { clienteId: string; novoVendedorId: VendedorId }) =>
      moveCliente(clienteId, novoVendedorId),
    success: { title: 'Cliente realocado', description: 'O cliente foi transferido para o novo vendedor.' },
    failureTitle: 'Erro ao realocar cliente',
    refreshes: ADMIN_HEADS,
  });

type Move = { clienteIds: readonly string[]; vendedorId: VendedorId; onMoved?: (count: number) => void };

export const useRealocarClientes = () =>
  useWrite({
    write: async ({ clienteIds, vendedorId, onMoved }: Move) => {
      let moved = 0;
      for (const clienteId of clienteIds) {
        await moveCliente(clienteId, vendedorId);
        moved += 1;
        onMoved?.(moved);
      }
      return moved;
    },
    success: (count) => ({
      title: 'Realocação concluída',
      description: `${count} cliente(s) foram transferidos com sucesso.`,
    }),
    failureTitle: 'Erro na realocação',
    refreshes: ADMIN_HEADS,
  });
