/*
 * Fills an e-mail from a template or from typing, shows how it will read and sends it to one
 * address. Two states feed it: the person, whose contact and company supply the values, and the
 * text, which keeps its placeholders. The filled subject, the HTML and the list of gaps are worked
 * out from both on each render, so choosing another contact refills a text that is already
 * written. What goes to useSendEmail is the filled result, not the text as typed.
 */
import { Alert, TextInput } from '@mantine/core';
import { IconAlertTriangle } from '@tabler/icons-react';
import { useState } from 'react';
import { useCrmAccounts, useCrmContactsByName } from '@/crm/core/data/catalogs';
import { fillTemplateVariables, unfilledPlaceholders } from '@/crm/messaging/words/rules/templateVariables';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { PlaceholderTextarea } from '@/kit/fields/PlaceholderTextarea';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { useEmailTemplates, useSendEmail } from '../data/emails';
import { emailPlaceholders, emailValues, renderEmailTemplate } from '../rules/emailText';
import { EmailPreview } from './EmailPreview';

/**
 * The address stands apart from the two ids: typing over it keeps the chosen contact and company,
 * which still fill the text and go along with the e-mail.
 */
const nobody = { to: '', contactId: null as string | null, accountId: null as string | null };
const nothing = { subject: '', body: '', templateId: null as string | null };

/** One e-mail to one person. What was written stays until it has been sent, also where the dialog is closed. */
export function ComposeEmailDialog({ open, onOpenChange }: DialogState) {
  const [person, setPerson] = useState(nobody);
  const [text, setText] = useState(nothing);
  // Merges into the latest text, so a new subject leaves body and templateId alone.
  const write = (changes: Partial<typeof nothing>) => setText((before) => ({ ...before, ...changes }));
  const contacts = useCrmContactsByName();
  const accounts = useCrmAccounts();
  const templates = useEmailTemplates();
  const send = useSendEmail();
  // Only the person is cleared here; clearing the text too would lose a draft that was closed
  // halfway.
  useOnOpen(open, () => setPerson(nobody));
  const contact = contacts.data?.find(({ id }) => id === person.contactId);
  const account = accounts.data?.find(({ id }) => id === person.accountId);
  const values = emailValues(contact, account);
  // Filled without escaping, as a subject is plain text: a name with & keeps its &. The body goes
  // through renderEmailTemplate instead, which escapes the values.
  const subject = fillTemplateVariables(text.subject, values);
  const html = renderEmailTemplate(text.body, values);
  const template = templates.data?.find(({ id }) => id === text.templateId);
  // A template picked and left as it is does not count as written. Where no template is found,
  // template?.subject is undefined and differs from any string, so one typed letter is enough, and
  // template.body_html is not reached.
  const isWritten =
    (text.subject !== '' || text.body !== '') &&
    (text.subject !== template?.subject || text.body !== template.body_html);
  // Closed, it still holds the text; only the way out of the page would lose it.
  useAskBeforeLeaving(isWritten && !open);
  // Looked up after the filling, so only what got no value is left: {{contato.nome}} without a
  // contact is listed in the alert and keeps the submit button disabled.
  const missing = unfilledPlaceholders(subject + html);

  // Clearing the field passes null, which finds no contact, so the address and the company are
  // emptied too.
  function choose(id: string | null) {
    const chosen = contacts.data?.find((one) => one.id === id);
    setPerson({ to: chosen?.email ?? '', contactId: id, accountId: chosen?.account_id ?? null });
  }

  const submit = () =>
    closeWhenDone(
      send.mutateAsync({
        to_email: person.to.trim(),
        subject,
        body_html: html,
        contact_id: person.contactId ?? undefined,
        account_id: person.accountId ?? undefined,
      }),
      () => {
        // Empties templateId as well, so isWritten turns false. Otherwise the text just sent would
        // be there at the next opening and still count as unsent.
        setText(nothing);
        onOpenChange(false);
      },
    );

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Compor E-mail"
      size="lg"
      submitLabel="Enviar E-mail"
      submitDisabled={!person.to.trim() || !text.subject.trim() || !text.body.trim() || missing.length > 0}
      changed={false}
      onSubmit={submit}
    >
      <SelectField
        label="Template (opcional)"
        placeholder="Selecione um template..."
        query={templates}
        toOption={({ id, name }) => ({ value: id, label: name })}
        value={text.templateId}
        onChange={(templateId) => {
          const chosen = templates.data?.find(({ id }) => id === templateId);
          // Copies the template over whatever subject and body were there; an id that is not in
          // the list changes nothing.
          if (chosen) write({ templateId, subject: chosen.subject, body: chosen.body_html });
        }}
      />
      <SelectField
        label="Contato"
        placeholder="Selecionar contato..."
        emptyText="Nenhum contato encontrado."
        query={contacts}
        toOption={({ id, name, email }) =>
          email ? { value: id, label: name || email, description: email } : null
        }
        value={person.contactId}
        onChange={choose}
        clearable
      />
      <TextInput
        label="Empresa"
        readOnly
        value={account?.razao_social ?? ''}
        placeholder={contact ? 'Sem empresa' : 'Selecione um contato'}
      />
      <TextInput
        label="Para"
        withAsterisk
        type="email"
        placeholder="cliente@exemplo.com.br"
        value={person.to}
        onChange={({ currentTarget }) => setPerson({ ...person, to: currentTarget.value })}
      />
      <PlaceholderTextarea
        label="Assunto"
        required
        isLine
        placeholder="Assunto do e-mail"
        groups={emailPlaceholders}
        value={text.subject}
        onChange={(value) => write({ subject: value })}
      />
      <PlaceholderTextarea
        label="Corpo do E-mail"
        required
        rows={8}
        placeholder="Digite o conteúdo do e-mail... Use {{variavel}} para campos dinâmicos"
        groups={emailPlaceholders}
        value={text.body}
        onChange={(body) => write({ body })}
      />
      {missing.length > 0 && (
        <Alert color="yellow" icon={<IconAlertTriangle size={18} aria-hidden />} title="Faltam dados">
          Escolha um contato que os tenha, ou escreva no lugar deles: {missing.join(', ')}
        </Alert>
      )}
      {text.body && (
        <section>
          <p className={parts.quiet}>Pré-visualização</p>
          <EmailPreview html={html} />
        </section>
      )}
    </FormDialog>
  );
}
