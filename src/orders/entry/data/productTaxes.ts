/*
 * Reads the tax figures of an order's products for one state and returns them as a map by product
 * code. The hook normalizes the codes and the state, which also form the query key; `fetchTaxes`
 * then asks the backend or filters the table saved on the device, and turns the stored figures
 * into numbers.
 */
import { keepPreviousData } from '@tanstack/react-query';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { fetchInChunks } from '@/shared/chunks';
import { toNumber } from '@/shared/toNumber';
import type { ProductTax } from '../rules/formulas/taxes';

type StoredTax = { [Column in keyof ProductTax]: number | string | null } & { uf: string };

async function fetchTaxes(codes: readonly number[], uf: string): Promise<Map<string, ProductTax>> {
  // The codes of an `in` filter travel in the request's address, so a long list goes out in parts.
  // Each part is paged separately, ordered by id to keep the page borders fixed.
  const rows = await fetchOrReadSaved<Omit<StoredTax, 'uf'>[]>(
    () =>
      fetchInChunks(codes, (part) =>
        fetchAllPages((from, to) =>
          supabase
            .from('impostos_produto')
            .select('produto_codigo, pc_margem_va, pc_aliq_icms_st, pc_ipi, pc_icms_int')
            .eq('uf', uf)
            .in('produto_codigo', part)
            .order('id')
            .range(from, to),
        ),
      ),
    async () =>
      (await readCatalogTable<StoredTax>('impostos_produto')).filter(
        (row) => row.uf === uf && codes.includes(Number(row.produto_codigo)),
      ),
  );
  // The key is the code as text; of two rows for one product, the later stays.
  return new Map(
    rows.map((row) => [
      String(row.produto_codigo),
      {
        produto_codigo: toNumber(row.produto_codigo),
        pc_margem_va: toNumber(row.pc_margem_va),
        pc_aliq_icms_st: toNumber(row.pc_aliq_icms_st),
        pc_ipi: toNumber(row.pc_ipi),
        pc_icms_int: toNumber(row.pc_icms_int),
      },
    ]),
  );
}

/** Tax figures by product code, a whole number written as text. */
export function useImpostosProduto(productCodes: readonly string[], uf: string | null | undefined) {
  // '0012' becomes 12 and is found under '12'; a code that doesn't start with a number is dropped.
  const codes = productCodes.map((code) => Number.parseInt(code, 10)).filter(Number.isInteger);
  // ' sp ' becomes 'SP', as the rows are matched exactly. Blanks alone end as empty text and
  // disable the query.
  const state = uf?.trim().toUpperCase() ?? '';
  return useQuery({
    queryKey: ['impostos-produto', codes, state],
    reads: ['impostos_produto'],
    queryFn: () => fetchTaxes(codes, state),
    enabled: state !== '' && codes.length > 0,
    // A product more in the order must not take the other lines' taxes off the screen.
    placeholderData: keepPreviousData,
  });
}
