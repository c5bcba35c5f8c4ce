/*
 * Draws one appointment with the actions that its status allows. A planned one can be started or
 * deleted; one under way is concluded, through a questionnaire if its type has one and otherwise
 * through `onConclude`. Any other status gets no buttons. Starting first tries to read the
 * device's position and then sends it along with the id.
 */
import { ActionIcon, Button, Group, Text } from '@mantine/core';
import { IconCheck, IconClipboardCheck, IconPlayerPlay, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { hasPositionService, readPosition } from '@/shared/device';
import { useAttendanceAtHand, useDeleteCompromisso, useStartCompromisso } from '../data/appointments';
import type { Appointment } from '../rules/appointment';
import { AppointmentSummary } from './AppointmentSummary';

/**
 * In milliseconds, so a start is held up for about five seconds by a slow position; a `maximumAge`
 * of 0 asks for a fresh one instead of a cached one.
 */
const POSITION_WAIT = { timeout: 5_000, maximumAge: 0 };

/** Where the device is; an appointment also starts without. */
async function positionIfKnown() {
  // Both ways without a position give an empty object. Spread into the call in `begin`, it adds
  // nothing, and the start is sent with the `id` alone.
  if (!hasPositionService()) return {};
  try {
    const { latitude, longitude } = await readPosition(POSITION_WAIT);
    return { latitude, longitude };
  } catch {
    return {};
  }
}

export function AppointmentCard({
  appointment,
  onConclude,
}: {
  appointment: Appointment;
  onConclude: () => void;
}) {
  const { id, status, observacoes, observacoes_conclusao, tipo_compromisso } = appointment;
  return (
    <AppointmentSummary appointment={appointment}>
      {observacoes && (
        <Text size="sm" c="dimmed" mt="xs">
          {observacoes}
        </Text>
      )}
      {status === 'concluida' && observacoes_conclusao && (
        <Text size="sm" mt="xs">
          <strong>Conclusão:</strong> {observacoes_conclusao}
        </Text>
      )}
      {status === 'programada' && <PlannedActions id={id} />}
      {status === 'em_andamento' &&
        (tipo_compromisso?.questionario_id ? (
          <AnswerButton appointment={appointment} />
        ) : (
          <Button mt="sm" leftSection={<IconCheck size={18} aria-hidden />} onClick={onConclude}>
            Concluir
          </Button>
        ))}
    </AppointmentSummary>
  );
}

/**
 * A component of its own so that its hook runs only for an appointment under way that has a
 * questionnaire; hooks may not be called under a condition inside `AppointmentCard`.
 */
function AnswerButton({ appointment }: { appointment: Appointment }) {
  useAttendanceAtHand(appointment);
  return (
    <Button
      component={Link}
      to={`/lideranca/atendimento/${appointment.id}`}
      mt="sm"
      leftSection={<IconClipboardCheck size={18} aria-hidden />}
    >
      Responder Questionário
    </Button>
  );
}

export function PlannedActions({ id }: { id: string }) {
  const start = useStartCompromisso();
  const remove = useDeleteCompromisso();
  // Covers the time before the request exists: while the position is being read, `start.isPending`
  // is still false, and without this the button could be pressed twice.
  const [isLocating, setIsLocating] = useState(false);

  async function begin() {
    setIsLocating(true);
    const position = await positionIfKnown();
    // `onSettled` runs after success and failure alike, so a failed start gives the button back
    // for another try.
    start.mutate({ id, ...position }, { onSettled: () => setIsLocating(false) });
  }

  async function askToDelete() {
    const isSure = await confirmDeletion({
      title: 'Tem certeza que deseja excluir este compromisso?',
    });
    // A declined question ends here without any request.
    if (isSure) remove.mutate(id);
  }

  return (
    <Group mt="sm" gap="xs">
      <Button
        leftSection={<IconPlayerPlay size={18} aria-hidden />}
        loading={isLocating || start.isPending}
        onClick={begin}
      >
        Iniciar
      </Button>
      <ActionIcon color="red" aria-label="Excluir compromisso" onClick={askToDelete}>
        <IconTrash size={20} aria-hidden />
      </ActionIcon>
    </Group>
  );
}
