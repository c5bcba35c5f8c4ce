import { Alert, Button } from '@mantine/core';
import {
  type FormEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { explainFailure } from '@/shared/errors';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { goToRefusedField } from '../fields/refusedField';
import { confirmAction, confirmDiscard } from './confirmAction';
import styles from './FormDialog.module.css';
import { FormChangesContext } from './formChanges';
import { PlainDialog } from './PlainDialog';

type Props = {
  opened: boolean;
  onClose: () => void;
  title: ReactNode;
  /** The dialog stays busy until the promise settles, shows a failure in place, and leaves closing to you. */
  onSubmit: () => unknown;
  submitLabel?: string;
  cancelLabel?: string;
  submitDisabled?: boolean;
  /** Busy for a reason of your own, such as a mutation's `isPending`. */
  busy?: boolean;
  /** Whether there is work to lose; noticed from the fields themselves when left out. */
  changed?: boolean;
  danger?: boolean;
  /** A width in CSS only where a wide table would lose its last columns. */
  size?: 'sm' | 'md' | 'lg' | 'xl' | `min(${string})`;
  /** More buttons, at the left of the usual two. */
  extraActions?: ReactNode;
  children: ReactNode;
};

/** A form over the page; on a phone it fills the screen. Enter submits, and changed input is never dropped unasked. */
export function FormDialog({ opened, onClose, ...props }: Props) {
  const close = useRef(onClose);
  return (
    <PlainDialog
      opened={opened}
      onClose={() => close.current()}
      title={props.title}
      size={props.size ?? 'md'}
      fillsPhone
      classNames={{ content: styles.content, header: styles.header, body: styles.body }}
    >
      <DialogForm {...props} opened={opened} onClose={onClose} closeFromOutside={close} />
    </PlainDialog>
  );
}

const FIELDS = 'input:not([type="file"]), textarea, button[aria-haspopup="dialog"]';

/** Typing can begin at once; also where the fields come later, as they do in a form that reads its record first. */
function useFocusOnFirstField() {
  const fields = useRef<HTMLDivElement>(null);
  const isFound = useRef(false);
  // The library leads the focus to what is marked, a moment after this.
  useLayoutEffect(() => {
    if (isFound.current) return;
    const marked = fields.current?.querySelector('[data-autofocus]');
    const first = [...(fields.current?.querySelectorAll<HTMLInputElement>(FIELDS) ?? [])].find(
      (field) => !field.disabled,
    );
    if (!marked && !first) return;
    isFound.current = true;
    if (marked || !first) return;
    first.dataset.autofocus = 'true';
    const dialog = first.closest('[role="dialog"]');
    if (dialog?.contains(document.activeElement)) first.focus({ preventScroll: true });
  });
  return fields;
}

function DialogForm({
  onClose,
  onSubmit,
  submitLabel = 'Salvar',
  cancelLabel = 'Cancelar',
  submitDisabled = false,
  busy = false,
  changed,
  danger = false,
  extraActions,
  closeFromOutside,
  children,
}: Props & { closeFromOutside: { current: () => void } }) {
  const [touched, setTouched] = useState(false);
  const [submitting, setSubmitting] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  // State arrives a render later; a second tap can come before it.
  const running = useRef(false);
  const markChanged = useCallback(() => setTouched(true), []);
  const isBusy = busy || submitting;
  const leaving = useRef<AbortController | null>(null);
  const fields = useFocusOnFirstField();

  // Saved or refused in the meantime: whether to wait is no longer the question.
  useEffect(() => (isBusy ? () => leaving.current?.abort() : undefined), [isBusy]);

  async function requestClose() {
    // Without a signal a save may never end, and the user must not be locked in.
    if (isBusy) {
      leaving.current = new AbortController();
      const leave = await confirmAction({
        title: 'Fechar antes de terminar?',
        message: 'O salvamento ainda não terminou. Confira depois se ele foi concluído.',
        confirmLabel: 'Fechar',
        cancelLabel: 'Esperar',
        danger: true,
        signal: leaving.current.signal,
      });
      if (!leave) return;
    } else if (changed ?? touched) {
      if (!(await confirmDiscard())) return;
    }
    onClose();
  }

  useEffect(() => {
    closeFromOutside.current = requestClose;
  });

  useEffect(() => {
    if (!touched) return;
    beginLongOperation();
    return endLongOperation;
  }, [touched]);

  async function handleSubmit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    // A dialog opened from this one is its child for React, though not on the page.
    event.stopPropagation();
    const form = event.currentTarget;
    if (running.current || isBusy || submitDisabled || goToRefusedField(form)) return;
    running.current = true;
    setSubmitting(true);
    setFailure(null);
    try {
      await onSubmit();
    } catch (error) {
      setFailure(explainFailure(error));
    } finally {
      running.current = false;
      setSubmitting(false);
      // The field that keeps a long form from being saved may stand far above the button.
      setTimeout(() => form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
    }
  }

  return (
    <FormChangesContext value={markChanged}>
      <form className={styles.form} onSubmit={handleSubmit} onChange={markChanged} noValidate>
        <div ref={fields} className={styles.fields}>
          {children}
          {failure && (
            <Alert color="red" role="alert">
              {failure}
            </Alert>
          )}
        </div>
        <div className={styles.actions}>
          {extraActions}
          <Button variant="default" onClick={requestClose}>
            {cancelLabel}
          </Button>
          <Button type="submit" loading={isBusy} disabled={submitDisabled} color={danger ? 'red' : undefined}>
            {submitLabel}
          </Button>
        </div>
      </form>
    </FormChangesContext>
  );
}
