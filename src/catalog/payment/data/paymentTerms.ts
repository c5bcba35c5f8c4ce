import { useQuery } from '@tanstack/react-query';
import { fetchMasterRows, masterWrites } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

export type PaymentCondition = OwnRow<'condicoes_pagamento'>;
export type PaymentForm = OwnRow<'formas_pagamento'>;

/** Both lists always ask the backend; orders have reads of their own, which the device can answer. */
export const useCondicoesPagamento = () =>
  useQuery({
    queryKey: ['condicoes-pagamento'],
    queryFn: () => fetchMasterRows<PaymentCondition>({ table: 'condicoes_pagamento', order: 'codigo' }),
  });

export const useFormasPagamento = () =>
  useQuery({
    queryKey: ['formas-pagamento'],
    queryFn: () => fetchMasterRows<PaymentForm>({ table: 'formas_pagamento', order: 'codigo' }),
  });

const conditions = masterWrites<PaymentCondition>('condicoes_pagamento', ['condicoes-pagamento'], {
  create: {
    success: 'Condição de pagamento criada com sucesso',
    failure: 'Erro ao criar condição de pagamento',
  },
  update: {
    success: 'Condição de pagamento atualizada com sucesso',
    failure: 'Erro ao atualizar condição de pagamento',
  },
  remove: {
    success: 'Condição de pagamento excluída com sucesso',
    failure: 'Erro ao excluir condição de pagamento',
  },
});
export const useCreateCondicaoPagamento = conditions.useCreate;
export const useUpdateCondicaoPagamento = conditions.useUpdate;
export const useSaveCondicaoPagamento = conditions.useSave;
export const useDeleteCondicaoPagamento = conditions.useDelete;

const forms = masterWrites<PaymentForm>('formas_pagamento', ['formas-pagamento'], {
  create: { success: 'Forma de pagamento criada com sucesso', failure: 'Erro ao criar forma de pagamento' },
  update: {
    success: 'Forma de pagamento atualizada com sucesso',
    failure: 'Erro ao atualizar forma de pagamento',
  },
  remove: {
    success: 'Forma de pagamento excluída com sucesso',
    failure: 'Erro ao excluir forma de pagamento',
  },
});
export const useCreateFormaPagamento = forms.useCreate;
export const useUpdateFormaPagamento = forms.useUpdate;
export const useSaveFormaPagamento = forms.useSave;
export const useDeleteFormaPagamento = forms.useDelete;
