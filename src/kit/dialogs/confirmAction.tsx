import { modals } from '@mantine/modals';
import type { ReactNode } from 'react';
import { openLayer } from './layers';

type Question = {
  title: string;
  message?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  /** Deletes or cannot be undone: the button is red. */
  danger?: boolean;
  /** Takes the question back, answering false, once it no longer matters. */
  signal?: AbortSignal;
};

/** Asks in a small dialog; closing it any other way than by the confirming button answers false. */
export function confirmAction({
  title,
  message,
  confirmLabel = 'Confirmar',
  cancelLabel = 'Cancelar',
  danger = false,
  signal,
}: Question): Promise<boolean> {
  const layer = openLayer();
  const { pathname } = window.location;
  let id = '';
  // The question stands outside its page, which doesn't take it along.
  const followPage = () => {
    if (window.location.pathname !== pathname) modals.close(id);
  };
  window.addEventListener('popstate', followPage);
  return new Promise((resolve) => {
    id = modals.openConfirmModal({
      title,
      children: message,
      labels: { confirm: confirmLabel, cancel: cancelLabel },
      confirmProps: { color: danger ? 'red' : undefined },
      // The harmless answer is the one under the Enter key.
      cancelProps: danger ? { 'data-autofocus': true } : undefined,
      groupProps: { grow: true, preventGrowOverflow: false, gap: 'xs' },
      withCloseButton: false,
      zIndex: 'calc(var(--mantine-z-index-modal) + 50)',
      size: 'sm',
      onConfirm: () => resolve(true),
      // Also runs after confirming; the promise keeps its first answer.
      onClose: () => {
        layer.close();
        window.removeEventListener('popstate', followPage);
        resolve(false);
      },
    });
    signal?.addEventListener('abort', () => modals.close(id), { once: true });
  });
}

/** Before something that would drop what was typed. */
export const confirmDiscard = () =>
  confirmAction({
    title: 'Descartar alterações?',
    message: 'O que você preencheu ainda não foi salvo.',
    confirmLabel: 'Descartar',
    cancelLabel: 'Continuar editando',
    danger: true,
  });

/** The question before something is gone for good. */
export const confirmDeletion = (question: Pick<Question, 'title' | 'message' | 'confirmLabel'>) =>
  confirmAction({ confirmLabel: 'Excluir', danger: true, ...question });
