/*
 * Turns stored answers into readable text and into points, driven by one table keyed by the type
 * of the question. Formatting and scoring both look the type up through `typeOf`, so a name
 * outside the table reads as plain text and earns nothing. A questionnaire's score adds up points
 * earned and points possible, and the percentage of the two is what `findScoreBand` matches
 * against the bands.
 */
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import type { AnswerValue, Question, QuestionConfig } from './questionnaire';

type Points = { earned: number; max: number };

type AnswerType = {
  label: string;
  /** What the answer reads like, on the screen and on paper; empty for no answer. */
  text: (answer: AnswerValue) => string | null | undefined;
  /** Null where the question carries no points. */
  score?: (config: QuestionConfig, answer: AnswerValue) => Points | null;
};

const plainText = ({ valor_texto }: AnswerValue) => valor_texto;
const plainNumber = ({ valor_numero }: AnswerValue) => valor_numero?.toString();

type ChosenRecord = { nome?: string; nome_fantasia?: string; razao_social?: string; codigo?: string };

/**
 * The JSON column holds the chosen record and wins over the text column, which is read only when
 * there is no record. A record with 'Bar Ltda' and code '7' reads 'Bar Ltda (7)'.
 */
function recordText({ valor_json, valor_texto }: AnswerValue) {
  const record = valor_json as ChosenRecord | null | undefined;
  if (!record) return valor_texto;
  const name = record.nome ?? customerNameOf(record);
  return joinFilled([name, record.codigo && `(${record.codigo})`], ' ');
}

/**
 * Serves single and multiple choice alike by pooling the text column and the JSON list. Options
 * are matched by their exact text, so an answer 'a' earns 0 once the option is called 'A'.
 */
function choiceScore({ opcoes_scores }: QuestionConfig, { valor_texto, valor_json }: AnswerValue) {
  if (!opcoes_scores) return null;
  const chosen = [...(valor_texto ? [valor_texto] : []), ...(Array.isArray(valor_json) ? valor_json : [])];
  const pointsOf = (text: unknown) => opcoes_scores.find(({ texto }) => texto === text)?.score ?? 0;
  return {
    earned: chosen.reduce<number>((sum, text) => sum + pointsOf(text), 0),
    max: largest(opcoes_scores.map(({ score }) => score)),
  };
}

/**
 * `Math.max()` without arguments is -Infinity, which would spoil the sum of maximums; an empty
 * list therefore gives 0.
 */
const largest = (scores: readonly number[]) => (scores.length > 0 ? Math.max(...scores) : 0);

/** All kinds of answers: what they are called, read like and earn. Their fields stand in `AnswerField`. */
export const answerTypes = {
  texto: { label: 'Texto', text: plainText },
  texto_longo: { label: 'Texto Longo', text: plainText },
  numero: { label: 'Número', text: plainNumber },
  moeda: {
    label: 'Moeda',
    // An amount of zero gives null and so reads '-', unlike a plain number, whose 0 reads '0'.
    text: ({ valor_numero }) => (valor_numero ? formatMoney(valor_numero) : null),
  },
  data: { label: 'Data', text: ({ valor_data }) => formatDate(valor_data) },
  hora: { label: 'Hora', text: ({ valor_hora }) => valor_hora?.slice(0, 5) },
  sim_nao: {
    label: 'Sim/Não',
    // `== null` catches null and undefined together, so that only a real `false` reads 'Não'.
    text: ({ valor_boolean }) => (valor_boolean == null ? null : valor_boolean ? 'Sim' : 'Não'),
    score: ({ scores }, { valor_boolean }) => {
      if (!scores) return null;
      const { sim = 0, nao = 0 } = scores;
      // Either answer may be the better one: with sim 0 and nao 2, a "no" earns 2 of 2.
      return { earned: valor_boolean == null ? 0 : valor_boolean ? sim : nao, max: Math.max(sim, nao) };
    },
  },
  selecao: { label: 'Seleção Única', text: plainText, score: choiceScore },
  selecao_multipla: {
    label: 'Seleção Múltipla',
    text: ({ valor_json }) => (Array.isArray(valor_json) ? valor_json.join(', ') : '-'),
    score: choiceScore,
  },
  escala: {
    label: 'Escala',
    text: plainNumber,
    // The keys of `scores` are strings, so 4 is looked up as '4'. A position without points earns
    // 0, yet the largest one still counts as the maximum.
    score: ({ scores }, { valor_numero }) =>
      scores ? { earned: scores[String(valor_numero)] ?? 0, max: largest(Object.values(scores)) } : null,
  },
  produto: { label: 'Produto', text: recordText },
  cliente: { label: 'Cliente', text: recordText },
  vendedor: { label: 'Vendedor', text: recordText },
  foto: { label: 'Foto', text: ({ valor_arquivo_url }) => valor_arquivo_url && '📷 Foto anexada' },
  assinatura: {
    label: 'Assinatura',
    text: ({ valor_arquivo_url }) => valor_arquivo_url && '✍️ Assinatura capturada',
  },
} as const satisfies Record<string, AnswerType>;

export type AnswerTypeName = keyof typeof answerTypes;

/**
 * `Object.hasOwn` keeps inherited names such as 'toString' from being taken for a type.
 */
const typeOf = (name: string): AnswerType | undefined =>
  Object.hasOwn(answerTypes, name) ? answerTypes[name as AnswerTypeName] : undefined;

export const answerTypeOptions = Object.entries<AnswerType>(answerTypes).map(([value, { label, score }]) => ({
  value: value as AnswerTypeName,
  label,
  hasScore: score !== undefined,
}));

export const canScore = (type: string) => typeOf(type)?.score !== undefined;

export function formatQuestionnaireAnswer(
  question: Pick<Question, 'tipo_resposta'>,
  answer: AnswerValue | undefined,
): string {
  if (!answer) return '-';
  const text = (typeOf(question.tipo_resposta)?.text ?? plainText)(answer);
  // An emptied multiple choice is an answer and stays empty text; elsewhere empty text means no
  // answer and reads '-'.
  return text || (question.tipo_resposta === 'selecao_multipla' ? '' : '-');
}

export type Score = { total: number; max: number; percentage: number };

/** Questions without an answer count neither way. */
export function computeQuestionnaireScore(
  questions: readonly Pick<Question, 'id' | 'tipo_resposta' | 'configuracao'>[],
  answers: readonly (AnswerValue & { pergunta_id: string })[],
): Score {
  let total = 0;
  let max = 0;
  for (const { id, tipo_resposta, configuracao } of questions) {
    const answer = answers.find(({ pergunta_id }) => pergunta_id === id);
    // Skipping before both sums keeps an open question from lowering the percentage: a "yes" worth
    // 1 beside an unanswered scale gives 1 of 1, not 1 of 6.
    if (!configuracao?.has_score || !answer) continue;
    const points = typeOf(tipo_resposta)?.score?.(configuracao, answer);
    total += points?.earned ?? 0;
    max += points?.max ?? 0;
  }
  // Without points to win, 0 / 0 would be NaN, so the percentage is set to 0.
  return { total, max, percentage: max > 0 ? (total / max) * 100 : 0 };
}

/**
 * Both ends are inclusive and the percentage is not rounded: with bands 0–79 and 80–100, 79.5
 * reaches neither and gives undefined. Where bands overlap, their order in the list decides.
 */
export const findScoreBand = <Band extends { score_minimo: number; score_maximo: number }>(
  percentage: number,
  bands: readonly Band[],
) => bands.find(({ score_minimo, score_maximo }) => score_minimo <= percentage && percentage <= score_maximo);
