/*
 * Defines how product groups are read and written for the screens that use them. Both reads share
 * the table and the order by name; one adds the active filter for pickers. The writes come as a
 * set, which the group dialog takes whole.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { useQuery } from '@/backend/queries';
import { masterRowsQuery } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type ProductGroup = OwnRow<'grupos_produtos'>;

const read = { table: 'grupos_produtos', order: 'nome' } as const;
/**
 * The two reads have names of their own because their rows differ: this one includes inactive
 * groups.
 */
const all = masterRowsQuery<ProductGroup>('grupos-produtos', read);
const active = masterRowsQuery<ProductGroup>('grupos-produtos-ativos', { ...read, activeOnly: true });

export const useGruposProdutos = (enabled = true) => useQuery({ ...all, enabled });
export const useGruposProdutosAtivos = () => useQuery(active);

export const productGroupWrites = tableWrites('grupos_produtos', {
  create: { success: 'Grupo criado com sucesso', failure: 'Erro ao criar grupo' },
  update: { success: 'Grupo atualizado com sucesso', failure: 'Erro ao atualizar grupo' },
  remove: { success: 'Grupo excluído com sucesso', failure: 'Erro ao excluir grupo' },
});
export const useCreateGrupoProdutos = productGroupWrites.useCreate;
export const useUpdateGrupoProdutos = productGroupWrites.useUpdate;
export const useDeleteGrupoProdutos = productGroupWrites.useDelete;
