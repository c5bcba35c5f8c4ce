import { tableWrites } from '@/access/data/tableWrites';
import { useQuery } from '@/backend/queries';
import type { OwnRow } from '../rules/ownRow';
import { masterRowsQuery } from './masterRows';

export type CustomerType = OwnRow<'tipos_cliente'>;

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
