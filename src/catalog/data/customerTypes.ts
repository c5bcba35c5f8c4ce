import { useQuery } from '@tanstack/react-query';
import type { OwnRow } from '../rules/ownRow';
import { fetchMasterRows, masterWrites } from './masterRows';

export type CustomerType = OwnRow<'tipos_cliente'>;

const read = { table: 'tipos_cliente', order: 'descricao' } as const;
const ALL = ['tipos-cliente'];
const ACTIVE = ['tipos-cliente-ativos'];

export const useTiposCliente = () =>
  useQuery({
    queryKey: ALL,
    queryFn: () => fetchMasterRows<CustomerType>(ALL, read),
  });

export const useTiposClienteAtivos = () =>
  useQuery({
    queryKey: ACTIVE,
    queryFn: () => fetchMasterRows<CustomerType>(ACTIVE, { ...read, activeOnly: true }),
  });

const writes = masterWrites<CustomerType>('tipos_cliente', [...ALL, ...ACTIVE], {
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
export const useCreateTipoCliente = writes.useCreate;
export const useUpdateTipoCliente = writes.useUpdate;
export const useSaveTipoCliente = writes.useSave;
export const useDeleteTipoCliente = writes.useDelete;
