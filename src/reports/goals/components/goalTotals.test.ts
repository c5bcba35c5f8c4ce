/*
 * Checks that `goalTotals` leaves out a goal held by another one in the list. With the leader's
 * there, 90 of 300 is 30,0%; without it both sellers count, 120 of 200, so 60,0%.
 */
import { expect, test } from 'vitest';
import { asLoginId } from '@/shared/ids';
import { goalTotals } from './goalTotals';

const goal = (login: string, valor_meta: number, total_vendas: number, acima: string[] = []) => ({
  id: login,
  nome: null,
  vendedor_id: asLoginId(login),
  valor_meta,
  total_vendas,
  acima: acima.map(asLoginId),
});

test.each([
  ['holds his team’s', [goal('leader', 300, 90), goal('seller', 100, 90, ['leader'])], '30,0%'],
  ['may be missing', [goal('one', 100, 90, ['leader']), goal('other', 100, 30, ['leader'])], '60,0%'],
])('a leader’s goal %s', (_name, goals, share) =>
  expect(goalTotals(goals).at(-1)).toMatchObject({ value: share }),
);
