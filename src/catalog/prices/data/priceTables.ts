import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { isOfflineNow } from '@/offline/connection/monitor';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { masterWrites } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type PriceTable = OwnRow<'tabelas_preco'>;

async function fetchPriceTables(): Promise<PriceTable[]> {
  if (isOfflineNow()) {
    const rows = (await readCatalogTable('tabelas_preco')) as PriceTable[];
    return rows.sort((a, b) => String(a.codigo).localeCompare(String(b.codigo)));
  }
  return dataOrThrow(await supabase.from('tabelas_preco').select('*').order('codigo').order('id'));
}

export const useTabelasPreco = () => useQuery({ queryKey: ['tabelas-preco'], queryFn: fetchPriceTables });

const writes = masterWrites<PriceTable>('tabelas_preco', ['tabelas-preco'], {
  create: { success: 'Tabela de preço criada com sucesso', failure: 'Erro ao criar tabela de preço' },
  update: { success: 'Tabela de preço atualizada com sucesso', failure: 'Erro ao atualizar tabela de preço' },
  remove: { success: 'Tabela de preço excluída com sucesso', failure: 'Erro ao excluir tabela de preço' },
});
export const useCreateTabelaPreco = writes.useCreate;
export const useUpdateTabelaPreco = writes.useUpdate;
export const useSaveTabelaPreco = writes.useSave;
export const useDeleteTabelaPreco = writes.useDelete;
