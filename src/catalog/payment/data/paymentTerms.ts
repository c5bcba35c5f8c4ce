/*
 * Holds the reads and writes of the two payment tables, so that sections and dialogs share one
 * definition of each. Sections call the list and delete hooks, while the dialogs take the whole
 * set of writes.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { useQuery } from '@/backend/queries';
import { masterRowsQuery } from '../../data/masterRows';
import type { OwnRow } from '../../rules/ownRow';

/**
 * The row type, the query and the writes each name the table on their own, so a renamed table has
 * to be changed in all three.
 */
export type PaymentCondition = OwnRow<'condicoes_pagamento'>;
export type PaymentForm = OwnRow<'formas_pagamento'>;

/**
 * Built once at module level, so that each call of the hook below uses the same query, sorted by
 * codigo.
 */
const conditions = masterRowsQuery<PaymentCondition>('condicoes-pagamento', {
  table: 'condicoes_pagamento',
  order: 'codigo',
});
const forms = masterRowsQuery<PaymentForm>('formas-pagamento', {
  table: 'formas_pagamento',
  order: 'codigo',
});

export const useCondicoesPagamento = () => useQuery(conditions);
export const useFormasPagamento = () => useQuery(forms);

/**
 * The texts are what the user reads after a write, hence in Portuguese.
 */
export const paymentConditionWrites = tableWrites('condicoes_pagamento', {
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
/**
 * These are the hooks themselves under another name, not results, so they must be called inside a
 * component.
 */
export const useCreateCondicaoPagamento = paymentConditionWrites.useCreate;
export const useUpdateCondicaoPagamento = paymentConditionWrites.useUpdate;
export const useDeleteCondicaoPagamento = paymentConditionWrites.useDelete;

export const paymentFormWrites = tableWrites('formas_pagamento', {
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
export const useCreateFormaPagamento = paymentFormWrites.useCreate;
export const useUpdateFormaPagamento = paymentFormWrites.useUpdate;
export const useDeleteFormaPagamento = paymentFormWrites.useDelete;
