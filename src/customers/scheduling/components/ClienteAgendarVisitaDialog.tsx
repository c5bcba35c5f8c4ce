/*
 * Lets the user plan one visit for a customer on a calendar. The customer's service days or,
 * failing those, the nearest planned visit yield a proposed day, and a day picked by hand goes
 * before it. Submitting hands that day to useCreateRoteiroVisita; the dialog closes and tells its
 * caller once the write is done.
 */
import { Alert, Badge, Group, Skeleton, Text } from '@mantine/core';
import { DatePicker } from '@mantine/dates';
import { IconCalendarCheck } from '@tabler/icons-react';
import { useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useCreateRoteiroVisita } from '@/customers/scheduling/data/scheduleVisit';
import { weekdaysOf } from '@/customers/scheduling/rules/schedule';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { type DayKey, dateOfDay, formatLongDay, todayKey } from '@/shared/dates';
import { formatKm } from '@/shared/geo';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { useClienteSchedule, useNearestVisit } from '../data/visitProposal';
import { nextServiceDay } from '../rules/visitProposal';
import styles from './scheduling.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clienteId: string;
  clienteNome?: string;
  onSuccess?: () => void;
};

/** One visit on a day of the user's choice, beginning with the day that suits best. */
export function ClienteAgendarVisitaDialog({ open, onOpenChange, clienteId, clienteNome, onSuccess }: Props) {
  const [picked, setPicked] = useState<DayKey | null>(null);
  const [newVisitId, setNewVisitId] = useState('');
  const { data: cliente, isFetching: isReadingCliente } = useClienteSchedule(clienteId, open);
  const nearest = useNearestVisit(cliente, open);
  const create = useCreateRoteiroVisita();
  // Each opening starts without the former pick and with a fresh id. The id is not made in submit,
  // because a second attempt within the same opening has to send the same one.
  useOnOpen(open, () => {
    setPicked(null);
    setNewVisitId(newId());
  });

  const days = cliente?.dias_atendimento ?? [];
  const weekdays = weekdaysOf(days);
  const serviceDay = nextServiceDay(days);
  // Service days win over the neighbour's visit. With neither there is no suggestion, and the user
  // must pick a day.
  const proposed = serviceDay ?? nearest.data?.data_programada ?? null;
  // Worked out on each render instead of being copied into state, so a proposal that arrives late
  // shows up by itself and never overwrites a pick.
  const day = picked ?? proposed;
  // Skeletons stand in only while there is no customer to show; reading a known one again in the
  // background leaves the calendar in place.
  const isReading = (isReadingCliente && !cliente) || nearest.isLoading;
  const close = () => onOpenChange(false);

  function submit() {
    // Without a day nothing is written and the dialog stays open.
    if (!day) return notice.error('Selecione uma data para a visita');
    const visit = {
      id: newVisitId,
      cliente_id: clienteId,
      cliente_codigo: cliente?.codigo,
      data_programada: day,
    };
    // A visit that is merely queued on the device resolves too, so the dialog also closes without
    // a network.
    return closeWhenDone(create.mutateAsync(visit), () => {
      close();
      onSuccess?.();
    });
  }

  // The calendar is keyed by the proposed day because defaultDate counts only when it mounts:
  // without the key, a proposal in another month would be selected but out of sight. Service days
  // are merely marked; other days from today on can be picked as well.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Agendar Visita"
      submitLabel={create.isPending ? 'Agendando...' : 'Agendar Visita'}
      onSubmit={submit}
      changed={false}
      size="sm"
    >
      <div className={styles.who}>
        <strong>{clienteNome || customerNameOf(cliente)}</strong>
        {cliente?.codigo && <p>Cód: {cliente.codigo}</p>}
      </div>
      {isReading ? (
        <>
          <Skeleton height={60} />
          <Skeleton height={280} />
        </>
      ) : (
        <>
          {proposed && (
            <Alert icon={<IconCalendarCheck size={20} aria-hidden />} title="Data Sugerida" p="sm">
              {serviceDay ? (
                `Baseada nos dias de atendimento do cliente: ${days.join(', ')}`
              ) : (
                <>
                  Mesma data de visita do cliente mais próximo: {nearest.data?.cliente?.razao_social}
                  {nearest.data && nearest.data.distancia > 0 && ` (${formatKm(nearest.data.distancia)})`}
                </>
              )}
            </Alert>
          )}
          {days.length > 0 && (
            <Group gap="xs">
              <Text size="sm">Dias de atendimento:</Text>
              {days.map((code) => (
                <Badge key={code}>{code}</Badge>
              ))}
            </Group>
          )}
          <div className={styles.calendar}>
            <DatePicker
              key={proposed}
              size="md"
              value={day}
              defaultDate={day ?? undefined}
              minDate={todayKey()}
              onChange={setPicked}
              getDayProps={(date) =>
                weekdays.includes(dateOfDay(date).getDay()) ? { 'data-service-day': true } : {}
              }
            />
          </div>
          {day && (
            <Text ta="center">
              Visita para: <strong>{formatLongDay(day)}</strong>
            </Text>
          )}
        </>
      )}
    </FormDialog>
  );
}
