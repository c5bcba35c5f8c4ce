import { useQuery } from '@tanstack/react-query';
import { fetchMasterRows, masterWrites } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type ProductGroup = OwnRow<'grupos_produtos'>;

const read = { table: 'grupos_produtos', order: 'nome' } as const;
const ALL = ['grupos-produtos'];
const ACTIVE = ['grupos-produtos-ativos'];

export const useGruposProdutos = (enabled = true) =>
  useQuery({
    queryKey: ALL,
    queryFn: () => fetchMasterRows<ProductGroup>(ALL, read),
    enabled,
  });

export const useGruposProdutosAtivos = () =>
  useQuery({
    queryKey: ACTIVE,
    queryFn: () => fetchMasterRows<ProductGroup>(ACTIVE, { ...read, activeOnly: true }),
  });

const writes = masterWrites<ProductGroup>('grupos_produtos', [...ALL, ...ACTIVE], {
  create: { success: 'Grupo criado com sucesso', failure: 'Erro ao criar grupo' },
  update: { success: 'Grupo atualizado com sucesso', failure: 'Erro ao atualizar grupo' },
  remove: { success: 'Grupo excluído com sucesso', failure: 'Erro ao excluir grupo' },
});
export const useCreateGrupoProdutos = writes.useCreate;
export const useUpdateGrupoProdutos = writes.useUpdate;
export const useSaveGrupoProdutos = writes.useSave;
export const useDeleteGrupoProdutos = writes.useDelete;
