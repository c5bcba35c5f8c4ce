/*
 * Asks for the title and details of a new activity and stores it for the given deal. The form
 * lives in local state that both the title input and ActivityFields change through one merging
 * function. Submitting checks the title, starts the write and leaves the closing to closeWhenDone.
 */
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { ActivityFields } from '../../components/ActivityFields';
import { useCrmQuickReplies } from '../../data/catalogs';
import { useCreateDealActivity } from '../data/dealWrites';
import { type ActivityForm, activityFormDefaults } from '../rules/activityComment';
import type { Deal } from '../rules/deals';
import { QuickReplyInput } from './QuickReplyInput';

/** The next step of a deal. */
export function ActivityDialog({ open, onOpenChange, deal }: DialogState & { deal: Deal }) {
  const [form, setForm] = useState(activityFormDefaults);
  const replies = useCrmQuickReplies();
  const create = useCreateDealActivity();
  // The id is made outside submit and goes along with the write, so a second attempt from the same
  // opening can carry the same one.
  const id = useOnOpen(open, () => setForm(activityFormDefaults));
  // Merges into the latest state instead of the rendered one, so two changes in a row do not undo
  // each other.
  const change = (changes: Partial<ActivityForm>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);

  function submit() {
    // A title of blanks counts as empty: the notice appears, nothing is written and the dialog
    // stays open.
    if (!form.title.trim()) return notice.error('Título é obrigatório');
    return closeWhenDone(create.mutateAsync({ ...form, id, deal }), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={`Nova Atividade - ${deal.title}`}
      submitLabel={create.isPending ? 'Criando...' : 'Criar Atividade'}
      onSubmit={submit}
    >
      <QuickReplyInput
        label="Título"
        required
        placeholder="Ex: /ligar ou digite o título"
        value={form.title}
        onChange={(title) => change({ title })}
        quickReplies={replies.data ?? []}
      />
      <ActivityFields values={form} onChange={change} />
    </FormDialog>
  );
}
