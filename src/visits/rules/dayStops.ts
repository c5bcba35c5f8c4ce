import type { Position } from '@/shared/geo';
import { type Agenda, codigoDoDia, matchesFrequenciaHoje } from './schedule';
import { placeOf, type VisitaRoteiro } from './visita';

/** A customer to be visited today; without a visit yet where `visitId` is null. */
export type DayStop = { clienteId: string; visitId: string | null; place: Position | null };

type Customer = Agenda & {
  id: string;
  status: string | null;
  dias_atendimento: string[] | null;
  place: Position | null;
};

const openStates = ['programada', 'em_andamento'];

/** The visits still open today, then each customer who is due and hasn't been visited: nobody is visited twice. */
export function dayStops(
  visits: readonly VisitaRoteiro[],
  customers: readonly Customer[],
  now: Date,
): DayStop[] {
  const hasVisit = new Set(visits.map(({ cliente_id }) => cliente_id));
  const today = codigoDoDia(now);
  const due = customers.filter(
    (customer) =>
      customer.status === 'ativo' &&
      customer.dias_atendimento?.includes(today) &&
      !hasVisit.has(customer.id) &&
      matchesFrequenciaHoje(customer.frequencia_atendimento, customer.quinzena_inicio, now),
  );
  return [
    ...visits
      .filter(({ status }) => openStates.includes(status))
      .map((visit) => ({ clienteId: visit.cliente_id, visitId: visit.id, place: placeOf(visit) })),
    ...due.map(({ id, place }) => ({ clienteId: id, visitId: null, place })),
  ];
}
