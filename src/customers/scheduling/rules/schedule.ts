/**
 * When a customer is served: the words that `clientes` keeps in `dias_atendimento`, `frequencia_atendimento`
 * and `quinzena_inicio`, and what each of them means.
 */

/** `weekday` counts as `Date.getDay` does. */
export const serviceDays = [
  { code: 'seg', label: 'Seg', name: 'Segunda', weekday: 1 },
  { code: 'ter', label: 'Ter', name: 'Terça', weekday: 2 },
  { code: 'qua', label: 'Qua', name: 'Quarta', weekday: 3 },
  { code: 'qui', label: 'Qui', name: 'Quinta', weekday: 4 },
  { code: 'sex', label: 'Sex', name: 'Sexta', weekday: 5 },
  { code: 'sab', label: 'Sáb', name: 'Sábado', weekday: 6 },
  { code: 'dom', label: 'Dom', name: 'Domingo', weekday: 0 },
] as const;

export const visitFrequencies = [
  { value: 'semanal', label: 'Semanal' },
  { value: 'multisemanal', label: 'Multisemanal' },
  { value: 'quinzenal', label: 'Quinzenal' },
  { value: '21_dias', label: '21 dias' },
  { value: 'mensal', label: 'Mensal' },
] as const;

const startFortnights = [
  { value: 'primeira', label: 'Primeira quinzena (1-15)' },
  { value: 'segunda', label: 'Segunda quinzena (16-31)' },
] as const;

const startWeeks = ['1', '2', '3', '4'].map((week) => ({ value: week, label: `Semana ${week}` }));

/** The phases that a frequency can start with; none for those that come every week. */
export function startPhasesOf(frequency: string | null): readonly { value: string; label: string }[] {
  if (frequency === 'quinzenal') return startFortnights;
  return frequency === 'mensal' || frequency === '21_dias' ? startWeeks : [];
}

const cleaned = (text: string | null | undefined) => text?.trim().toLowerCase() || null;

export const normalizeFrequenciaAtendimento = cleaned;

/** Drops a phase that does not belong to the frequency, as is left behind when the frequency was changed. */
export function normalizeQuinzenaInicio(
  frequency: string | null | undefined,
  phase: string | null | undefined,
): string | null {
  const wanted = cleaned(phase);
  return startPhasesOf(cleaned(frequency)).some(({ value }) => value === wanted) ? wanted : null;
}

/** Codes that name no day are left out. */
export const weekdaysOf = (codes: readonly string[] | null | undefined): number[] =>
  (codes ?? []).flatMap((code) => serviceDays.find((day) => day.code === code.toLowerCase())?.weekday ?? []);
