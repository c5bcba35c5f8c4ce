/*
 * Builds the questionnaire report: it loads the concluded appointments that match the filters,
 * then their questionnaires and answers, and joins the three in memory into one item per
 * appointment. Scoring and texts are left to the report rules. An admin sees the appointments of
 * all leaders, a leader only their own, and the seller list for the filter follows the same split.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import type { DayKey } from '@/shared/dates';
import { groupBy } from '@/shared/groupBy';
import type { VendedorId } from '@/shared/ids';
import type { Question, ScoreBand } from '../rules/questionnaire';
import { type ReportAppointment, type ReportQuestionnaire, reportItemOf } from '../rules/report';
import { fetchTeamSellers, type TeamSeller } from './ownTeam';
import { inOrder, type StoredAnswer } from './questionnaires';

/** An empty text is no bound: the address tells it apart from the usual one. */
export type ReportFilters = {
  from: DayKey | '';
  to: DayKey | '';
  /**
   * Null here and in `typeId` sets no restriction.
   */
  sellerId: VendedorId | null;
  typeId: string | null;
};

/**
 * `!inner` matters for the filter on `questionario_id`: with a plain join, an appointment whose
 * type has no questionnaire would still come back, just without its type. The constraint name
 * after `vendedores` says which relation to follow.
 */
const COLUMNS =
  'id, data_programada, iniciado_em, concluido_em, observacoes, observacoes_conclusao, vendedor:vendedores!agenda_supervisor_vendedor_id_fkey (id, nome, codigo), cliente:clientes (id, razao_social, nome_fantasia, codigo), tipo_compromisso:tipos_compromisso!inner (id, codigo, descricao, cor, questionario_id)';

/** `leaderId` null: those of all leaders. */
const fetchConcluded = (leaderId: VendedorId | null, { from, to, sellerId, typeId }: ReportFilters) =>
  fetchAllPages((first, last) => {
    // Built anew for every page, as each page needs its own range on the same filters.
    let rows = supabase
      .from('agenda_supervisor')
      .select(COLUMNS)
      .eq('status', 'concluida')
      .not('tipo_compromisso.questionario_id', 'is', null);
    if (leaderId) rows = rows.eq('supervisor_id', leaderId);
    // Both bounds are inclusive: from 2024-03-01 to 2024-03-31 covers the first and the last day.
    if (from) rows = rows.gte('data_programada', from);
    if (to) rows = rows.lte('data_programada', to);
    if (sellerId) rows = rows.eq('vendedor_id', sellerId);
    if (typeId) rows = rows.eq('tipo_compromisso_id', typeId);
    // Many appointments can share a date, so `id` makes the order complete. Without it, a row
    // could turn up on two pages or on none.
    return rows.order('data_programada', { ascending: false }).order('id').range(first, last);
  }) as unknown as Promise<ReportAppointment[]>;

/**
 * The shape as the database nests it, before `fetchQuestionnaires` flattens the groups away.
 */
type StoredQuestionnaire = ReportQuestionnaire['questionario'] & {
  grupos_perguntas: { ordem: number; ativo: boolean; perguntas: Question[] }[];
  questionario_faixas_score: ScoreBand[];
};

/**
 * Retired groups and questions are fetched too, unlike in `useQuestionarioCompleto`, because
 * earlier appointments may have answered them.
 */
async function fetchQuestionnaires(ids: string[]): Promise<Map<string, ReportQuestionnaire>> {
  const rows = dataOrThrow(
    await supabase
      .from('questionarios')
      .select(
        'id, nome, codigo, grupos_perguntas (ordem, ativo, perguntas (*)), questionario_faixas_score (*)',
      )
      .in('id', ids),
  ) as unknown as StoredQuestionnaire[];
  // Keyed by id for the join in `fetchReport`. Questions are flattened in the order of their
  // groups and then their own. Since the group is lost in this step, its state is folded into the
  // question: an active question in a retired group comes out with `ativo` false.
  return new Map(
    rows.map(({ grupos_perguntas, questionario_faixas_score, ...questionario }) => [
      questionario.id,
      {
        questionario,
        perguntas: inOrder(grupos_perguntas).flatMap(({ ativo, perguntas }) =>
          inOrder(perguntas).map((question) => ({ ...question, ativo: ativo && question.ativo })),
        ),
        faixas: inOrder(questionario_faixas_score),
      },
    ]),
  );
}

/**
 * Split twice: the ids go out in chunks to keep each request short, and the answers to one chunk
 * are read in pages, because a few appointments can have many answers.
 */
const fetchAnswers = (appointmentIds: string[]) =>
  fetchInChunks(appointmentIds, (ids) =>
    fetchAllPages((first, last) =>
      supabase.from('respostas_questionario').select('*').in('agenda_id', ids).order('id').range(first, last),
    ),
  ) as Promise<StoredAnswer[]>;

async function fetchReport(leaderId: VendedorId | null, filters: ReportFilters) {
  const appointments = await fetchConcluded(leaderId, filters);
  // With no appointments there is nothing to look up, so the other requests are spared.
  if (appointments.length === 0) return [];
  // Several appointments often share a questionnaire; the `Set` asks for each one once. Both
  // requests depend only on the appointments and can run together.
  const [questionnaires, answers] = await Promise.all([
    fetchQuestionnaires([
      ...new Set(appointments.map(({ tipo_compromisso }) => tipo_compromisso.questionario_id)),
    ]),
    fetchAnswers(appointments.map(({ id }) => id)),
  ]);
  // Groups the answers once, so the loop below need not search the whole list for each
  // appointment.
  const answersOf = groupBy(answers, ({ agenda_id }) => agenda_id);
  // Keeps the order of the appointments, newest date first. One without answers still gives an
  // item, with `undefined` passed for them.
  return appointments.map((appointment) =>
    reportItemOf(
      appointment,
      questionnaires.get(appointment.tipo_compromisso.questionario_id),
      answersOf.get(appointment.id),
    ),
  );
}

/**
 * The filters are part of the key, so each combination is cached on its own. `reads` names every
 * table that the joined result draws on, not just the appointments.
 */
export const useRelatorioQuestionarios = (
  leaderId: VendedorId | null,
  isAdmin: boolean,
  filters: ReportFilters,
) =>
  useQuery({
    queryKey: ['relatorio-questionarios', leaderId, isAdmin, filters],
    meta: { keptOnDevice: false },
    reads: [
      'agenda_supervisor',
      'clientes',
      'vendedores',
      'tipos_compromisso',
      'questionarios',
      'grupos_perguntas',
      'perguntas',
      'questionario_faixas_score',
      'respostas_questionario',
    ],
    // For an admin the leader is replaced by null, which lifts the restriction in
    // `fetchConcluded`. A null `leaderId` must not get here for anyone else, and `enabled` sees to
    // that.
    queryFn: () => fetchReport(isAdmin ? null : leaderId, filters),
    enabled: isAdmin || leaderId !== null,
  });

export const useSubordinadosAtivos = (leaderId: VendedorId | null, isAdmin: boolean) =>
  useQuery({
    queryKey: ['relatorio-questionarios-vendedores', leaderId, isAdmin],
    meta: { keptOnDevice: false },
    reads: ['vendedores', 'hierarquia_comercial'],
    // Both branches give active sellers sorted by name: the admin's come ordered from the
    // database, the leader's are sorted in `fetchTeamSellers`.
    queryFn: async (): Promise<TeamSeller[]> =>
      isAdmin
        ? dataOrThrow(
            await supabase
              .from('vendedores')
              .select('id, nome, codigo')
              .eq('ativo', true)
              .order('nome')
              .order('id'),
          )
        : fetchTeamSellers(leaderId!),
    enabled: isAdmin || leaderId !== null,
  });
