import { useQuery } from '@tanstack/react-query';
import { masterRowsQuery, masterWrites } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type PriceTable = OwnRow<'tabelas_preco'>;

const query = masterRowsQuery<PriceTable>('tabelas-preco', { table: 'tabelas_preco', order: 'codigo' });

export const useTabelasPreco = () => useQuery(query);

const writes = masterWrites<PriceTable>('tabelas_preco', ['tabelas-preco'], {
  create: { success: 'Tabela de preço criada com sucesso', failure: 'Erro ao criar tabela de preço' },
  update: { success: 'Tabela de preço atualizada com sucesso', failure: 'Erro ao atualizar tabela de preço' },
  remove: { success: 'Tabela de preço excluída com sucesso', failure: 'Erro ao excluir tabela de preço' },
});
export const useCreateTabelaPreco = writes.useCreate;
export const useUpdateTabelaPreco = writes.useUpdate;
export const useSaveTabelaPreco = writes.useSave;
export const useDeleteTabelaPreco = writes.useDelete;
