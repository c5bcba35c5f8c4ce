/*
 * Edits the one row of sender settings that a company has. The stored row and the defaults
 * together give the form its values, and the form goes back through columnsOf, which turns it into
 * columns again. With a stored row only the columns that differ from what the form started with
 * are saved; without one the whole form is. Submitting has to wait for the row, because until then
 * it is unknown which of the two applies.
 */
import { Alert, Code, Textarea, TextInput } from '@mantine/core';
import { IconInfoCircle } from '@tabler/icons-react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { changedColumns } from '@/shared/changedColumns';
import { loadedValues } from '@/shared/recordForm';
import { useEmailSettings, useSaveEmailSettings } from '../data/emails';

/** The mail service lets everybody try it in this name. */
const TEST_SENDER = 'onboarding@resend.dev';

/**
 * These four keys are the whole form, and columnsOf takes its type from them, so a further setting
 * has to be added here first.
 */
const defaults = { from_email: TEST_SENDER, from_name: 'CRM', reply_to: '', signature_html: '' };

/**
 * An optional field left empty is stored as null, not as an empty string. Both seen and form pass
 * through here before they are compared: a reply_to emptied by the user becomes null against the
 * old address and is saved, while one that was empty all along is null on both sides and is left
 * out.
 */
const columnsOf = (form: typeof defaults) => ({
  ...form,
  reply_to: form.reply_to || null,
  signature_html: form.signature_html || null,
});

/** In whose name the company's e-mails leave. */
export function EmailSettingsDialog({ open, onOpenChange }: DialogState) {
  const stored = useFreshStart(useEmailSettings(), open);
  // Has three states: undefined while nothing is loaded, which disables submitting; null when the
  // company has no settings yet, which lets the defaults be saved as they stand; otherwise the
  // stored row.
  const row = stored.data;
  // The seen values are the baseline for the comparison on saving. Comparing with the row instead
  // could send back a field the user did not touch, if the row had changed in the meantime.
  const { form, seen, change } = useDialogForm(open, loadedValues(defaults, row));
  const save = useSaveEmailSettings();
  const close = () => onOpenChange(false);

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Configurações de E-mail"
      submitDisabled={row === undefined || !form.from_email || !form.from_name}
      onSubmit={() =>
        closeWhenDone(
          save.mutateAsync(row ? changedColumns(columnsOf(seen), columnsOf(form)) : columnsOf(form)),
          close,
        )
      }
    >
      <p className={parts.quiet}>Configure os padrões para envio de e-mails</p>
      <Alert icon={<IconInfoCircle size={18} aria-hidden />}>
        Para usar um domínio próprio, você precisa verificá-lo no painel do Resend. Por padrão, use{' '}
        <Code>{TEST_SENDER}</Code> para testes.
      </Alert>
      <QueryState query={stored}>
        {() => (
          <>
            <TextInput
              label="E-mail do Remetente"
              withAsterisk
              type="email"
              placeholder="noreply@suaempresa.com.br"
              description="Domínio deve estar verificado no Resend"
              value={form.from_email}
              onChange={({ currentTarget }) => change({ from_email: currentTarget.value })}
            />
            <TextInput
              label="Nome do Remetente"
              withAsterisk
              placeholder="Nome da Empresa"
              value={form.from_name}
              onChange={({ currentTarget }) => change({ from_name: currentTarget.value })}
            />
            <TextInput
              label="Responder Para (opcional)"
              type="email"
              placeholder="contato@suaempresa.com.br"
              description="E-mail que receberá as respostas"
              value={form.reply_to}
              onChange={({ currentTarget }) => change({ reply_to: currentTarget.value })}
            />
            <Textarea
              label="Assinatura (opcional)"
              autosize
              minRows={4}
              placeholder="<p>Atenciosamente,<br/>Equipe Comercial</p>"
              description="HTML que será adicionado ao final de cada e-mail"
              value={form.signature_html}
              onChange={({ currentTarget }) => change({ signature_html: currentTarget.value })}
            />
          </>
        )}
      </QueryState>
    </FormDialog>
  );
}
