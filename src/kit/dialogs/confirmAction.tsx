import { modals } from '@mantine/modals';
import type { ReactNode } from 'react';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { openLayer } from './layers';

type Question = {
  title: string;
  message?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  /** Deletes or cannot be undone: the button is red. */
  danger?: boolean;
  /** Both answers have consequences: only the buttons close it. */
  mustAnswer?: boolean;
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
  mustAnswer = false,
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
      closeOnEscape: !mustAnswer,
      closeOnClickOutside: !mustAnswer,
      zIndex: 'calc(var(--mantine-z-index-modal) + 50)',
      size: 'sm',
      // It names what people named, and that may be one long word.
      styles: { body: { overflowWrap: 'break-word' } },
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

type Deletion = Pick<Question, 'title' | 'confirmLabel'> & {
  /** A function where it must first be read what goes along. */
  message?: ReactNode | (() => Promise<ReactNode>);
};

let isReading = false;

/** The question with what else would be gone, from `countAlong`: only once that is read can it be answered. */
export const withAlong = (message: string, count: () => Promise<string>) => async () => {
  const along = await count();
  return along ? `${message} Isso apaga também: ${along}.` : message;
};

/** The question before something is gone for good. */
export async function confirmDeletion({ message, ...question }: Deletion): Promise<boolean> {
  const ask = (words: ReactNode) =>
    confirmAction({ confirmLabel: 'Excluir', danger: true, ...question, message: words });
  if (typeof message !== 'function') return ask(message);
  // A second tap while the first is still reading.
  if (isReading) return false;
  isReading = true;
  try {
    return await ask(
      await message().finally(() => {
        isReading = false;
      }),
    );
  } catch (error) {
    notice.error(`Não foi possível verificar o que seria excluído junto: ${explainFailure(error)}`);
    return false;
  }
}
