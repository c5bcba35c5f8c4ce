/*
 * Translates between a stored question and the flat form it is edited in. `formOf` gathers options
 * and points, which the columns keep in different places for each type, into one list of rows, and
 * `questionColumns` spreads them out again. `withType` is the step in between that resets the rows
 * when another type is picked.
 */
import type { AnswerTypeName } from './answerTypes';
import { canScore } from './answerTypes';
import type { Question, QuestionConfig } from './questionnaire';

/** An option or a position of the scale, with its points. */
export type OptionRow = { texto: string; score: number };

export type QuestionForm = {
  texto: string;
  tipo_resposta: AnswerTypeName;
  obrigatoria: boolean;
  rows: OptionRow[];
  hasScore: boolean;
};

export const newQuestion: QuestionForm = {
  texto: '',
  tipo_resposta: 'texto',
  obrigatoria: false,
  rows: [],
  hasScore: false,
};

const defaultRows: Partial<Record<AnswerTypeName, OptionRow[]>> = {
  sim_nao: [
    { texto: 'Sim', score: 1 },
    { texto: 'Não', score: 0 },
  ],
  escala: [1, 2, 3, 4, 5].map((position) => ({ texto: String(position), score: position })),
};

const rowsOf = (type: AnswerTypeName) => defaultRows[type] ?? [];

function storedRows({ tipo_resposta, opcoes, configuracao }: Question): OptionRow[] {
  const { has_score, scores, opcoes_scores } = configuracao ?? {};
  const withoutPoints = opcoes?.map((texto) => ({ texto, score: 0 }));
  // Options stored without points get 0 each; only a question with no stored options at all falls
  // back to the default rows of its type.
  if (!has_score) return withoutPoints ?? rowsOf(tipo_resposta as AnswerTypeName);
  if (tipo_resposta === 'sim_nao' && scores) {
    return [
      { texto: 'Sim', score: scores.sim ?? 0 },
      { texto: 'Não', score: scores.nao ?? 0 },
    ];
  }
  if (tipo_resposta === 'escala' && scores) {
    // Sorted as numbers, because as text '10' would come before '2'.
    return Object.entries(scores)
      .map(([texto, score]) => ({ texto, score }))
      .sort((one, other) => Number(one.texto) - Number(other.texto));
  }
  return opcoes_scores ?? withoutPoints ?? [];
}

export const formOf = (question: Question): QuestionForm => ({
  texto: question.texto,
  tipo_resposta: question.tipo_resposta as AnswerTypeName,
  obrigatoria: question.obrigatoria,
  rows: storedRows(question),
  hasScore: question.configuracao?.has_score ?? false,
});

/**
 * The rows are replaced, not converted, so typed options do not survive a change of type. Points
 * can be switched off here but not on: a scored form turned into 'texto' loses them and stays
 * without them when it is turned back.
 */
export const withType = (form: QuestionForm, tipo_resposta: AnswerTypeName): QuestionForm => ({
  ...form,
  tipo_resposta,
  rows: rowsOf(tipo_resposta),
  hasScore: form.hasScore && canScore(tipo_resposta),
});

function configOf({ tipo_resposta, rows, hasScore }: QuestionForm): QuestionConfig | null {
  if (!hasScore || !canScore(tipo_resposta)) return null;
  // Yes/no points are found by the exact row texts 'Sim' and 'Não', the same ones `defaultRows`
  // and `storedRows` write; a missing row counts 0.
  const pointsOf = (name: string) => rows.find(({ texto }) => texto === name)?.score ?? 0;
  if (tipo_resposta === 'sim_nao') {
    return { has_score: true, scores: { sim: pointsOf('Sim'), nao: pointsOf('Não') } };
  }
  if (tipo_resposta === 'escala') {
    return { has_score: true, scores: Object.fromEntries(rows.map(({ texto, score }) => [texto, score])) };
  }
  return { has_score: true, opcoes_scores: rows };
}

/** What has no place in the form, such as the limits of a number, is kept while the type stays. */
export function questionColumns(form: QuestionForm, stored?: Question | null) {
  const { texto, tipo_resposta, obrigatoria, rows } = form;
  // Blank options are dropped, but the others are not trimmed, so they still equal the texts in
  // `opcoes_scores` that answers are matched by.
  const options = rows.map((row) => row.texto).filter((text) => text.trim() !== '');
  // The scoring keys are taken out of the stored configuration so that only the form decides them.
  // With a stored `{ min: 1, has_score: true }` and points switched off, `{ min: 1 }` remains.
  const {
    has_score: _,
    scores: __,
    opcoes_scores: ___,
    ...display
  } = (stored?.tipo_resposta === tipo_resposta && stored.configuracao) || {};
  const config = { ...display, ...configOf(form) };
  return {
    texto,
    tipo_resposta,
    obrigatoria,
    opcoes: options.length > 0 ? options : null,
    configuracao: Object.keys(config).length > 0 ? config : null,
  };
}
