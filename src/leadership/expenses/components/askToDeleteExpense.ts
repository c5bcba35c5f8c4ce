/*
 * Asks before an expense is deleted; the deletion itself is left to the caller.
 */
import { confirmDeletion } from '@/kit/dialogs/confirmAction';

export const askToDeleteExpense = () =>
  confirmDeletion({
    title: 'Excluir despesa?',
    message: 'Esta ação não pode ser desfeita. A despesa será permanentemente removida.',
  });
