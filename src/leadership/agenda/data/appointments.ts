/*
 * Reads a leader's appointments and moves them through their states: planned, under way,
 * concluded. The reads share one column list and return the joined Appointment shape. The writes
 * that start, keep, conclude or delete name the status they expect in the filter itself, so the
 * database decides whether the step is still allowed and not a copy on the screen that may be old.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import {
  useQuestionarioCompleto,
  useRespostasQuestionario,
} from '@/leadership/questionnaires/data/questionnaires';
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import type { Appointment, AppointmentType } from '../rules/appointment';

/**
 * The seller is joined through the foreign key named here. The result is cast to Appointment by
 * hand, so the compiler won't notice when this list and that type drift apart; change them
 * together.
 */
const COLUMNS =
  '*, vendedor:vendedores!agenda_supervisor_vendedor_id_fkey (id, nome, codigo), cliente:clientes (id, razao_social, nome_fantasia, codigo, endereco, numero, bairro, cidade, uf), tipo_compromisso:tipos_compromisso (id, codigo, descricao, cor, requer_vendedor, requer_cliente, questionario_id)';
/**
 * The four tables that COLUMNS draws from. A join added there needs its table here as well.
 */
const READS = ['agenda_supervisor', 'vendedores', 'clientes', 'tipos_compromisso'] as const;

/** Those that new appointments may have. */
export const useTiposCompromisso = () =>
  useQuery({
    queryKey: ['tipos-compromisso'],
    reads: ['tipos_compromisso'],
    queryFn: async (): Promise<AppointmentType[]> =>
      dataOrThrow(
        await supabase.from('tipos_compromisso').select('*').eq('ativo', true).order('descricao').order('id'),
      ),
  });

/**
 * Both ends are included, so a single day is asked for with from and to equal.
 */
async function fetchAppointments(leaderId: VendedorId, from: DayKey, to: DayKey): Promise<Appointment[]> {
  const rows = await supabase
    .from('agenda_supervisor')
    .select(COLUMNS)
    .eq('supervisor_id', leaderId)
    .gte('data_programada', from)
    .lte('data_programada', to)
    .order('data_programada')
    .order('hora_inicio')
    .order('id');
  return dataOrThrow(rows) as unknown as Appointment[];
}

export const useAgendaSupervisor = (leaderId: VendedorId | null, from: DayKey, to: DayKey) =>
  useQuery({
    queryKey: ['agenda-supervisor', leaderId, from, to],
    reads: READS,
    // The assertion holds because the query is disabled while leaderId is null.
    queryFn: () => fetchAppointments(leaderId!, from, to),
    enabled: leaderId !== null,
  });

export const useAgendaDia = (leaderId: VendedorId | null, day: DayKey) =>
  useQuery({
    queryKey: ['agenda-dia', leaderId, day],
    reads: READS,
    // Same rows as a one-day range above, but kept under a key of its own.
    queryFn: () => fetchAppointments(leaderId!, day, day),
    enabled: leaderId !== null,
  });

export const useCompromisso = (id: string) =>
  useQuery({
    queryKey: ['compromisso-atendimento', id],
    reads: READS,
    // With maybeSingle a missing appointment is null and not an error, which lets the screen tell
    // "not found" from a failed read.
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('agenda_supervisor').select(COLUMNS).eq('id', id).maybeSingle(),
      ) as unknown as Appointment | null,
  });

/** All that answering needs, read as soon as an appointment has begun: at the customer's there may be no signal. */
export function useAttendanceAtHand({ id, tipo_compromisso }: Appointment) {
  // The results are dropped on purpose: calling the hooks is enough to put the data in the cache
  // under the keys that the attendance screen reads later.
  useCompromisso(id);
  useQuestionarioCompleto(tipo_compromisso?.questionario_id);
  useRespostasQuestionario(id);
}

const changes = ['agenda_supervisor'] as const;

export const useCreateCompromisso = () =>
  useWrite({
    // The type insists on an id, so the caller has to choose it before the write.
    write: (row: Insert<'agenda_supervisor'> & { id: string }) => insertRow('agenda_supervisor', row),
    success: 'Compromisso criado com sucesso!',
    failure: 'Erro ao criar compromisso',
    changes,
  });

/**
 * Told when the status filter no longer matches. If two devices start the same planned
 * appointment, the first update finds one row and the second finds none, while one is expected.
 */
const MOVED_ON = 'Este compromisso já mudou de situação.';

/** Another device may have gone further: what was concluded never starts again. */
const changeWhile = (status: string, id: string, columns: Update<'agenda_supervisor'>) =>
  changeRows(
    supabase.from('agenda_supervisor').update(columns).eq('id', id).eq('status', status).select('id'),
    1,
    MOVED_ON,
  );

/**
 * The position is optional; when it is left out, the update doesn't touch the location columns.
 */
type Start = { id: string; latitude?: number; longitude?: number };

export const useStartCompromisso = () =>
  useWrite({
    // Status, time and position go in a single update, so a started appointment can't be left
    // without its starting time. The time comes from the device's clock and is written in UTC.
    write: ({ id, ...position }: Start) =>
      changeWhile('programada', id, {
        status: 'em_andamento',
        iniciado_em: new Date().toISOString(),
        ...position,
      }),
    success: 'Compromisso iniciado!',
    failure: 'Erro ao iniciar compromisso',
    changes,
  });

/**
 * Leaving a column out keeps what is stored, while null clears it.
 */
type Conclusion = { id: string; observacoes_conclusao?: string | null; assinatura_url?: string | null };

/** With a draft of the answers, and told with them. */
export const useKeepConclusion = () =>
  useWrite({
    // Writes notes and signature but leaves the status alone, so the attendance stays open. The id
    // is split off because it picks the row and is no column to change.
    write: ({ id, ...columns }: Conclusion) => changeWhile('em_andamento', id, columns),
    failure: null,
    changes,
  });

/** Told by the screen: an appointment with a questionnaire saves more than this. */
export const useCompleteCompromisso = () =>
  useWrite({
    // The conclusion and the change of status are one update: either both are stored or neither
    // is.
    write: ({ id, ...columns }: Conclusion) =>
      changeWhile('em_andamento', id, {
        status: 'concluida',
        concluido_em: new Date().toISOString(),
        ...columns,
      }),
    failure: null,
    changes,
  });

export const useDeleteCompromisso = () =>
  useWrite({
    // Once started, an appointment no longer matches this filter and stays.
    write: (id: string) =>
      changeRows(
        supabase.from('agenda_supervisor').delete().eq('id', id).eq('status', 'programada').select('id'),
        1,
        MOVED_ON,
      ),
    success: 'Compromisso excluído',
    failure: 'Erro ao excluir compromisso',
    changes,
  });
