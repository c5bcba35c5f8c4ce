import { Alert, Code, Textarea, TextInput } from '@mantine/core';
import { IconInfoCircle } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { useEmailSettings, useSaveEmailSettings } from '../data/emails';

/** The mail service lets everybody try it in this name. */
const TEST_SENDER = 'onboarding@resend.dev';

const defaults = { from_email: TEST_SENDER, from_name: 'CRM', reply_to: '', signature_html: '' };
type Form = typeof defaults;

/** In whose name the company's e-mails leave. */
export function EmailSettingsDialog({ open, onOpenChange }: DialogState) {
  const stored = useFreshStart(useEmailSettings(), open);
  const [changes, setChanges] = useState<Partial<Form>>({});
  const save = useSaveEmailSettings();
  useOnOpen(open, () => setChanges({}));
  const row = stored.data;
  const form: Form = {
    ...defaults,
    ...(row && {
      from_email: row.from_email,
      from_name: row.from_name,
      reply_to: row.reply_to ?? '',
      signature_html: row.signature_html ?? '',
    }),
    ...changes,
  };
  const change = (more: Partial<Form>) => setChanges((before) => ({ ...before, ...more }));
  const close = () => onOpenChange(false);
  const settings = {
    ...form,
    reply_to: form.reply_to || null,
    signature_html: form.signature_html || null,
  };

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Configurações de E-mail"
      submitDisabled={row === undefined || !form.from_email || !form.from_name}
      onSubmit={() => closeWhenDone(save.mutateAsync(settings), close)}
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
