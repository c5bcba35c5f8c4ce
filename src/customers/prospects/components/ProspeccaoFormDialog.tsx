/*
 * Creates or edits a prospect in one dialog and, for an administrator looking at a pending one,
 * also approves or rejects it. `useDialogForm` supplies the current form and the state first seen;
 * the difference between them is what an edit writes. Saving and approving pass the same check
 * first, while rejecting needs a reason and ignores edits in the form. The writes are handed to
 * `closeWhenDone` together with `close`.
 */
import { Button, Group, Textarea } from '@mantine/core';
import { useState } from 'react';
import { useIsAdmin, useVendedorAtual } from '@/access/data/roles';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { errorsAfterChange } from '@/shared/recordForm';
import {
  useApproveProspeccao,
  useCreateProspeccao,
  useRejectProspeccao,
  useUpdateProspeccao,
} from '../data/prospeccoes';
import {
  emptyProspeccaoForm,
  type Prospeccao,
  type ProspeccaoErrors,
  type ProspeccaoForm,
  prospeccaoColumns,
  prospeccaoFormErrors,
  prospeccaoToForm,
} from '../rules/prospect';
import { ProspeccaoFields } from './ProspeccaoFields';
import styles from './prospects.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** None for a new one. */
  prospeccao: Prospeccao | null;
};

export function ProspeccaoFormDialog({ open, onOpenChange, prospeccao }: Props) {
  const [errors, setErrors] = useState<ProspeccaoErrors>({});
  // Null means that no rejection has been started; an empty string already shows the reason field.
  // Test against null and not for truthiness, or the field would vanish as soon as it is emptied.
  const [reason, setReason] = useState<string | null>(null);
  const own = useVendedorAtual();
  // While the role is loading or could not be read, the person counts as no administrator and sees
  // no decision.
  const isAdmin = useIsAdmin().data === true;
  const create = useCreateProspeccao();
  const update = useUpdateProspeccao();
  const approve = useApproveProspeccao();
  const reject = useRejectProspeccao();
  // Clears what an earlier opening left behind, so that a reason begun for one prospect does not
  // show up at the next.
  useOnOpen(open, () => {
    setErrors({});
    setReason(null);
  });
  // A new prospect starts with the current salesperson, or with none if that is not known.
  const loaded = prospeccao
    ? prospeccaoToForm(prospeccao)
    : { ...emptyProspeccaoForm, vendedor_id: own.data?.id ?? null };
  const { form, seen, seenRow, change: changeForm, newId } = useDialogForm(open, loaded, prospeccao);
  const change = (changes: Partial<ProspeccaoForm>) => {
    changeForm(changes);
    setErrors((before) => errorsAfterChange(before, changes));
  };
  const close = () => onOpenChange(false);
  const isWriting = update.isPending || approve.isPending || reject.isPending;
  const isRejecting = reason !== null;
  // Both sides go through `prospeccaoColumns`, so columns to be written are compared and not field
  // texts. It is a function so that the comparison runs when a button is pressed.
  const changed = () => changedColumns(prospeccaoColumns(seen), prospeccaoColumns(form), { seenRow });

  function submit() {
    const found = prospeccaoFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    // An edit without differences is still handed over: for a pending prospect nothing is written,
    // while a rejected one is submitted again even if unchanged. A new one is saved under `newId`,
    // so a repeated attempt uses the same id.
    const saving = prospeccao
      ? update.mutateAsync({ prospeccao, columns: changed() })
      : create.mutateAsync({ id: newId, columns: prospeccaoColumns(form) });
    return closeWhenDone(saving, close);
  }

  /** What was corrected in the form goes along: the ERP takes the customer as it is approved. */
  async function approveShown(shown: Prospeccao) {
    const columns = changed();
    if (Object.keys(columns).length === 0) return approve.mutateAsync(shown);
    // The correction must be stored before the approval, since the export is given only the id. If
    // it fails, the approval is not reached; if the approval fails, the correction stays saved.
    // The update leaves a pending status alone, so the approval still finds the status it expects.
    await update.mutateAsync({ prospeccao: shown, columns });
    // The corrected columns are merged in so that the notice to the salesperson carries the new
    // name and goes to the newly chosen person.
    return approve.mutateAsync({ ...shown, ...columns });
  }

  function approveFromForm(shown: Prospeccao) {
    const found = prospeccaoFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length === 0) return closeWhenDone(approveShown(shown), close);
  }

  function confirmRejection(rejected: Prospeccao) {
    // A reason made of blanks is trimmed to nothing and refused, and the dialog stays open.
    const motivo = reason?.trim();
    if (!motivo) return notice.error('Informe o motivo da rejeição');
    return closeWhenDone(reject.mutateAsync({ prospeccao: rejected, motivo }), close);
  }

  // Rejecting takes two steps: the first button sets the reason to '' and swaps in the text field,
  // and just the confirmation writes. Going back sets null again and drops the text.
  const decision = isAdmin && prospeccao?.status === 'pendente' && (
    <section className={styles.decision}>
      {isRejecting ? (
        <Textarea
          label="Motivo da rejeição"
          withAsterisk
          rows={3}
          autoFocus
          placeholder="Descreva o motivo da rejeição..."
          value={reason}
          onChange={(event) => setReason(event.currentTarget.value)}
        />
      ) : (
        <strong>Este cadastro aguarda a sua decisão</strong>
      )}
      <Group gap="xs">
        {isRejecting ? (
          <>
            <Button size="sm" variant="default" disabled={isWriting} onClick={() => setReason(null)}>
              Voltar
            </Button>
            <Button
              size="sm"
              color="red"
              loading={reject.isPending}
              onClick={() => confirmRejection(prospeccao)}
            >
              Confirmar rejeição
            </Button>
          </>
        ) : (
          <>
            <Button size="sm" color="red" variant="light" disabled={isWriting} onClick={() => setReason('')}>
              Rejeitar
            </Button>
            <Button
              size="sm"
              color="green"
              loading={approve.isPending}
              disabled={isWriting}
              onClick={() => approveFromForm(prospeccao)}
            >
              Aprovar
            </Button>
          </>
        )}
      </Group>
    </section>
  );

  // Saving is disabled while a reason is being entered, so that submitting the form cannot store
  // an edit in the middle of a rejection.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={prospeccao ? 'Editar Prospecção' : 'Nova Prospecção'}
      submitLabel={prospeccao ? 'Salvar' : 'Cadastrar'}
      submitDisabled={isRejecting || isWriting}
      onSubmit={submit}
      size="lg"
    >
      {decision}
      <ProspeccaoFields form={form} errors={errors} change={change} />
    </FormDialog>
  );
}
