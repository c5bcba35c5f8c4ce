/*
 * Turns accepted suggestions into the columns to write for each customer, leaving out those whose
 * schedule would stay the same. It compares against the customer's normalized present schedule,
 * not the raw columns.
 */
import { agendaBaseDoCliente, normalizarFrequencia } from '@/visits/rules/schedule';
import type { RoteiroSugestao } from './localSuggestion';
import type { ClienteRoteiro } from './plan';

export type ScheduleUpdate = {
  id: string;
  columns: { frequencia_atendimento: string; quinzena_inicio: string | null };
};

/** What the chosen suggestions change in the customers' own schedules. */
export function scheduleUpdates(
  suggestions: readonly RoteiroSugestao[],
  clientes: ReadonlyMap<string, ClienteRoteiro>,
): ScheduleUpdate[] {
  return suggestions.flatMap(({ clienteId, frequenciaSugerida, visit_fortnight, visit_week }) => {
    const cliente = clientes.get(clienteId);
    if (!cliente) return [];
    const current = agendaBaseDoCliente(cliente);
    // No suggested frequency means that the present one stays; the week or fortnight may still
    // change.
    const frequencia = normalizarFrequencia(frequenciaSugerida || current.frequencia);
    let inicio: string | null = null;
    if (frequencia === 'quinzenal') inicio = visit_fortnight === 2 ? 'segunda' : 'primeira';
    // The suggested week comes first, then the customer's own, then week 1.
    if (frequencia === 'mensal') inicio = String(visit_week ?? current.visitWeek ?? 1);
    // For frequencies other than these two the start is null.
    if (frequencia === current.frequencia && inicio === current.quinzenaInicio) return [];
    return [{ id: clienteId, columns: { frequencia_atendimento: frequencia, quinzena_inicio: inicio } }];
  });
}
