import { confirmAction } from '@/kit/dialogs/confirmAction';

export const askToDeleteExpense = () =>
  confirmAction({
    title: 'Excluir despesa?',
    message: 'Esta ação não pode ser desfeita. A despesa será permanentemente removida.',
    confirmLabel: 'Excluir',
    danger: true,
  });
