/*
 * Provides the lists that the order form chooses from, as query hooks. Each reads the active rows
 * through the catalog fallback, so a saved copy can stand in for the backend. The small lists
 * share one factory, while products have a hook of their own because they are read page by page.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Labelled, Market, OrderCondition, OrderProduct, OrderTable } from '../rules/market';
import { fetchWithCatalogFallback } from './catalogFallback';

const MINUTE_MS = 60_000;

/** Lists that the order form chooses from: the active rows, also without a network. */
type ListTable = 'condicoes_pagamento' | 'formas_pagamento' | 'tabelas_preco' | 'filiais' | 'operacoes';

/**
 * `Row` is asserted by a cast and not checked against `columns`, so the two must be changed
 * together. The second sort by id gives rows with equal names a fixed order.
 */
const activeRows = <Row extends { id: string }>(table: ListTable, columns: string, order: string) =>
  fetchWithCatalogFallback<Row>(
    table,
    async () =>
      dataOrThrow(
        await supabase
          // The client cannot follow a table chosen by a variable.
          .from(table as 'filiais')
          .select(columns)
          .eq('ativo', true)
          .order(order as 'nome')
          .order('id'),
      ) as unknown as Row[],
  );

/**
 * Makes a hook and does not call one: `useQuery` runs when the returned function is called, so the
 * rules of hooks apply to that function.
 */
const listQuery =
  <Row extends { id: string }>(
    key: string,
    table: ListTable,
    columns: string,
    order: string,
    freshMinutes: number,
  ) =>
  () =>
    useQuery({
      queryKey: [key],
      reads: [table],
      queryFn: () => activeRows<Row>(table, columns, order),
      staleTime: freshMinutes * MINUTE_MS,
    });

export const useCondicoesPagamentoOrder = listQuery<OrderCondition>(
  'condicoes_pagamento',
  'condicoes_pagamento',
  'id, codigo, descricao, parcelas, valor_minimo_parcela',
  'descricao',
  30,
);
export const useFormasPagamentoOrder = listQuery<Labelled>(
  'formas_pagamento',
  'formas_pagamento',
  'id, codigo, descricao',
  'descricao',
  30,
);
/**
 * Fresh for 5 minutes where the other small lists have 30. Its rows carry the percentage that goes
 * into prices.
 */
export const useTabelasPrecoOrder = listQuery<OrderTable>(
  'tabelas_preco_order',
  'tabelas_preco',
  'id, codigo, nome, percentual_ajuste',
  'nome',
  5,
);
export const useFiliais = listQuery<Market['branches'][number]>(
  'filiais',
  'filiais',
  'id, codigo, nome',
  'nome',
  30,
);
export const useOperacoes = listQuery<Labelled>(
  'operacoes',
  'operacoes',
  'id, codigo, descricao',
  'descricao',
  30,
);

/**
 * Must cover the fields of `OrderProduct` that are read from these rows, as the type is merely
 * asserted.
 */
const PRODUCT_COLUMNS =
  'id, codigo, nome, preco_base, unidade, estoque_disponivel, desconto_maximo, grupo_id, linha_produto_id, margem, peso_bruto, peso_liquido';

export const useProdutosOrder = () =>
  useQuery({
    queryKey: ['produtos_order'],
    meta: { keptOnDevice: false },
    reads: ['produtos'],
    // Pages are fetched in parallel, so the order must be unambiguous. Without the id, products
    // with the same name could change places between two requests and be doubled or lost.
    queryFn: () =>
      fetchWithCatalogFallback<OrderProduct>('produtos', () =>
        fetchAllPages<OrderProduct>(
          (from, to) =>
            supabase
              .from('produtos')
              .select(PRODUCT_COLUMNS)
              .eq('ativo', true)
              .order('nome')
              .order('id')
              .range(from, to),
          { parallel: true },
        ),
      ),
    staleTime: 5 * MINUTE_MS,
  });
