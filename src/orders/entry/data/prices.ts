/*
 * Reads what pricing an order needs: the prices of one table, the payment conditions linked to it,
 * the methods that go with a condition, and the tax figures by product. Behind each hook,
 * `fetchOrReadSaved` gets two readers, one that asks the backend and one that reads the catalog
 * saved on the device. The saved readers repeat in code the filters of the backend query, so a
 * filter changed in one has to change in the other. Hooks that need a table or a state stay
 * disabled until it is known.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogRowsStartingWith, readCatalogTable } from '@/offline/store/catalogRows';
import { toNumber } from '@/shared/toNumber';
import type { ProductTax } from '../rules/formulas/taxes';
import type { ConditionMethod, TableRow, TableTerm } from '../rules/market';

const MINUTE_MS = 60_000;

/**
 * The order by product gives the ranges fixed borders, which matters as pages are asked for in
 * parallel. The colon closes the prefix of the saved keys: table `1` looks for `1:` and doesn't
 * take in the rows of `12:`.
 */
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
    () => readCatalogRowsStartingWith<TableRow>('precos_produto', `${tableId}:`),
  );

export const usePrecosProduto = (tableId: string | null | undefined) =>
  useQuery({
    queryKey: ['precos_produto', tableId || null],
    // `enabled` doesn't hold back a manual refetch, so a missing id still has to end in an empty
    // list.
    queryFn: () => (tableId ? fetchPrices(tableId) : []),
    enabled: !!tableId,
    staleTime: 30 * MINUTE_MS,
  });

/**
 * The two extra columns are what the saved rows are filtered by.
 */
type StoredTerm = TableTerm & { tabela_preco_codigo: string; situacao: string | number | null };

async function readSavedTerms(tableCode: string): Promise<TableTerm[]> {
  const rows = await readCatalogTable<StoredTerm>('condicao_pag_tabela');
  // Compared as text, since a saved `situacao` may be the number 1 or the text '1'. A null becomes
  // 'null' and drops out.
  return rows.filter((row) => String(row.tabela_preco_codigo) === tableCode && String(row.situacao) === '1');
}

async function fetchTerms(tableCode: string): Promise<TableTerm[]> {
  return dataOrThrow(
    await supabase
      .from('condicao_pag_tabela')
      .select('*')
      .eq('tabela_preco_codigo', tableCode)
      .eq('situacao', '1')
      .order('id'),
  );
}

/** Payment conditions linked to a price table, with their surcharge and smallest order. */
export function useCondicaoPagTabela(tableCode: string | null | undefined) {
  // Part of the query key, so a change of connection leads to a reading of its own instead of
  // showing the other state's rows.
  const { isOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['condicao-pag-tabela', tableCode || null, isOnline],
    queryFn: () =>
      tableCode
        ? fetchOrReadSaved(
            () => fetchTerms(tableCode),
            () => readSavedTerms(tableCode),
          )
        : [],
    enabled: !!tableCode,
  });
}

/**
 * A missing `ordem` counts as 0 and comes before 1. Rows that tie keep the order in which they
 * were read.
 */
const byOrder = (a: ConditionMethod, b: ConditionMethod) => (a.ordem ?? 0) - (b.ordem ?? 0);

/** The payment methods that go with each condition. */
export function useCondicaoForma() {
  const { isOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['condicao-forma', isOnline],
    queryFn: () =>
      fetchOrReadSaved<ConditionMethod[]>(
        async () =>
          dataOrThrow(
            await supabase
              .from('condicao_forma')
              .select('id, condicao_pagamento_id, forma_pagamento_id, ordem')
              .order('ordem')
              .order('id'),
          ),
        async () => (await readCatalogTable<ConditionMethod>('condicao_forma')).sort(byOrder),
      ),
    staleTime: 10 * MINUTE_MS,
  });
}

/**
 * Figures may be stored as numbers, as text or not at all; `fetchTaxes` turns them into numbers.
 */
type StoredTax = { [Column in keyof ProductTax]: number | string | null } & { uf: string };

async function fetchTaxes(codes: readonly number[], uf: string): Promise<Map<string, ProductTax>> {
  // The backend query filters by `uf` without selecting it, hence the row type without that
  // column.
  const rows = await fetchOrReadSaved<Omit<StoredTax, 'uf'>[]>(
    () =>
      fetchAllPages((from, to) =>
        supabase
          .from('impostos_produto')
          .select('produto_codigo, pc_margem_va, pc_aliq_icms_st, pc_ipi, pc_icms_int')
          .eq('uf', uf)
          .in('produto_codigo', codes)
          .order('id')
          .range(from, to),
      ),
    async () =>
      (await readCatalogTable<StoredTax>('impostos_produto')).filter(
        (row) => row.uf === uf && codes.includes(Number(row.produto_codigo)),
      ),
  );
  // Keyed by the code as text. If a product has two rows, the later one replaces the earlier.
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
  // '007' becomes 7 and is found in the result under '7', not '007'. A code such as 'A1' gives NaN
  // and is left out.
  const codes = productCodes.map((code) => Number.parseInt(code, 10)).filter(Number.isInteger);
  // Both readers compare the state exactly, so 'sp' has to become 'SP'. A missing state becomes
  // empty text, which disables the query.
  const state = uf?.toUpperCase() ?? '';
  return useQuery({
    queryKey: ['impostos-produto', codes, state],
    queryFn: () => fetchTaxes(codes, state),
    enabled: state !== '' && codes.length > 0,
    // A product more in the order must not take the other lines' taxes off the screen.
    placeholderData: keepPreviousData,
  });
}
