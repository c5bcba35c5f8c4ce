/*
 * Joins an appointment, its questionnaire and its answers into one report item, and derives from
 * such items the texts, the summary and the flat rows of an export. The score and the band are
 * worked out once, in `reportItemOf`, and the other functions read them from the item, so the
 * different outputs agree with each other.
 */
import { formatDate, formatTime } from '@/shared/dates';
import { formatPercentPoint } from '@/shared/numbers';
import { computeQuestionnaireScore, findScoreBand, formatQuestionnaireAnswer } from './answerTypes';
import type { AnswerValue, Question, Questionnaire, ScoreBand } from './questionnaire';

type ReportAnswer = AnswerValue & { agenda_id: string; pergunta_id: string };

export type ReportAppointment = {
  id: string;
  data_programada: string;
  iniciado_em: string | null;
  concluido_em: string | null;
  observacoes: string | null;
  observacoes_conclusao: string | null;
  vendedor: { id: string; nome: string; codigo: string } | null;
  cliente: {
    id: string;
    razao_social: string | null;
    nome_fantasia: string | null;
    codigo: string | null;
  } | null;
  tipo_compromisso: {
    id: string;
    codigo: string;
    descricao: string;
    cor: string | null;
    questionario_id: string;
  };
};

export type ReportQuestionnaire = {
  questionario: Pick<Questionnaire, 'id' | 'nome' | 'codigo'>;
  perguntas: Question[];
  faixas: ScoreBand[];
};

export type QuestionnaireReportItem = ReportAppointment & {
  questionario: ReportQuestionnaire['questionario'] | null;
  perguntas: Question[];
  respostas: readonly ReportAnswer[];
  scoreTotal: number;
  scoreMax: number;
  scorePercentage: number;
  faixaAtingida: ScoreBand | undefined;
};

export function reportItemOf(
  appointment: ReportAppointment,
  questionnaire: ReportQuestionnaire | undefined,
  respostas: readonly ReportAnswer[] = [],
): QuestionnaireReportItem {
  // An appointment without a questionnaire still gives an item: no questions, 0 of 0 points, 0
  // percent and no band.
  const { questionario = null, faixas = [] } = questionnaire ?? {};
  const answered = new Set(respostas.map(({ pergunta_id }) => pergunta_id));
  // A question that is asked no more counts where it was answered: a score that was given stays.
  const perguntas = (questionnaire?.perguntas ?? []).filter(({ id, ativo }) => ativo || answered.has(id));
  // Scored over the same filtered questions that the item lists. A "yes" worth 1 plus a 4 on an
  // inactive scale of 5 gives 5 of 6; without the answer to the scale it is 1 of 1.
  const score = computeQuestionnaireScore(perguntas, respostas);
  return {
    ...appointment,
    questionario,
    perguntas,
    respostas,
    scoreTotal: score.total,
    scoreMax: score.max,
    scorePercentage: score.percentage,
    faixaAtingida: findScoreBand(score.percentage, faixas),
  };
}

export const answerOf = ({ respostas }: QuestionnaireReportItem, { id }: Question) =>
  respostas.find(({ pergunta_id }) => pergunta_id === id);

/**
 * A question left open has no answer to find, and the formatter turns that undefined into '-'.
 */
export const answerTextOf = (item: QuestionnaireReportItem, question: Question) =>
  formatQuestionnaireAnswer(question, answerOf(item, question));

export const scoreTextOf = ({ scoreTotal, scoreMax }: QuestionnaireReportItem) => `${scoreTotal}/${scoreMax}`;
export const percentTextOf = ({ scorePercentage }: Pick<QuestionnaireReportItem, 'scorePercentage'>) =>
  formatPercentPoint(scorePercentage);

export function summaryOf(items: readonly QuestionnaireReportItem[]) {
  // Bands are grouped by name, so equally named bands of different questionnaires share one count
  // and take the colour of the first one met. The order is that of first appearance.
  const bands = new Map<string, { nome: string; cor: string; count: number }>();
  for (const { faixaAtingida: band } of items) {
    // Items that reached no band are left out of the band counts but still weigh in the count and
    // the average.
    if (!band) continue;
    const known = bands.get(band.nome) ?? { nome: band.nome, cor: band.cor, count: 0 };
    bands.set(band.nome, { ...known, count: known.count + 1 });
  }
  // The average is taken over percentages, not over points, so each item weighs the same: 1 of 1
  // and 0 of 9 average 50, not 10.
  const sum = items.reduce((total, { scorePercentage }) => total + scorePercentage, 0);
  return {
    count: items.length,
    average: percentTextOf({ scorePercentage: sum / items.length }),
    bands: [...bands.values()],
  };
}

/**
 * The columns shared by both kinds of rows. `||` turns an empty description into '-' as well,
 * while the names are replaced only when they are null or missing.
 */
const headOf = (item: QuestionnaireReportItem) => ({
  Data: formatDate(item.data_programada),
  Tipo: item.tipo_compromisso.descricao || '-',
  Vendedor: item.vendedor?.nome ?? '-',
  Cliente: item.cliente?.razao_social ?? '-',
});

export const summaryRows = (items: readonly QuestionnaireReportItem[]) =>
  items.map((item) => {
    // The date is taken out first so that start and end can follow it directly; the order of the
    // keys is the order of the columns as built here.
    const { Data, ...who } = headOf(item);
    return {
      Data,
      Início: formatTime(item.iniciado_em) || '-',
      Fim: formatTime(item.concluido_em) || '-',
      ...who,
      Questionário: item.questionario?.nome ?? '-',
      Score: scoreTextOf(item),
      Percentual: percentTextOf(item),
      Faixa: item.faixaAtingida?.nome ?? '-',
    };
  });

/**
 * Gives one row for each question of an item, open ones included with '-' as the answer; an item
 * without questions adds no row.
 */
export const answerRows = (items: readonly QuestionnaireReportItem[]) =>
  items.flatMap((item) =>
    item.perguntas.map((question) => ({
      ...headOf(item),
      Pergunta: question.texto,
      Resposta: answerTextOf(item, question),
    })),
  );
