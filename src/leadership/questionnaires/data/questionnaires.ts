/*
 * Reads questionnaires, their current questions, their score bands and the answers of an
 * appointment, and saves those answers. Queries that need an id stay disabled until there is one.
 * Saving goes through a single database function, and the sorting helper is shared with the
 * report.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type {
  AnswerDraft,
  AnswerValue,
  QuestionGroup,
  Questionnaire,
  ScoreBand,
} from '../rules/questionnaire';

export const useQuestionarios = () =>
  useQuery({
    queryKey: ['questionarios'],
    reads: ['questionarios'],
    // `id` settles the order of questionnaires with equal names, so the list does not shuffle
    // between loads.
    queryFn: async () =>
      dataOrThrow(await supabase.from('questionarios').select('*').order('nome').order('id')),
  });

/**
 * Sorts a copy, leaving the caller's rows as they were. The sort is stable, so rows with equal
 * `ordem` keep the order they came in.
 */
export const inOrder = <T extends { ordem: number }>(rows: readonly T[]): T[] =>
  [...rows].sort((one, other) => one.ordem - other.ordem);

/**
 * Questionnaire and groups are requested side by side, since neither needs the other's result. The
 * filter on `perguntas.ativo` trims the nested questions but does not drop a group, so one without
 * active questions comes back with an empty list.
 */
async function fetchWhole(id: string): Promise<{ questionario: Questionnaire; grupos: QuestionGroup[] }> {
  const [questionario, groups] = await Promise.all([
    supabase.from('questionarios').select('*').eq('id', id).single(),
    supabase
      .from('grupos_perguntas')
      .select('*, perguntas (*)')
      .eq('questionario_id', id)
      .eq('ativo', true)
      .eq('perguntas.ativo', true)
      .order('ordem')
      .order('id'),
  ]);
  const grupos = dataOrThrow(groups) as unknown as QuestionGroup[];
  // The `order` calls above sort the groups only; the questions nested in them are put in order
  // here. `single` turns a missing questionnaire into an error, which `dataOrThrow` raises.
  return {
    questionario: dataOrThrow(questionario),
    grupos: grupos.map((group) => ({ ...group, perguntas: inOrder(group.perguntas) })),
  };
}

/** With all that is asked now; what was taken out lives on in the answers of earlier appointments. */
export const useQuestionarioCompleto = (id: string | null | undefined) =>
  useQuery({
    queryKey: ['questionario-completo', id],
    reads: ['questionarios', 'grupos_perguntas', 'perguntas'],
    // An empty id also counts as none, because `enabled` tests for truth; that makes the `!` hold.
    queryFn: () => fetchWhole(id!),
    enabled: !!id,
  });

export const useFaixasScore = (questionarioId: string | null) =>
  useQuery({
    queryKey: ['faixas-score', questionarioId],
    reads: ['questionario_faixas_score'],
    // Runs only with an id, as `enabled` rules out null.
    queryFn: async (): Promise<ScoreBand[]> =>
      dataOrThrow(
        await supabase
          .from('questionario_faixas_score')
          .select('*')
          .eq('questionario_id', questionarioId!)
          .order('ordem')
          .order('id'),
      ),
    enabled: questionarioId !== null,
  });

/**
 * `Required` makes each answer column present in a stored row, though its value may still be null.
 */
export type StoredAnswer = Required<AnswerValue> & { id: string; agenda_id: string; pergunta_id: string };

export const useRespostasQuestionario = (agendaId: string) =>
  useQuery({
    queryKey: ['respostas-questionario', agendaId],
    reads: ['respostas_questionario'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('respostas_questionario').select('*').eq('agenda_id', agendaId).order('id'),
      ) as StoredAnswer[],
  });

/** All of them or none. Answers to other questions stay as they are. */
export const useSaveRespostasQuestionario = () =>
  useWrite({
    write: async ({ agendaId, respostas }: { agendaId: string; respostas: readonly AnswerDraft[] }) => {
      // One call carries all the answers, so there is no point between two requests at which only
      // some of them are saved.
      const { error } = await supabase.rpc('salvar_respostas_questionario', {
        p_agenda_id: agendaId,
        p_respostas: respostas as never,
      });
      // `rpc` reports a failure in its result and does not throw, so it has to be raised here for
      // the write to count as failed. `cause` keeps the original error.
      if (error) throw new Error(error.message, { cause: error });
    },
    failure: null,
    changes: ['salvar_respostas_questionario'],
  });
