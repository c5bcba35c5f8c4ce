/*
 * Holds the shapes and plain rules of the agenda: what an appointment looks like with its joined
 * rows, how its status and hours are shown, how months are cut into weeks, and what a draft still
 * lacks. Nothing here reads or writes data. Months travel as "2026-03" and days as keys that sort
 * like dates.
 */
import type { Row } from '@/backend/types';
import { addDays, type DayKey, dateOfDay, dayKeyOf } from '@/shared/dates';

export type AppointmentType = Row<'tipos_compromisso'>;

/**
 * A row with its three joined records. Any of them may be null, so callers have to check before
 * reading a name or a colour.
 */
export type Appointment = Row<'agenda_supervisor'> & {
  vendedor: { id: string; nome: string; codigo: string } | null;
  cliente: {
    id: string;
    razao_social: string | null;
    nome_fantasia: string | null;
    codigo: string | null;
    endereco: string | null;
    numero: string | null;
    bairro: string | null;
    cidade: string | null;
    uf: string | null;
  } | null;
  tipo_compromisso: Pick<
    AppointmentType,
    'id' | 'codigo' | 'descricao' | 'cor' | 'requer_vendedor' | 'requer_cliente' | 'questionario_id'
  > | null;
};

export const DEFAULT_COLOR = '#3b82f6';

/**
 * The keys are the values stored in the status column. Looking up another value gives undefined,
 * although the type doesn't say so.
 */
export const appointmentStatuses: Record<string, { label: string; tone: string }> = {
  programada: { label: 'Programada', tone: 'neutral' },
  em_andamento: { label: 'Em Andamento', tone: 'info' },
  concluida: { label: 'Concluída', tone: 'success' },
  cancelada: { label: 'Cancelada', tone: 'danger' },
};

/**
 * "08:30:00" becomes "08:30", and null becomes an empty string.
 */
export const hourOf = (time: string | null) => time?.slice(0, 5) ?? '';

/** "2026-03" → the first and the last day. */
export function boundsOfMonth(month: string): { from: DayKey; to: DayKey } {
  const first = dateOfDay(`${month}-01`);
  // Day 0 of the following month is the last day of this one: "2026-02" ends on 2026-02-28.
  return {
    from: dayKeyOf(first),
    to: dayKeyOf(new Date(first.getFullYear(), first.getMonth() + 1, 0)),
  };
}

export const monthBeside = (month: string, step: number) => {
  // Counting from the first avoids skipping a short month, and Date carries over the year:
  // "2026-12" with step 1 gives "2027-01".
  const first = dateOfDay(`${month}-01`);
  return dayKeyOf(new Date(first.getFullYear(), first.getMonth() + step, 1)).slice(0, 7);
};

/** Whole weeks from Sunday to Saturday around the month. */
export function weeksOfMonth(month: string): DayKey[][] {
  const { from, to } = boundsOfMonth(month);
  const weeks: DayKey[][] = [];
  // April 2026 begins on a Wednesday, so three days are taken off and the first week starts on
  // March 29. The last one starts on April 26, since May 3 lies past the end.
  for (let sunday = addDays(from, -dateOfDay(from).getDay()); sunday <= to; sunday = addDays(sunday, 7)) {
    weeks.push(Array.from({ length: 7 }, (_, day) => addDays(sunday, day)));
  }
  return weeks;
}

export type AppointmentDraft = {
  type: AppointmentType | null;
  sellerId: string | null;
  customerId: string | null;
};

/** What still keeps the appointment from being made; null when all is there. */
export function appointmentFault({ type, sellerId, customerId }: AppointmentDraft): string | null {
  // The type comes first because the other two checks read its flags.
  if (!type) return 'Selecione o tipo de compromisso';
  if (type.requer_vendedor && !sellerId) return 'Este tipo de compromisso requer um vendedor';
  if (type.requer_cliente && !customerId) return 'Este tipo de compromisso requer um cliente';
  return null;
}
