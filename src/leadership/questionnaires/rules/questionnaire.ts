import type { Row } from '@/backend/types';

export type Questionnaire = Row<'questionarios'>;
export type ScoreBand = Row<'questionario_faixas_score'>;

export type QuestionConfig = {
  has_score?: boolean;
  /** `sim` and `nao`, or the positions of a scale. */
  scores?: Record<string, number>;
  opcoes_scores?: { texto: string; score: number }[];
  min?: number;
  max?: number;
  step?: number;
  sufixo?: string;
  moeda?: string;
  labels?: string[];
};

export type Question = Omit<Row<'perguntas'>, 'opcoes' | 'configuracao'> & {
  opcoes: string[] | null;
  configuracao: QuestionConfig | null;
};
export type QuestionGroup = Row<'grupos_perguntas'> & { perguntas: Question[] };

/** The columns of an answer; each type fills one or two of them. */
export type AnswerValue = {
  valor_texto?: string | null;
  valor_numero?: number | null;
  valor_data?: string | null;
  valor_hora?: string | null;
  valor_boolean?: boolean | null;
  valor_json?: unknown;
  valor_arquivo_url?: string | null;
};
export type AnswerDraft = AnswerValue & { pergunta_id: string };

export const activeQuestionsOf = (groups: readonly QuestionGroup[]): Question[] =>
  groups.flatMap(({ perguntas }) => perguntas.filter(({ ativo }) => ativo));

/** Zero, "no" and an emptied choice are answers; an erased text is none. */
export const isAnswered = (answer: AnswerValue | undefined): boolean =>
  answer !== undefined &&
  Boolean(
    answer.valor_texto ||
      answer.valor_data ||
      answer.valor_hora ||
      answer.valor_arquivo_url ||
      (answer.valor_numero ?? answer.valor_boolean ?? answer.valor_json ?? null) !== null,
  );

export const missingQuestions = (groups: readonly QuestionGroup[], drafts: readonly AnswerDraft[]) =>
  activeQuestionsOf(groups).filter(
    ({ id, obrigatoria }) => obrigatoria && !isAnswered(drafts.find(({ pergunta_id }) => pergunta_id === id)),
  );
