/*
 * Creates or edits an e-mail template, depending on whether a template is passed in. The form
 * starts from its values or from blanks, and the list of variables is derived from the texts
 * rather than entered. On submit, useSaveEmailTemplate gets the id, the columns and a stored
 * baseline, and that baseline decides between an update and an insert.
 */
import { TextInput } from '@mantine/core';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { PlaceholderTextarea } from '@/kit/fields/PlaceholderTextarea';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { type EmailTemplate, useSaveEmailTemplate } from '../data/emails';
import { emailPlaceholders, emailTemplateCategories, usedVariables } from '../rules/emailText';

/**
 * A null template means a new one.
 */
type Props = DialogState & { template: EmailTemplate | null };

export function EmailTemplateDialog({ open, onOpenChange, template }: Props) {
  // An edit is measured against seen, laid over the template on submit, so that fields the user
  // left alone are not written back. A template without a category shows as 'geral' in both seen
  // and form, and that alone is no change. A new template is saved under newId.
  const { form, seen, change, newId } = useDialogForm(open, {
    name: template?.name ?? '',
    subject: template?.subject ?? '',
    body_html: template?.body_html ?? '',
    category: template?.category || 'geral',
  });
  const save = useSaveEmailTemplate();
  const close = () => onOpenChange(false);
  // Worked out on each render from the current subject and body, so removing the last
  // {{contato.nome}} from both also takes it off the stored list.
  const columns = { ...form, available_variables: usedVariables(form.subject, form.body_html) };

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={template ? 'Editar Template' : 'Novo Template de E-mail'}
      size="lg"
      submitLabel="Salvar Template"
      submitDisabled={!form.name || !form.subject || !form.body_html}
      onSubmit={() =>
        closeWhenDone(
          save.mutateAsync({
            id: template?.id ?? newId,
            stored: template && { ...template, ...seen },
            columns,
          }),
          close,
        )
      }
    >
      <TextInput
        label="Nome do Template"
        withAsterisk
        placeholder="Ex: Follow-up Proposta"
        value={form.name}
        onChange={({ currentTarget }) => change({ name: currentTarget.value })}
      />
      <SelectField
        label="Categoria"
        options={emailTemplateCategories}
        value={form.category}
        onChange={(category) => change({ category: category ?? form.category })}
      />
      <PlaceholderTextarea
        label="Assunto"
        required
        isLine
        placeholder="Assunto do e-mail (digite {{ para variáveis)"
        groups={emailPlaceholders}
        value={form.subject}
        onChange={(subject) => change({ subject })}
      />
      <PlaceholderTextarea
        label="Corpo do E-mail"
        required
        rows={12}
        placeholder="Digite o conteúdo do template... (digite {{ para variáveis)"
        groups={emailPlaceholders}
        value={form.body_html}
        onChange={(body_html) => change({ body_html })}
      />
      <p className={parts.quiet}>
        Dica: As variáveis serão substituídas pelos dados reais ao enviar o e-mail.
      </p>
    </FormDialog>
  );
}
