/*
 * Customers stored on the device are loaded once into the query cache in searchable form, and both
 * the hook and the plain fetch share that entry.
 */
import type { QueryClient } from '@tanstack/react-query';
import { queryOptions, useQuery } from '@/backend/queries';
import { readCachedRows } from '@/offline/store/cachedRows';
import { readCatalogReadiness } from '@/offline/store/catalogReadiness';
import { logCatalogDiagnosticOnce, readCatalogTable } from '@/offline/store/catalogRows';
import type { Cliente } from '../rules/customer';
import { searchableClientes } from '../rules/customerList';

const HEAD = 'catalogo-clientes';

/**
 * The catalog comes first; when it has no rows, that is logged and the separately cached rows are
 * returned, which may be empty as well.
 */
export async function loadOfflineClientes(): Promise<Cliente[]> {
  const rows = await readCatalogTable<Cliente>('clientes');
  if (rows.length > 0) return rows;
  await logCatalogDiagnosticOnce('useClientesInfinite');
  return readCachedRows<Cliente>('clientes');
}

/** The downloaded customers in memory, ready to be searched with every key typed. Each download gets its own copy. */
const deviceClientesQuery = () =>
  queryOptions({
    queryKey: [HEAD, readCatalogReadiness()?.completedAt ?? null],
    reads: ['clientes'],
    meta: { keptOnDevice: false },
    queryFn: async () => searchableClientes(await loadOfflineClientes()),
    gcTime: 10 * 60_000,
  });

export const useDeviceClientes = () => useQuery(deviceClientesQuery()).data;

/**
 * Resolves from the cache when the entry exists and loads it otherwise, for callers outside
 * rendering.
 */
export const fetchDeviceClientes = (queryClient: QueryClient) =>
  queryClient.ensureQueryData(deviceClientesQuery());

/**
 * The key holds only the head, which matches by prefix, so copies of every download are
 * invalidated.
 */
export const refreshDeviceClientes = (queryClient: QueryClient) =>
  queryClient.invalidateQueries({ queryKey: [HEAD] });
