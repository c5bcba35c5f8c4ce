import { expect, test } from 'vitest';
import { computeQuestionnaireScore, findScoreBand, formatQuestionnaireAnswer } from './answerTypes';
import { type AnswerValue, isAnswered, type Question } from './questionnaire';
import { type ReportAppointment, reportItemOf } from './report';

const yesNo = { tipo_resposta: 'sim_nao', configuracao: { has_score: true, scores: { sim: 1, nao: 0 } } };
const scale = {
  tipo_resposta: 'escala',
  configuracao: { has_score: true, scores: { 1: 1, 2: 2, 3: 3, 4: 4, 5: 5 } },
};
const several = {
  tipo_resposta: 'selecao_multipla',
  configuracao: {
    has_score: true,
    opcoes_scores: [
      { texto: 'A', score: 2 },
      { texto: 'B', score: 3 },
    ],
  },
};

test.each([
  {
    name: 'no and 4 of 5',
    asked: [yesNo, scale],
    answers: [{ valor_boolean: false }, { valor_numero: 4 }],
    total: 4,
    max: 6,
  },
  { name: 'both options', asked: [several], answers: [{ valor_json: ['A', 'B'] }], total: 5, max: 3 },
  { name: 'ticked and taken back', asked: [several], answers: [{ valor_json: [] }], total: 0, max: 3 },
  { name: 'renamed option', asked: [several], answers: [{ valor_json: ['a'] }], total: 0, max: 3 },
  { name: 'one left open', asked: [yesNo, scale], answers: [{ valor_boolean: true }], total: 1, max: 1 },
  { name: 'nothing answered', asked: [yesNo], answers: [], total: 0, max: 0 },
])('points of a questionnaire: $name', ({ asked, answers, total, max }) => {
  const questions = asked.map((question, place) => ({ ...question, id: String(place) }));
  const given = answers.map((answer, place) => ({ ...answer, pergunta_id: String(place) }));
  const percentage = max > 0 ? (total / max) * 100 : 0;
  expect(computeQuestionnaireScore(questions, given)).toEqual({ total, max, percentage });
});

test('a band is reached by the exact percentage, and the first one wins', () => {
  const bands = [
    { score_minimo: 0, score_maximo: 79 },
    { score_minimo: 80, score_maximo: 100 },
    { score_minimo: 70, score_maximo: 100 },
  ];
  expect(findScoreBand(79.5, bands.slice(0, 2))).toBeUndefined();
  expect(findScoreBand(79, bands)).toBe(bands[0]);
  expect(findScoreBand(90, bands)).toBe(bands[1]);
});

test.each<[type: string, answer: AnswerValue | undefined, text: string, answered: boolean]>([
  ['texto', undefined, '-', false],
  ['texto', { valor_texto: '' }, '-', false],
  ['numero', { valor_numero: 0 }, '0', true],
  ['moeda', { valor_numero: 1234.5 }, 'R$\u00a01.234,50', true],
  ['moeda', { valor_numero: 0 }, '-', true],
  ['data', { valor_data: '2025-03-05' }, '05/03/2025', true],
  ['sim_nao', { valor_boolean: false }, 'Não', true],
  ['selecao_multipla', { valor_json: [] }, '', true],
  ['selecao_multipla', { valor_json: null }, '-', false],
  [
    'cliente',
    { valor_texto: 'id', valor_json: { razao_social: 'Bar Ltda', codigo: '7' } },
    'Bar Ltda (7)',
    true,
  ],
  ['foto', { valor_arquivo_url: 'http://x/f.jpg' }, '📷 Foto anexada', true],
])('an answer of type %s with %o reads "%s"', (tipo_resposta, answer, text, answered) => {
  expect(formatQuestionnaireAnswer({ tipo_resposta }, answer)).toBe(text);
  expect(isAnswered(answer)).toBe(answered);
});

test('a question that is asked no more counts where it was answered, and only there', () => {
  const questions = [
    { ...yesNo, id: '0', ativo: true },
    { ...scale, id: '1', ativo: false },
  ] as unknown as Question[];
  const questionnaire = {
    questionario: { id: 'q', nome: 'Rota', codigo: '1' },
    perguntas: questions,
    faixas: [],
  };
  const itemOf = (...answers: AnswerValue[]) =>
    reportItemOf(
      {} as ReportAppointment,
      questionnaire,
      answers.map((answer, place) => ({ ...answer, agenda_id: 'a', pergunta_id: String(place) })),
    );
  expect(itemOf({ valor_boolean: true }, { valor_numero: 4 })).toMatchObject({ scoreTotal: 5, scoreMax: 6 });
  expect(itemOf({ valor_boolean: true }).perguntas).toHaveLength(1);
});
