/*
 * Supplies the customer list of the order form, as wide as the user's role allows. Admins and
 * leaders get every active customer, from the device's catalog if it has an answer and else from
 * the backend; other sellers get the active ones they serve. When the fetch has to fall back,
 * `readSaved` takes the downloaded tables first, then the saved copy of this query, and throws if
 * neither exists.
 */
import type { QueryKey } from '@tanstack/react-query';
import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { isLeaderCargo } from '@/access/rules/cargos';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCopy } from '@/offline/queries/savedCopies';
import {
  diagnoseCatalogTable,
  logCatalogDiagnosticOnce,
  readCatalogTable,
} from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { fetchCustomersOnDevice } from '@/offline/sync/catalogTables';
import { fetchInChunks } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import type { OrderCustomer } from '../rules/market';
import { fetchServedOnline } from './sellers';

const COLUMNS =
  'id, razao_social, nome_fantasia, codigo, cidade, uf, tabela_preco_id, condicao_pagamento_id, forma_pagamento_id, tipo_cliente_id, calcula_st, vendedor_id, restringir_tabela_preco';

type Link = { cliente_id: string; vendedor_id: VendedorId; ativo: boolean | null };

/**
 * `key` must be the key of the query itself, since the saved copy is looked up under it.
 */
async function readSaved(
  key: QueryKey,
  sellerId: VendedorId | null,
  seesAll: boolean,
): Promise<OrderCustomer[]> {
  void logCatalogDiagnosticOnce('useClients');
  const customers = await readCatalogTable<OrderCustomer>('clientes');
  if (customers.length > 0) {
    if (seesAll || !sellerId) return customers;
    const links = await readCatalogTable<Link>('clientes_vendedores');
    // A link counts unless `ativo` is exactly `false`, so `null` counts as active. If the device
    // holds no link for this seller, the list is returned without narrowing.
    const own = new Set(
      links
        .filter((link) => link.vendedor_id === sellerId && link.ativo !== false)
        .map((link) => link.cliente_id),
    );
    return own.size > 0 ? customers.filter(({ id }) => own.has(id)) : customers;
  }
  const cached = await readCopy<OrderCustomer[]>(key);
  if (cached) return cached;
  // Reached only with no catalog rows and no copy; the diagnosis, where it gives a reason, goes
  // into the message.
  const { reason } = await diagnoseCatalogTable('clientes');
  throw new Error(
    reason ? `Carga offline indisponível neste aparelho (${reason})` : 'Sem conexão e sem dados em cache',
  );
}

const activeCustomers = () => supabase.from('clientes').select(COLUMNS).eq('status', 'ativo');

/**
 * Pages are fetched in parallel, so their order must be fixed: two customers with the same
 * `razao_social` could otherwise appear twice or fall between pages. The id settles such ties.
 */
const fetchAll = () =>
  fetchAllPages<OrderCustomer>(
    (from, to) => activeCustomers().order('razao_social').order('id').range(from, to),
    { parallel: true },
  );

/**
 * The ids served may include customers no longer active; the status filter in `activeCustomers`
 * leaves those out.
 */
async function fetchOfSeller(sellerId: VendedorId): Promise<OrderCustomer[]> {
  return fetchInChunks(
    await fetchServedOnline(sellerId),
    async (ids): Promise<OrderCustomer[]> => dataOrThrow(await activeCustomers().in('id', ids)),
    3,
  );
}

/** The customers for whom the user may take an order. */
export function useClients() {
  const isAdmin = useIsAdmin().data === true;
  const cargo = useMeuCargo();
  const saved = getOfflineUserSnapshot()?.vendedor ?? null;
  // The seller saved on the device stands in only while offline; online the role must come from
  // the backend.
  const seller = cargo.data ?? (isOfflineNow() ? saved : null);
  const sellerId = seller?.id ?? null;
  const seesAll = isAdmin || isLeaderCargo(seller?.cargo);
  // The scope is part of the key: a leader's list lies under `all`, a seller's under his own id,
  // so neither is shown for the other.
  const queryKey = ['clientes', 'order-form', 'v3', seesAll ? 'all' : (sellerId ?? 'none')];
  return useQuery({
    queryKey,
    reads: ['clientes', 'clientes_vendedores', 'resumo_do_catalogo'],
    // The downloaded catalog holds them all.
    meta: seesAll ? { keptOnDevice: false } : undefined,
    queryFn: () => {
      const fetchCustomers = async () => {
        if (seesAll) return (await fetchCustomersOnDevice<OrderCustomer>()) ?? fetchAll();
        // Without a seller there is nobody to list customers for, so the answer is empty and no
        // request goes out.
        return sellerId ? fetchOfSeller(sellerId) : [];
      };
      return fetchOrReadSaved(fetchCustomers, () => readSaved(queryKey, sellerId, seesAll));
    },
    enabled: cargo.isFetched || saved !== null,
    staleTime: 5 * 60_000,
  });
}
