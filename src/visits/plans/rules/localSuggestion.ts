/*
 * Turns a list of customers into one suggested weekday and frequency each, with a summary for the
 * screen. Customers are first grouped into days by place; then each day's group is spread over the
 * weeks within the day's capacity, and the loads that result go into both the reasons and the
 * summary. Nothing is stored here: the caller gets plain data and decides what to apply.
 */
import type { Position } from '@/shared/geo';
import { type DiaRoteiro, diasRoteiro } from '@/visits/rules/schedule';
import { agruparClientesPorDia, dayCapacity, type WorkingDay } from './visitDays';
import { atribuirFrequenciasSemanais, cargaSemanal, type Slot, slotLabel } from './weekSlots';

/** When a customer could be visited, and why. */
export type RoteiroSugestao = {
  clienteId: string;
  /**
   * Holds exactly one day as built here.
   */
  dias: DiaRoteiro[];
  /**
   * Null for a weekly slot, as is the fortnight below.
   */
  visit_week: number | null;
  visit_fortnight: number | null;
  /** Only where it differs from the customer's present one. */
  frequenciaSugerida: string | null;
  /**
   * A sentence for the screen, in Portuguese, with the loads of the whole day and not of this
   * customer alone.
   */
  motivo: string;
};

export type SuggestionResult = { suggestions: RoteiroSugestao[]; summary: string };

export type ClienteParaSugestao = {
  id: string;
  status: string | null;
  frequencia_atendimento: string | null;
  latitude: number | null;
  longitude: number | null;
  cidade: string | null;
};

export type SuggestionOptions = WorkingDay & { incluirSabado: boolean };

type Planned = Slot & { entry: Position & { cliente: ClienteParaSugestao; frequencia: string } };

function suggestionOf(slot: Planned, day: (typeof diasRoteiro)[number], cities: string, loads: string) {
  const { cliente, frequencia } = slot.entry;
  // A customer without a frequency was entered as "semanal", so a weekly slot is no change for
  // him.
  const isNew = slot.frequencia !== frequencia;
  const warning = isNew ? ` ⚠️ frequência sugerida: ${slot.frequencia} (era ${frequencia})` : '';
  return {
    clienteId: cliente.id,
    dias: [day.value],
    visit_week: slot.visitWeek,
    visit_fortnight: slot.visitFortnight,
    frequenciaSugerida: isNew ? slot.frequencia : null,
    motivo: `${day.label} [${slotLabel(slot)}] – ${cities || 'N/A'}${warning}. Semanas ${loads}`,
  };
}

function countsOf(slots: readonly Slot[], loads: readonly number[]): string {
  const count = (wanted: Slot['frequencia']) =>
    slots.filter(({ frequencia }) => frequencia === wanted).length;
  const [fortnightly, monthly] = [count('quinzenal'), count('mensal')];
  // When all are weekly, every week is alike and the day's line needs no breakdown; an empty day
  // ends here too.
  if (fortnightly + monthly === 0) return '';
  const more = (fortnightly ? ` + ${fortnightly}Q` : '') + (monthly ? ` + ${monthly}M` : '');
  // With 17 weekly and 2 fortnightly customers this reads " (17S + 2Q | 18/18/18/18 | pico
  // 18/sem)".
  return ` (${count('semanal')}S${more} | ${loads.join('/')} | pico ${Math.max(...loads)}/sem)`;
}

/** A weekday and a frequency for every customer, so that no week of any day holds more than a day's work. */
export function sugerirRoteirizacaoLocal(
  clientes: readonly ClienteParaSugestao[],
  options: SuggestionOptions,
  random: () => number = Math.random,
): SuggestionResult {
  // Five days, or six with Saturday; their number decides how many groups are made.
  const days = diasRoteiro.filter(({ value }) => options.incluirSabado || value !== 'sabado');
  const capacity = dayCapacity(options);
  const entries = clientes
    .filter(({ status }) => status !== 'inativo')
    .map((cliente) => ({
      cliente,
      frequencia: cliente.frequencia_atendimento || 'semanal',
      latitude: cliente.latitude ?? 0,
      longitude: cliente.longitude ?? 0,
    }));
  // The groups come back in the order of the days and as many as there are days, so the index
  // joins the two.
  const groups = agruparClientesPorDia(entries, days.length, options, random);

  const lines: string[] = [];
  // Each pass also adds its line to the summary, so the summary can be put together only
  // afterwards.
  const suggestions = days.flatMap((day, index) => {
    const group = groups[index] ?? [];
    // Empty city names fall away, and each name appears once, in the order of the route.
    const cities = [...new Set(group.flatMap(({ cliente }) => cliente.cidade || []))].join(', ');
    const slots = atribuirFrequenciasSemanais(group, capacity);
    const loads = cargaSemanal(slots);
    lines.push(`${day.label}: ${group.length} clientes${countsOf(slots, loads)} (${cities || '-'})`);
    return slots.map((slot) => suggestionOf(slot, day, cities, loads.join('/')));
  });
  const summary = [
    `Algoritmo distribuiu ${suggestions.length} clientes em ${days.length} dias.`,
    `Capacidade: ${capacity} visitas/dia.`,
    ...lines,
  ].join('\n');
  return { suggestions, summary };
}
