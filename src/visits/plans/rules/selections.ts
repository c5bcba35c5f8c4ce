import {
  clienteVisitaNaSemana,
  codigosParaDiasRoteiro,
  type DiaRoteiro,
  diaRoteiroParaCodigo,
  diasRoteiro,
  type SemanaDoPlano,
} from '@/visits/rules/schedule';
import type { ClienteRoteiro } from './plan';

/** The weekdays ticked for a customer. The order of the list is that of the plan's stops. */
export type SelecaoDiasCliente = { clienteId: string; dias: DiaRoteiro[] };
type Selections = readonly SelecaoDiasCliente[];

export const isPlanDay = (day: string | null | undefined): day is DiaRoteiro =>
  diasRoteiro.some(({ value }) => value === day);

export function selectionsOfItems(
  items: readonly { cliente_id: string; dia_semana: string | null }[],
): SelecaoDiasCliente[] {
  const days = new Map<string, Set<DiaRoteiro>>();
  for (const { cliente_id, dia_semana } of items) {
    if (!days.has(cliente_id)) days.set(cliente_id, new Set());
    if (isPlanDay(dia_semana)) days.get(cliente_id)?.add(dia_semana);
  }
  return [...days].map(([clienteId, dias]) => ({ clienteId, dias: [...dias] }));
}

/** A new plan begins with the days on which the customers are served already. */
export const selectionsOfClientes = (clientes: readonly ClienteRoteiro[]): SelecaoDiasCliente[] =>
  clientes.map(({ id, dias_atendimento }) => ({
    clienteId: id,
    dias: codigosParaDiasRoteiro(dias_atendimento),
  }));

/** Whoever is changed moves to the end; without a day left he leaves the plan. */
export function toggleDays(
  selections: Selections,
  clienteId: string,
  toggled: readonly DiaRoteiro[],
): SelecaoDiasCliente[] {
  let dias = selections.find((entry) => entry.clienteId === clienteId)?.dias ?? [];
  for (const day of toggled) dias = dias.includes(day) ? dias.filter((one) => one !== day) : [...dias, day];
  const others = selections.filter((entry) => entry.clienteId !== clienteId);
  return dias.length > 0 ? [...others, { clienteId, dias }] : others;
}

export function setOneDay(
  selections: Selections,
  clienteIds: readonly string[],
  day: DiaRoteiro,
): SelecaoDiasCliente[] {
  const waiting = new Set(clienteIds);
  const changed = selections.map((entry) =>
    waiting.delete(entry.clienteId) ? { ...entry, dias: [day] } : entry,
  );
  return [...changed, ...[...waiting].map((clienteId) => ({ clienteId, dias: [day] }))];
}

export function removeDays(selections: Selections, clienteIds: readonly string[]): SelecaoDiasCliente[] {
  const gone = new Set(clienteIds);
  return selections.filter(({ clienteId }) => !gone.has(clienteId));
}

export const daysByCliente = (selections: Selections): ReadonlyMap<string, readonly DiaRoteiro[]> =>
  // The first of two entries for one customer counts.
  new Map(selections.toReversed().map(({ clienteId, dias }) => [clienteId, dias]));

/** How many customers are visited in this week of the plan, altogether and on each day. */
export function countVisits(
  selections: Selections,
  clientes: ReadonlyMap<string, ClienteRoteiro>,
  week: SemanaDoPlano,
) {
  const counted = selections.filter(({ clienteId, dias }) => {
    const cliente = clientes.get(clienteId);
    return dias.length > 0 && (!cliente || clienteVisitaNaSemana(cliente, week));
  });
  const days = diasRoteiro.map(({ value, short }) => ({
    value,
    label: short,
    count: counted.filter(({ dias }) => dias.includes(value)).length,
  }));
  return { total: counted.length, days: days.filter(({ count }) => count > 0) };
}

export const itemsToSave = (selections: Selections) =>
  selections.flatMap(({ clienteId, dias }) =>
    dias.map((dia_semana) => ({ cliente_id: clienteId, dia_semana })),
  );

type Stops = ReturnType<typeof itemsToSave>;

/** A line for each customer, whose days read as on the screen: they are one decision. */
export const customerLines = (stops: Stops) =>
  selectionsOfItems(stops).map(({ clienteId, dias }) => ({
    clienteId,
    dias: diasRoteiro.flatMap(({ value, label }) => (dias.includes(value) ? label : [])).join(', '),
  }));

export const stopsOfLines = (lines: ReturnType<typeof customerLines>): Stops =>
  itemsToSave(
    lines.map(({ clienteId, dias }) => ({
      clienteId,
      dias: diasRoteiro.flatMap(({ value, label }) => (dias.split(', ').includes(label) ? value : [])),
    })),
  );

/** The customers whose days differ from those in the stored stops. */
export function changedSelections(
  stored: readonly { cliente_id: string; dia_semana: DiaRoteiro }[],
  selections: Selections,
): Selections {
  const before = daysByCliente(selectionsOfItems(stored));
  return selections.filter(({ clienteId, dias }) => {
    const known = before.get(clienteId) ?? [];
    return known.length !== dias.length || dias.some((day) => !known.includes(day));
  });
}

/**
 * The service days that the plan changes. Days that no plan knows, such as Sunday, stay with the customer, and who
 * was taken out of the plan keeps his.
 */
export function serviceDaysToSave(selections: Selections, clientes: readonly ClienteRoteiro[]) {
  const planned = daysByCliente(selections);
  return clientes.flatMap(({ id, dias_atendimento }) => {
    const dias = planned.get(id);
    if (!dias) return [];
    const stored = dias_atendimento ?? [];
    const others = stored.filter((code) => codigosParaDiasRoteiro([code]).length === 0);
    const codes = [...dias.map((day): string => diaRoteiroParaCodigo[day]), ...others];
    const isSame = codes.length === stored.length && codes.every((code) => stored.includes(code));
    return isSame ? [] : [{ cliente_id: id, dias_atendimento: codes }];
  });
}
