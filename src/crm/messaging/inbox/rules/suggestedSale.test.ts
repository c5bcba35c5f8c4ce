/*
 * Checks which playbook suggestedSale picks for the reasons of a customer's leads, with one active
 * and one inactive playbook.
 */
import { expect, test } from 'vitest';
import { suggestedSale } from './suggestedSale';

const usual = { categoria: 'expansao_mix', ativo: true };
const revival = { categoria: 'reativacao', ativo: false };
// "Sem pedido recente" is blanked out as weak, so the active playbook serves. "95 dias sem pedido"
// keeps its words and finds the inactive one.
test.each([
  ['a category without a playbook takes the usual one', ['Queda no trimestre'], [revival, usual], usual],
  ['a sleeping playbook of the right category is still right', ['Risco de churn'], [usual, revival], revival],
  ['a weak sign says nothing', ['Sem pedido recente'], [revival, usual], usual],
  ['a span without orders is a strong one', ['95 dias sem pedido'], [usual, revival], revival],
  ['a reason without a word goes on to the next lead', ['Outro', 'Inativo'], [revival], revival],
  ['no playbook, no suggestion', ['Inativo'], [], undefined],
])('%s', (_, reasons, playbooks, expected) =>
  expect(
    suggestedSale(
      reasons.map((motivo) => ({ motivo })),
      playbooks,
    )?.playbook,
  ).toBe(expected),
);
