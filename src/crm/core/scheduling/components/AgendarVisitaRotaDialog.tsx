/*
 * Proposes a day for visiting a lead and, once confirmed, puts the visit on the route. Opening the
 * dialog starts a search for the planned visit nearest to the lead's customer, and that visit's
 * day fills the date field until the user picks another. Submitting hands the day, together with
 * the login found by the search, to `useScheduleRouteVisit`. The form can be sent only when the
 * search has found a visit and a day is set.
 */
import { Alert, Text } from '@mantine/core';
import { IconAlertTriangle, IconCalendarPlus, IconMapPin } from '@tabler/icons-react';
import { useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { type DayKey, dateOfDay, formatDate, formatLongDay } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';
import { capitalize } from '@/shared/text';
import { useNearestRouteVisit, useScheduleRouteVisit, type VisitLead } from '../data/routeVisit';

/**
 * Capitalizes each word except "de", so that "10 de março" becomes "10 de Março".
 */
const inCapitals = (day: DayKey) =>
  formatLongDay(dateOfDay(day))
    .split(' ')
    .map((word) => (word === 'de' ? word : capitalize(word)))
    .join(' ');

/** Puts a visit on the route on the day when somebody is nearby anyway. */
export function AgendarVisitaRotaDialog({
  open,
  onOpenChange,
  lead,
}: DialogState & { lead: VisitLead | null }) {
  /** Null while the proposed day stands; empty once the user has cleared it. */
  const [picked, setPicked] = useState<DayKey | '' | null>(null);
  // One id serves a whole opening: it keys the search and becomes the id of the new visit.
  // Submitting again after a failure therefore names the same visit instead of a second one. A day
  // picked in an earlier opening is dropped here.
  const visitId = useOnOpen(open, () => setPicked(null));
  // While the dialog is closed the lead is passed as null, which keeps the search from running.
  const nearest = useNearestRouteVisit(open ? lead : null, visitId);
  const schedule = useScheduleRouteVisit();
  // `??` and not `||`: a cleared field holds an empty text, which has to stay empty. With `||` the
  // proposed day would come straight back and the field could not be cleared.
  const day = picked ?? nearest.data?.data_programada ?? '';
  const close = () => onOpenChange(false);

  function submit() {
    // The same conditions as the disabled button, plus the lead; they also narrow the types for
    // the call below.
    if (!lead || !nearest.data || !day) return;
    // The login comes from the search and not from the lead, so the visit joins the very route on
    // which the neighbouring one was found.
    return closeWhenDone(schedule.mutateAsync({ id: visitId, lead, login: nearest.data.login, day }), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={
        <span className={parts.line}>
          <IconCalendarPlus size={21} aria-hidden />
          Agendar Visita na Rota
        </span>
      }
      submitLabel="Agendar Visita"
      submitDisabled={!nearest.data || !day}
      onSubmit={submit}
      changed={false}
    >
      <Text fw={600}>{lead?.cliente?.razao_social || 'Lead'}</Text>
      <QueryState query={nearest} loading={<PageSpinner label="Buscando visita mais próxima..." />}>
        {(visit) =>
          visit ? (
            <>
              <Alert icon={<IconMapPin size={20} aria-hidden />} title="Cliente mais próximo na rota">
                <Text fw={600} mb={6}>
                  {customerNameOf(visit.cliente)}
                </Text>
                <span className={parts.toolbar}>
                  <StatusPill tone="info" label={formatDate(visit.data_programada)} />
                  <StatusPill tone="neutral" label={`~${formatNumber(visit.distancia, 1)} km`} />
                </span>
              </Alert>
              <DateField
                label="Data da visita"
                value={day || null}
                onChange={(value) => setPicked(value ?? '')}
                clearable
              />
              {day && <Text ta="center">{inCapitals(day)}</Text>}
              <Text c="dimmed" size="sm">
                A visita será adicionada ao final do roteiro do dia selecionado e uma atividade será
                registrada no CRM.
              </Text>
            </>
          ) : (
            <Alert color="yellow" icon={<IconAlertTriangle size={20} aria-hidden />}>
              Não foi possível encontrar visitas programadas para o vendedor, ou o cliente não possui
              coordenadas cadastradas.
            </Alert>
          )
        }
      </QueryState>
    </FormDialog>
  );
}
