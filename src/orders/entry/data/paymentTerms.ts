/*
 * Reads which payment conditions belong to a price table and which payment methods belong to a
 * condition. Both go to the backend or to the tables saved on the device through
 * `fetchOrReadSaved`, and the saved branch repeats in code the filter or sorting that the backend
 * query does. The online state is part of both keys, so a change of connection reads anew under
 * another key.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import type { ConditionMethod, TableTerm } from '../rules/market';
import { readSavedTable } from './catalogFallback';

/**
 * `situacao` may be a number or a string in a saved row, so it can't be compared as it is.
 */
type StoredTerm = TableTerm & { tabela_preco_codigo: string; situacao: string | number | null };

async function readSavedTerms(tableCode: string): Promise<TableTerm[]> {
  const rows = await readSavedTable<StoredTerm>('condicao_pag_tabela');
  // Both sides are compared as text: a saved 1 and a saved '1' pass alike, while 0 and `null`
  // don't.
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
  const { isOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['condicao-pag-tabela', tableCode || null, isOnline],
    reads: ['condicao_pag_tabela'],
    // A missing table code already disables the query; the check also narrows the type and gives
    // an empty list if it runs anyway.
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
 * A missing `ordem` counts as 0: values 2, `null` and 1 come out as `null`, 1, 2.
 */
const byOrder = (a: ConditionMethod, b: ConditionMethod) => (a.ordem ?? 0) - (b.ordem ?? 0);

/** The payment methods that go with each condition. */
export function useCondicaoForma() {
  const { isOnline } = useOnlineStatus();
  return useQuery({
    queryKey: ['condicao-forma', isOnline],
    reads: ['condicao_forma'],
    // The saved rows are sorted here because the on-device read asks for no order, unlike the
    // backend query.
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
    staleTime: 10 * 60_000,
  });
}
