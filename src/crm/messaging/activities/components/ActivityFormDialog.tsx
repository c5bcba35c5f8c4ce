/*
 * The dialog that both creates and edits an activity; a null `activity` means a new one.
 * useDialogForm supplies the form values together with what the save needs: the values and row
 * seen at the start, and an id for a new record. Fields report partial changes through `change`,
 * and submit checks the title before it hands the lot to useSaveActivity.
 */
import { TextInput } from '@mantine/core';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { notice } from '@/shared/notices';
import { ActivityFields } from '../../../core/components/ActivityFields';
import { contactOption, useCrmContactsByName } from '../../../core/data/catalogs';
import { type Activity, useOpenDeals, useSaveActivity } from '../data/activities';
import { type ActivityForm, activityDefaults, activityForm } from '../rules/activities';

/** `start` is what a new one begins with, such as its day. */
type Props = DialogState & { activity: Activity | null; start?: Partial<ActivityForm> };

export function ActivityFormDialog({ open, onOpenChange, activity, start }: Props) {
  // `start` is spread last, so it wins over the defaults: a start of due_date '2026-03-10T09:00'
  // gives an empty form of type 'task' with that day and hour. It plays no part when an existing
  // activity is edited.
  const { form, seen, seenRow, change, newId } = useDialogForm(
    open,
    activity ? activityForm(activity) : { ...activityDefaults, ...start },
    activity,
  );
  const contacts = useCrmContactsByName();
  // The deals are asked for only while the dialog is open.
  const deals = useOpenDeals(open);
  const save = useSaveActivity();
  const close = () => onOpenChange(false);

  function submit() {
    // A title of nothing but spaces is refused too. Returning here skips both the save and the
    // closing, so what was typed stays in the form.
    if (!form.title.trim()) return notice.error('Título é obrigatório');
    // For a new activity `activity && seen` is null, and that null is what makes the save insert a
    // row under newId. For an existing one the seen values go along, and the save updates that
    // row.
    return closeWhenDone(
      save.mutateAsync({ id: activity?.id ?? newId, seen: activity && seen, seenRow, form }),
      close,
    );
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
