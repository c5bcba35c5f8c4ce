import { Switch, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useCrmStages } from '@/crm/core/data/catalogs';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { useSaveRdStationWebhook, type Webhook } from '../data/webhooks';

const tagsIn = (text: string) =>
  text
    .split(',')
    .map((tag) => tag.trim())
    .filter(Boolean);

export function RdStationWebhookDialog({
  open,
  onOpenChange,
  webhook,
}: DialogState & { webhook: Webhook | null }) {
  const stages = useCrmStages();
  const [form, setForm] = useState({ nome: '', stage: null as string | null, tags: '', ativo: true });
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const save = useSaveRdStationWebhook();
  const newId = useOnOpen(open, () =>
    setForm({
      nome: webhook?.nome ?? '',
      stage: webhook ? webhook.pipeline_stage_id : (stages.data?.[0]?.id ?? null),
      tags: webhook?.default_tags.join(', ') ?? '',
      ativo: webhook?.ativo ?? true,
    }),
  );
  const close = () => onOpenChange(false);
  const columns = {
    nome: form.nome,
    pipeline_stage_id: form.stage,
    default_tags: tagsIn(form.tags),
    ativo: form.ativo,
  };
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={webhook ? 'Editar integração' : 'Nova integração RD Station'}
      submitDisabled={!form.nome.trim()}
      onSubmit={() =>
        closeWhenDone(save.mutateAsync({ id: webhook?.id ?? newId, isNew: !webhook, columns }), close)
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
