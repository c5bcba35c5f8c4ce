import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { savedResult } from '@/offline/queries/queryClient';
import { readCatalogTable } from '@/offline/store/catalogRows';

type MasterTable =
  'grupos_produtos' | 'tipos_cliente' | 'tabelas_preco' | 'condicoes_pagamento' | 'formas_pagamento';

type MasterRow = { id: string; ativo: boolean | null };

/** Column names are checked where the rows are typed; the client cannot follow a table chosen by a variable. */
const rowsOf = (table: MasterTable) => supabase.from(table as 'grupos_produtos');

type Read = { table: MasterTable; order: string; activeOnly?: boolean };

async function fetchMasterRows<Row>({ table, order, activeOnly }: Read): Promise<Row[]> {
  const rows = rowsOf(table).select('*').order(order).order('id');
  return dataOrThrow(await (activeOnly ? rows.eq('ativo', true) : rows)) as unknown as Row[];
}

function arranged<Row extends MasterRow>(rows: Row[], { order, activeOnly }: Read): Row[] {
  const text = (row: Row) => String((row as Record<string, unknown>)[order] ?? '');
  return rows
    .filter((row) => !activeOnly || row.ativo !== false)
    .sort((a, b) => text(a).localeCompare(text(b)));
}

/** A whole table; without a network the downloaded catalog answers, then the last result of the same query. */
export const masterRowsQuery = <Row extends MasterRow>(key: string, read: Read) =>
  queryOptions({
    queryKey: [key],
    reads: [read.table],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchMasterRows<Row>(read),
        async () => {
          const rows = await readCatalogTable<Row>(read.table);
          if (rows.length > 0) return arranged(rows, read);
          return savedResult<Row[]>([key]) ?? [];
        },
      ),
  });
