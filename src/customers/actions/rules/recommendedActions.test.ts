/*
 * Pins down the order of groups and actions and the arithmetic of the key figures.
 */
import { expect, test } from 'vitest';
import { actionFigures, groupByEvent } from './recommendedActions';

const action = (id: string, prioridade: string, tipo_evento: string | null, prazo: string | null = null) => ({
  id,
  prioridade,
  status: 'sugerida',
  prazo_execucao: prazo,
  valor_realizado: null as number | null,
  evento: tipo_evento === null ? null : { tipo_evento },
});

test('the group with the most urgent action comes first, and who has a deadline before who has none', () => {
  // 'critico' puts queda_volume first. The other three tie on 'baixo', so the deadline decides: d
  // on May 1, b on May 2, a without one. That places 'outras' before risco_churn.
  const groups = groupByEvent([
    action('a', 'baixo', 'risco_churn'),
    action('b', 'baixo', 'risco_churn', '2026-05-02'),
    action('c', 'critico', 'queda_volume'),
    action('d', 'baixo', null, '2026-05-01'),
  ]);
  expect(groups.map(([type, actions]) => [type, actions.map(({ id }) => id)])).toEqual([
    ['queda_volume', ['c']],
    ['outras', ['d']],
    ['risco_churn', ['b', 'a']],
  ]);
});

test('conversion counts what was decided or waits, and nothing else', () => {
  // One is pending, two are converted, one is dismissed, and 'estranha' counts nowhere: 2 of 4 is
  // 50%, and 2 times 10 is earned.
  const all = ['sugerida', 'convertida', 'concluida', 'rejeitada', 'estranha'].map((status) => ({
    ...action(status, 'alto', null),
    status,
    valor_realizado: 10,
  }));
  expect(actionFigures(all)).toEqual({ pending: 1, converted: 2, conversion: 50, earned: 20 });
  expect(actionFigures([]).conversion).toBe(0);
});
