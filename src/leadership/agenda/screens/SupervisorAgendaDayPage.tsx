/*
 * Shows one day of the current leader's appointments, the day coming from the address, and lets
 * them be created or concluded. The page holds the state of two dialogs: a flag for creating, and
 * the id of the appointment being concluded, which a card's callback sets and which opens
 * ConclusionDialog. What fills the body depends on vendedorId: with one, the list runs on the
 * day's query; without one, an account that can view as others gets the leader picker and the rest
 * get the empty message.
 */
import { Alert, Button, Text, Textarea } from '@mantine/core';
import { IconCalendarOff, IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { useParams } from 'react-router';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DataList } from '@/kit/lists/DataList';
import { MessageCard } from '@/kit/lists/MessageCard';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { ViewAsLeaderPicker } from '@/leadership/frame/components/ViewAsLeaderPicker';
import { useCurrentLeader } from '@/leadership/frame/data/leader';
import { dateOfDay, formatDayOfMonth, parseDay, todayKey } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { capitalize, countOf } from '@/shared/text';
import { AppointmentCard } from '../components/AppointmentCard';
import { NewAppointmentDialog } from '../components/NewAppointmentDialog';
import { useAgendaDia, useCompleteCompromisso } from '../data/appointments';

export function SupervisorAgendaDayPage() {
  const { data = '' } = useParams();
  // A route parameter that parseDay cannot turn into a day falls back to today, so the query, the
  // title and the create dialog all work on the same day.
  const day = parseDay(data) ?? todayKey();
  const { vendedorId, canViewAs } = useCurrentLeader();
  const agenda = useAgendaDia(vendedorId, day);
  const [isCreating, setIsCreating] = useState(false);
  // The id is also the open flag: null means closed, so the dialog cannot be open without knowing
  // its appointment.
  const [concludingId, setConcludingId] = useState<string | null>(null);
  const date = dateOfDay(day);
  // Without a leader there are none; those that could not be read are not none.
  const size = vendedorId ? agenda.data?.length : 0;
  // The full style gives something like "segunda-feira, 5 de janeiro de 2026". Portuguese writes
  // weekdays in lower case, hence the capitalize in the subtitle.
  const longDate = date.toLocaleDateString('pt-BR', { dateStyle: 'full' });
  const createButton = (
    <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
      Criar Compromisso
    </Button>
  );
  // Shared by the list's empty state and the card shown without a leader, so both carry the same
  // words and button.
  const nothing = { icon: IconCalendarOff, title: 'Nenhum compromisso para este dia', actions: createButton };

  return (
    <LeadershipLayout
      title={formatDayOfMonth(date)}
      showBackButton
      backTo="/lideranca/agenda"
      narrow
      subtitle={
        <>
          <Text visibleFrom="md">{capitalize(longDate)}</Text>
          {size !== undefined && countOf(size, 'compromisso', 'compromissos')}
        </>
      }
      actions={
        <Button
          leftSection={<IconPlus size={18} aria-hidden />}
          disabled={!vendedorId}
          onClick={() => setIsCreating(true)}
        >
          Novo
        </Button>
      }
    >
      {!vendedorId && canViewAs && (
        <Alert color="yellow">
          Você é administrador e não está na estrutura comercial. Use o seletor "Visualizar como" no menu
          lateral para selecionar um líder e gerenciar sua agenda.
        </Alert>
      )}
      {!vendedorId && canViewAs ? (
        <ViewAsLeaderPicker isInPage />
      ) : vendedorId ? (
        <DataList
          query={agenda}
          itemKey={({ id }) => id}
          label="Compromissos do dia"
          estimatedHeight={150}
          empty={nothing}
          renderItem={(appointment) => (
            <AppointmentCard appointment={appointment} onConclude={() => setConcludingId(appointment.id)} />
          )}
        />
      ) : (
        <MessageCard {...nothing} />
      )}
      <NewAppointmentDialog open={isCreating} onOpenChange={setIsCreating} day={day} />
      <ConclusionDialog id={concludingId} onClose={() => setConcludingId(null)} />
    </LeadershipLayout>
  );
}

/**
 * Stays mounted with a null id while closed; unmounting it instead would lose the notes of a
 * dialog that was closed without submitting.
 */
function ConclusionDialog({ id, onClose }: { id: string | null; onClose: () => void }) {
  // Kept while the dialog is closed, for this appointment alone.
  const [typed, setTyped] = useState<{ id: string | null; notes: string }>({ id: null, notes: '' });
  // Notes typed for A do not show when B is opened, because typed.id is still A. Reopening A
  // brings them back, unless something was typed for B in between, since there is one slot and the
  // last keystroke owns it.
  const notes = typed.id === id ? typed.notes : '';
  // Empty notes leave observacoes_conclusao out of the request altogether, as spreading an empty
  // string adds no key. The id! below relies on the form being open only while id is not null.
  const complete = useCompleteCompromisso();
  return (
    <FormDialog
      opened={id !== null}
      onClose={onClose}
      title="Concluir Compromisso"
      submitLabel="Concluir"
      changed={false}
      onSubmit={() =>
        closeWhenDone(
          complete.mutateAsync({ id: id!, ...(notes && { observacoes_conclusao: notes }) }),
          () => {
            // Belongs to the success callback. The failure callback only raises a notice, so the
            // notes stay in state for another try.
            notice.success('Compromisso concluído!');
            setTyped({ id: null, notes: '' });
            onClose();
          },
          (error) => notice.error(`Erro ao concluir compromisso: ${explainFailure(error)}`),
        )
      }
    >
      <Textarea
        label="Observações de Conclusão"
        placeholder="Descreva como foi o compromisso..."
        rows={4}
        value={notes}
        onChange={(event) => setTyped({ id, notes: event.currentTarget.value })}
      />
    </FormDialog>
  );
}
