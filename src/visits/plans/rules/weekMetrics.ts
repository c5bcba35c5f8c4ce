/*
 * Turns chosen customers and weekdays into the routes of a four-week plan, and measured routes
 * into figures per week. placedStops joins the selections with customers and positions,
 * daysToMeasure makes one waypoint list per week and day out of them, and weekMetrics takes those
 * same days back once the caller has added the travel.
 */
import { type Position, positionOf } from '@/shared/geo';
import { roundTo } from '@/shared/numbers';
import {
  clienteVisitaNaSemana,
  type DiaRoteiro,
  diasRoteiro,
  type SemanaDoPlano,
} from '@/visits/rules/schedule';
import type { ClienteRoteiro } from './plan';
import type { SelecaoDiasCliente } from './selections';

export type PlanWeek = Exclude<SemanaDoPlano, 0>;
export const planWeeks: readonly PlanWeek[] = [1, 2, 3, 4];

export type Waypoint = Position & { id: string };
/** The travel of one day; null where the service gave no answer. */
export type Travel = { km: number; minutes: number } | null;

export type DayToMeasure = { week: PlanWeek; dia: DiaRoteiro; clientes: number; waypoints: Waypoint[] };

/** Whoever is in the plan and has a position. */
export const placedStops = (
  selections: readonly SelecaoDiasCliente[],
  clientes: ReadonlyMap<string, ClienteRoteiro>,
) =>
  selections.flatMap(({ clienteId, dias }) => {
    const cliente = clientes.get(clienteId);
    const position = cliente && positionOf(cliente);
    // An id that isn't in the map and a customer without a position both end here as an empty
    // list, so later steps can rely on a position.
    return position ? [{ cliente, dias, position }] : [];
  });

/** The routes of the four weeks, each from the base and back to it where there is one. */
export function daysToMeasure(stops: ReturnType<typeof placedStops>, base: Position | null): DayToMeasure[] {
  return planWeeks.flatMap((week) =>
    diasRoteiro.flatMap(({ value: dia }) => {
      const visited = stops.filter(
        ({ cliente, dias }) => dias.includes(dia) && clienteVisitaNaSemana(cliente, week),
      );
      // A day without visits gives no entry and so no row. A week without any day sums to 0 and
      // still counts as whole, since every is true on an empty list.
      if (visited.length === 0) return [];
      const waypoints = visited.map(({ cliente, position }) => ({ id: cliente.id, ...position }));
      // The base joins the waypoints but not the count: three customers with a base give five
      // waypoints and clientes 3, so it adds no visit time.
      if (base) {
        waypoints.unshift({ id: '__start__', ...base });
        waypoints.push({ id: '__end__', ...base });
      }
      return [{ week, dia, clientes: visited.length, waypoints }];
    }),
  );
}

export type RoteiroDiaMetricas = {
  dia: string;
  clientes: number;
  km: number;
  minutos: number;
  minViagem: number;
  minAtendimento: number;
  isMeasured: boolean;
};
export type RoteiroSemanaMetricas = {
  days: RoteiroDiaMetricas[];
  totalKm: number;
  totalMin: number;
  /** False where the travel of a day is not known: its sums are then too low to be kept. */
  isWhole: boolean;
};

export function weekMetrics(
  days: readonly (DayToMeasure & { travel: Travel })[],
  visitMinutes: number,
): RoteiroSemanaMetricas[] {
  return planWeeks.map((week) => {
    const ofWeek = days.filter((day) => day.week === week);
    const rows = ofWeek.map(({ dia, clientes, travel }): RoteiroDiaMetricas => {
      // Unknown travel counts as 0, and isMeasured tells it from a real 0. With 42.6 minutes of
      // travel, 5 customers and 30 minutes a visit, minViagem is 43, minAtendimento 150 and
      // minutos 193.
      const minViagem = Math.round(travel?.minutes ?? 0);
      const minAtendimento = clientes * visitMinutes;
      return {
        dia: diasRoteiro.find(({ value }) => value === dia)?.label ?? dia,
        clientes,
        km: roundTo(travel?.km ?? 0, 1),
        minutos: minViagem + minAtendimento,
        minViagem,
        minAtendimento,
        isMeasured: travel !== null,
      };
    });
    // Distances are summed before rounding, so two days of 1.04 km show 1 each but total 2.1.
    // Minutes are summed from the rounded rows.
    return {
      days: rows,
      totalKm: roundTo(
        ofWeek.reduce((sum, { travel }) => sum + (travel?.km ?? 0), 0),
        1,
      ),
      totalMin: Math.round(rows.reduce((sum, { minutos }) => sum + minutos, 0)),
      isWhole: rows.every(({ isMeasured }) => isMeasured),
    };
  });
}

/** 125 → "02:05" */
export const hoursAndMinutes = (minutes: number) =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');
