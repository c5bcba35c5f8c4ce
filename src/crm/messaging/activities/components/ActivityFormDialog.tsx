import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { ActivityFields } from '../../../core/components/ActivityFields';
import { contactOption, useCrmContacts } from '../../../core/data/catalogs';
import { type Activity, useOpenDeals, useSaveActivity } from '../data/activities';
import { type ActivityForm, activityDefaults, localMoment } from '../rules/activities';

/** `start` is what a new one begins with, such as its day. */
type Props = DialogState & { activity: Activity | null; start?: Partial<ActivityForm> };

export function ActivityFormDialog({ open, onOpenChange, activity, start }: Props) {
  const [form, setForm] = useState(activityDefaults);
  const contacts = useCrmContacts();
  const deals = useOpenDeals(open);
  const save = useSaveActivity();
  const newId = useOnOpen(open, () =>
    setForm(
      activity
        ? {
            title: activity.title,
            type: activity.type,
            description: activity.description ?? '',
            due_date: localMoment(activity.due_date),
            contact_id: activity.contact_id,
            opportunity_id: activity.opportunity_id,
          }
        : { ...activityDefaults, ...start },
    ),
  );
  const change = (changes: Partial<ActivityForm>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);

  function submit() {
    if (!form.title.trim()) return notice.error('Título é obrigatório');
    return closeWhenDone(save.mutateAsync({ id: activity?.id ?? newId, isNew: !activity, form }), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={activity ? 'Editar Atividade' : 'Nova Atividade'}
      submitLabel={activity ? 'Salvar' : 'Criar'}
      onSubmit={submit}
    >
      <TextInput
        label="Título"
        withAsterisk
        value={form.title}
        onChange={({ currentTarget }) => change({ title: currentTarget.value })}
      />
      <ActivityFields values={form} onChange={change} />
      <SelectField
        label="Contato"
        query={contacts}
        toOption={contactOption}
        value={form.contact_id}
        valueLabel={activity?.contact?.name || activity?.contact?.phone || 'Contato selecionado'}
        onChange={(contact_id) => change({ contact_id })}
        placeholder="Pesquisar contato..."
        emptyText="Nenhum contato encontrado."
        clearable
      />
      <SelectField
        label="Oportunidade"
        query={deals}
        toOption={({ id, title }) => ({ value: id, label: title })}
        value={form.opportunity_id}
        valueLabel={activity?.opportunity?.title}
        onChange={(opportunity_id) => change({ opportunity_id })}
        placeholder="Selecione uma oportunidade"
        clearable
      />
    </FormDialog>
  );
}
