/*
 * Creates or edits an integration that turns posted leads into deals: its name, pipeline stage,
 * default tags and whether it is active. The form holds the tags as one text and converts them to
 * a list only on saving. Whether a webhook was passed in decides between editing and creating.
 */
import { Switch, TextInput } from '@mantine/core';
import { useCrmStages } from '@/crm/core/data/catalogs';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { useSaveRdStationWebhook, type Webhook } from '../data/webhooks';

/**
 * Blank pieces are dropped, so "a, ,b," gives a and b and an empty text gives an empty list.
 * Repeated tags are kept.
 */
const tagsIn = (text: string) =>
  text
    .split(',')
    .map((tag) => tag.trim())
    .filter(Boolean);

/**
 * Used for the values first seen and for the current ones alike, so both have the same shape when
 * the save compares them.
 */
const columnsOf = (form: { nome: string; stage: string | null; tags: string; ativo: boolean }) => ({
  nome: form.nome,
  pipeline_stage_id: form.stage,
  default_tags: tagsIn(form.tags),
  ativo: form.ativo,
});

export function RdStationWebhookDialog({
  open,
  onOpenChange,
  webhook,
}: DialogState & { webhook: Webhook | null }) {
  const stages = useCrmStages();
  // An existing integration keeps its stage even when that is null. Only a new one starts from the
  // first stage, or from null while the stages haven't loaded.
  const { form, seen, change, newId } = useDialogForm(open, {
    nome: webhook?.nome ?? '',
    stage: webhook ? webhook.pipeline_stage_id : (stages.data?.[0]?.id ?? null),
    tags: webhook?.default_tags.join(', ') ?? '',
    ativo: webhook?.ativo ?? true,
  });
  // A null seen makes this save an insert under newId; otherwise it updates the row of the
  // webhook. The name must contain more than spaces to be submitted, but is saved as typed.
  const save = useSaveRdStationWebhook();
  const close = () => onOpenChange(false);
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={webhook ? 'Editar integração' : 'Nova integração RD Station'}
      submitDisabled={!form.nome.trim()}
      onSubmit={() =>
        closeWhenDone(
          save.mutateAsync({
            id: webhook?.id ?? newId,
            seen: webhook && columnsOf(seen),
            columns: columnsOf(form),
          }),
          close,
        )
      }
    >
      <TextInput
        label="Nome"
        placeholder="Ex: RD - Landing Page Black Friday"
        value={form.nome}
        onChange={({ currentTarget }) => change({ nome: currentTarget.value })}
      />
      <SelectField
        label="Etapa do funil onde criar a oportunidade"
        placeholder="Selecione…"
        query={stages}
        toOption={({ id, name }) => ({ value: id, label: name })}
        value={form.stage}
        onChange={(stage) => change({ stage })}
      />
      <TextInput
        label="Tags padrão (separadas por vírgula)"
        placeholder="rdstation, inbound"
        value={form.tags}
        onChange={({ currentTarget }) => change({ tags: currentTarget.value })}
      />
      <Switch
        label="Ativo"
        checked={form.ativo}
        onChange={({ currentTarget }) => change({ ativo: currentTarget.checked })}
      />
    </FormDialog>
  );
}
