/*
 * Reads, writes and counts price tables for the screens. One shared query serves the list, and one
 * `tableWrites` object carries the messages for creating, updating and deleting; the hooks below
 * it are its members under names of their own.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { useQuery } from '@/backend/queries';
import { masterRowsQuery } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type PriceTable = OwnRow<'tabelas_preco'>;

/**
 * Built once at module level, so that each use of the hook passes the same query, ordered by code.
 */
const query = masterRowsQuery<PriceTable>('tabelas-preco', { table: 'tabelas_preco', order: 'codigo' });

export const useTabelasPreco = () => useQuery(query);

export const priceTableWrites = tableWrites('tabelas_preco', {
  create: { success: 'Tabela de preço criada com sucesso', failure: 'Erro ao criar tabela de preço' },
  update: { success: 'Tabela de preço atualizada com sucesso', failure: 'Erro ao atualizar tabela de preço' },
  remove: { success: 'Tabela de preço excluída com sucesso', failure: 'Erro ao excluir tabela de preço' },
});
export const useCreateTabelaPreco = priceTableWrites.useCreate;
export const useUpdateTabelaPreco = priceTableWrites.useUpdate;
export const useDeleteTabelaPreco = priceTableWrites.useDelete;

/**
 * Counts the product prices that belong to a table. `head: true` asks for the exact count without
 * fetching the rows; the two texts are its singular and plural.
 */
export const countPricesOfTable = (id: string) =>
  countAlong([
    [
      supabase.from('precos_produto').select('id', { count: 'exact', head: true }).eq('tabela_preco_id', id),
      'preço de produto',
      'preços de produtos',
    ],
  ]);
