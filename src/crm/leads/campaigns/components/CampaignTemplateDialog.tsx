/*
 * Creates a campaign template or edits an existing one. The form holds name, text and category;
 * the placeholders are read out of the text again on every render, and the preview, the counter
 * and the saved variable list follow from it. Submitting passes trimmed values to
 * useSaveCampaignTemplate and gives the pending save to closeWhenDone together with the close
 * callback.
 */
import { TextInput } from '@mantine/core';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import {
  fillTemplateVariables,
  messageTemplateVariables,
  placeholdersIn,
} from '@/crm/messaging/words/rules/templateVariables';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { PlaceholderTextarea } from '@/kit/fields/PlaceholderTextarea';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { countOf } from '@/shared/text';
import { type CampaignTemplate, useSaveCampaignTemplate } from '../data/campaigns';
import { campaignTemplateCategories, sampleValues } from '../rules/campaign';
import styles from './campaigns.module.css';

type Props = DialogState & { template: CampaignTemplate | null };

export function CampaignTemplateDialog({ open, onOpenChange, template }: Props) {
  const { company } = useCrmCompany();
  // The category uses || where the others use ??, so an empty stored category also becomes 'geral'
  // and the select starts on an existing option.
  const { form, seen, change, newId } = useDialogForm(open, {
    name: template?.name ?? '',
    content: template?.content ?? '',
    category: template?.category || 'geral',
  });
  const save = useSaveCampaignTemplate();
  const close = () => onOpenChange(false);
  const used = placeholdersIn(form.content);

  // A null template keeps stored null, which makes the save insert under newId. Otherwise seen is
  // laid over the template, so its values win as the baseline for finding changed columns. Cutting
  // two characters off both ends turns {{contato.nome}} into contato.nome, and the Set stores a
  // repeated variable once.
  const submit = () =>
    closeWhenDone(
      save.mutateAsync({
        id: template?.id ?? newId,
        stored: template && { ...template, ...seen },
        columns: {
          name: form.name.trim(),
          content: form.content.trim(),
          category: form.category,
          available_variables: [...new Set(used.map((placeholder) => placeholder.slice(2, -2)))],
        },
      }),
      close,
    );

  // Whitespace alone does not count as a name or text, because the submit check trims as the save
  // does. The character count is of the untrimmed text, so it can exceed what gets stored.
  // Clearing the category yields null, which keeps the former one.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={template ? 'Editar Template' : 'Novo Template de Campanha'}
      size="lg"
      submitLabel={template ? 'Atualizar' : 'Criar Template'}
      submitDisabled={!form.name.trim() || !form.content.trim()}
      onSubmit={submit}
    >
      <TextInput
        label="Nome do Template"
        placeholder="Ex: Promoção de Fim de Ano"
        value={form.name}
        onChange={({ currentTarget }) => change({ name: currentTarget.value })}
      />
      <SelectField
        label="Categoria"
        options={campaignTemplateCategories}
        value={form.category}
        onChange={(category) => change({ category: category ?? form.category })}
      />
      <PlaceholderTextarea
        label="Conteúdo da Mensagem"
        placeholder="Digite sua mensagem aqui. Use as variáveis para personalizar..."
        groups={messageTemplateVariables}
        value={form.content}
        onChange={(content) => change({ content })}
      />
      <p className={parts.quiet}>
        {form.content.length} caracteres • {countOf(used.length, 'variável', 'variáveis')}
      </p>
      <section>
        <p className={parts.quiet}>Preview da Mensagem</p>
        <div className={styles.preview}>
          {form.content
            ? fillTemplateVariables(form.content, sampleValues(company?.name))
            : 'Digite uma mensagem para ver o preview...'}
        </div>
      </section>
      <p className={parts.quiet}>Variáveis Usadas: {used.join(' ') || 'Nenhuma variável usada ainda'}</p>
    </FormDialog>
  );
}
