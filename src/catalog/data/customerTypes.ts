/*
 * Reads, writes and counts for the customer types. Two cached queries serve the whole table and
 * its active rows, both from the same read settings, while the write hooks come from one
 * tableWrites object that also holds the messages shown after each write. A separate count tells
 * what else refers to a type before it is deleted.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { useQuery } from '@/backend/queries';
import type { OwnRow } from '../rules/ownRow';
import { masterRowsQuery } from './masterRows';

export type CustomerType = OwnRow<'tipos_cliente'>;

/**
 * Shared by both queries, so that they cannot drift apart in table or order; their keys differ, so
 * each keeps its own result.
 */
const read = { table: 'tipos_cliente', order: 'descricao' } as const;
const all = masterRowsQuery<CustomerType>('tipos-cliente', read);
const active = masterRowsQuery<CustomerType>('tipos-cliente-ativos', { ...read, activeOnly: true });

export const useTiposCliente = () => useQuery(all);
export const useTiposClienteAtivos = () => useQuery(active);

export const customerTypeWrites = tableWrites('tipos_cliente', {
  create: {
    success: {
      title: 'Tipo de cliente criado',
      description: 'O tipo de cliente foi cadastrado com sucesso.',
    },
    failure: 'Erro ao criar',
  },
  update: {
    success: { title: 'Tipo de cliente atualizado', description: 'As alterações foram salvas com sucesso.' },
    failure: 'Erro ao atualizar',
  },
  remove: {
    success: {
      title: 'Tipo de cliente excluído',
      description: 'O tipo de cliente foi removido com sucesso.',
    },
    failure: 'Erro ao excluir',
  },
});
export const useCreateTipoCliente = customerTypeWrites.useCreate;
export const useUpdateTipoCliente = customerTypeWrites.useUpdate;
export const useDeleteTipoCliente = customerTypeWrites.useDelete;

export function countGoneWithTipoCliente(id: string): Promise<string> {
  // Asks for the exact count without fetching rows. The cast lets one query serve both tables,
  // which must each have the columns used here.
  const ofType = (table: 'mix_ideal_tipo_cliente' | 'mix_ideal_produtos') =>
    supabase
      .from(table as 'mix_ideal_produtos')
      .select('id', { count: 'exact', head: true })
      .eq('tipo_cliente_id', id)
      .eq('ativo', true);
  return countAlong([
    [ofType('mix_ideal_tipo_cliente'), 'linha do seu mix ideal', 'linhas do seu mix ideal'],
    [ofType('mix_ideal_produtos'), 'produto recomendado', 'produtos recomendados'],
  ]);
}
