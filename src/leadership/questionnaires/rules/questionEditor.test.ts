/*
 * Checks that a form written to columns and read back is the same form, and that a change of type
 * clears its options and points.
 */
import { expect, test } from 'vitest';
import { formOf, newQuestion, questionColumns, withType } from './questionEditor';
import type { Question } from './questionnaire';

test('a question comes back from its columns as it was edited, and loses its points with its type', () => {
  const choice = {
    ...withType({ ...newQuestion, texto: 'Exposição', hasScore: true }, 'selecao'),
    hasScore: true,
    rows: [
      { texto: 'Boa', score: 5 },
      { texto: ' ', score: 2 },
    ],
  };
  // The blank row is missing from `opcoes` but stays in `opcoes_scores`, from which `formOf`
  // restores both rows.
  const columns = questionColumns(choice);
  expect(columns).toMatchObject({ opcoes: ['Boa'], configuracao: { opcoes_scores: choice.rows } });
  expect(formOf(columns as unknown as Question)).toEqual(choice);
  expect(questionColumns(withType(choice, 'texto'))).toMatchObject({ opcoes: null, configuracao: null });

  const yesNo = { ...withType(newQuestion, 'sim_nao'), hasScore: true };
  expect(questionColumns(yesNo)).toMatchObject({
    opcoes: ['Sim', 'Não'],
    configuracao: { has_score: true, scores: { sim: 1, nao: 0 } },
  });
});
