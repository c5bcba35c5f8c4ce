import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogRowsStartingWith } from '@/offline/store/catalogRows';
import type { TableRow } from '../rules/market';
import { NOT_ON_DEVICE, PRICE_PATIENCE_MS, readSavedTable } from './catalogFallback';

/** The device holds the prices of its customers' tables. Any other one must not look like a table without prices. */
export async function readSavedPrices(tableId: string): Promise<TableRow[]> {
  const saved = await readCatalogRowsStartingWith<TableRow>('precos_produto', `${tableId}:`);
  if (saved.length > 0) return saved;
  const customers = await readSavedTable<{ tabela_preco_id: string | null }>('clientes');
  const downloaded = new Set(customers.flatMap(({ tabela_preco_id }) => tabela_preco_id ?? []));
  if (downloaded.size > 0 && !downloaded.has(tableId)) throw new Error(NOT_ON_DEVICE);
  return saved;
}

const fetchPrices = (tableId: string) =>
  fetchOrReadSaved(
    () =>
      fetchAllPages<TableRow>(
        (from, to) =>
          supabase
            .from('precos_produto')
            .select('produto_id, preco, margem, tolerancia_abaixo, tolerancia_acima, tabela_preco_id')
            .eq('tabela_preco_id', tableId)
            .order('produto_id')
            .range(from, to),
        { parallel: true },
      ),
    () => readSavedPrices(tableId),
    undefined,
    PRICE_PATIENCE_MS,
  );

export const usePrecosProduto = (tableId: string | null | undefined) =>
  useQuery({
    queryKey: ['precos_produto', tableId || null],
    meta: { keptOnDevice: false },
    reads: ['precos_produto'],
    queryFn: () => (tableId ? fetchPrices(tableId) : []),
    enabled: !!tableId,
    // An order is held to the prices that its form knew, so they must not be old ones for long.
    staleTime: 5 * 60_000,
  });
