/*
 * Checks that stored tiers are sorted and that a sold quantity finds the tier it earns and the
 * next one, including below the first tier, exactly on a limit and above the last.
 */
import { expect, test } from 'vitest';
import { bonusTierFor, normalizeComboMixBonus } from './combo';

const common = {
  id: 'c',
  codigo: 'C',
  nome: 'C',
  descricao: null,
  ativo: true,
  data_inicio: null,
  data_fim: null,
};

test.each([
  { bought: [24], reached: undefined, next: 25 },
  { bought: [50], reached: 4, next: 100 },
  { bought: [0.3, 32.3, 17.4], reached: 4, next: 100 },
  { bought: [500], reached: 10, next: undefined },
])('$bought sold earn a bonus of $reached', ({ bought, reached, next }) => {
  const tier = (sold: number, bonus: number) => ({
    id: `${sold}`,
    qtd_venda_minima: sold,
    qtd_bonus_maxima: bonus,
  });
  // The tiers are given as 100, 25, 50, so the expectation on their order fails if normalizing
  // stops sorting.
  const combo = normalizeComboMixBonus({
    ...common,
    operacao: null,
    combos_mix_bonus_elegiveis: [{ id: 'e', produto_id: 'agua' }],
    combos_mix_bonus_faixas: [tier(100, 10), tier(25, 1), tier(50, 4)],
  });
  expect(combo.faixas.map((faixa) => faixa.qtd_venda_minima)).toEqual([25, 50, 100]);
  // The amounts 0.3, 32.3 and 17.4 make 50 once the sum is rounded to six places, so binary
  // remainders cannot miss that tier.
  const result = bonusTierFor(
    combo,
    bought.map((quantidade) => ({ produtoId: 'agua', quantidade })),
  );
  expect(result.reached?.qtd_bonus_maxima).toBe(reached);
  expect(result.next?.qtd_venda_minima).toBe(next);
});
