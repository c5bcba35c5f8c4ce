/*
 * Checks `calcPoliticaDesconto` in its two stages: which policy is chosen for a line, and which of
 * its tiers the quantity reaches. The tier cases hold the policy fixed and vary the quantity; the
 * policy cases hold the line fixed at 10 pieces and vary the policies. Both look at the chosen
 * policy as well as the percentage, because 0 percent can also come from a policy whose tiers are
 * not reached.
 */
import { describe, expect, test } from 'vitest';
import { calcPoliticaDesconto, type DiscountPolicy, type DiscountTier } from './volumePolicy';

const tier = (minimum: number, maximum: number | null, percent: number): DiscountTier => ({
  id: `${minimum}`,
  politica_id: 'p',
  quantidade_minima: minimum,
  quantidade_maxima: maximum,
  percentual_desconto: percent,
});

/**
 * Without a target a policy matches no line, so each test names one in `fields`. These are spread
 * last and replace the defaults.
 */
const policy = (nome: string, fields: Partial<DiscountPolicy>): DiscountPolicy => ({
  id: nome,
  nome,
  descricao: null,
  produto_id: null,
  grupo_id: null,
  cliente_id: null,
  data_inicio: '2026-01-01',
  data_fim: '2026-12-31',
  ativo: true,
  prioridade: 0,
  permitir_desconto_b2b: false,
  faixas_desconto: [tier(1, null, 5)],
  ...fields,
});

const line = { produtoId: 'agua', grupoId: 'bebidas', clienteId: 'mercado', quantidade: 10 };

/**
 * The highest tier stands first: quantity 10 gets its 5 percent only when the tiers are sorted by
 * minimum before the search.
 */
const staircase = [tier(21, null, 15), tier(1, 10, 5), tier(11, 20, 10)];
/**
 * Nothing covers 11 to 19, so 15 gets 0 percent and lacks 5 to reach 20. Past the end at 30,
 * quantity 31 keeps the 10 percent of the last tier.
 */
const gap = [tier(1, 10, 5), tier(20, 30, 10)];

test.each([
  { name: 'below the first tier', tiers: staircase, quantity: 0.5, percent: 0, missing: 0.5 },
  { name: 'at the top of a tier', tiers: staircase, quantity: 10, percent: 5, missing: 1 },
  { name: 'between two tiers', tiers: staircase, quantity: 10.5, percent: 0, missing: 0.5 },
  { name: 'in the open tier', tiers: staircase, quantity: 500, percent: 15, missing: null },
  { name: 'in a gap', tiers: gap, quantity: 15, percent: 0, missing: 5 },
  { name: 'above every bound', tiers: gap, quantity: 31, percent: 10, missing: null },
  { name: 'an upper bound of 0 is none', tiers: [tier(1, 0, 7)], quantity: 999, percent: 7, missing: null },
  { name: 'no tiers', tiers: [], quantity: 10, percent: 0, missing: null },
])('volume tier: $name', ({ tiers, quantity, percent, missing }) => {
  const policies = [policy('água', { produto_id: 'agua', faixas_desconto: tiers })];
  const result = calcPoliticaDesconto(policies, { ...line, quantidade: quantity });
  expect(result.percentualDesconto).toBe(percent);
  // `null` means that no further tier follows, which is not the same as 0 missing.
  expect(result.qtdParaProxima).toBe(missing);
  expect(result.politicaAplicada?.nome).toBe('água');
});

describe('which policy decides', () => {
  // The priorities run against the order of the targets, 1, 9 and 99: a choice by priority alone
  // would take the group.
  const customer = policy('cliente', { cliente_id: 'mercado', prioridade: 1 });
  const product = policy('produto', { produto_id: 'agua', prioridade: 9 });
  const group = policy('grupo', { grupo_id: 'bebidas', prioridade: 99 });
  const groupFirst = policy('grupo preferido', { grupo_id: 'bebidas', prioridade: 100 });
  // Its default priority of 0 still goes before the group's 99. As its only tier starts at 50, the
  // line of 10 ends with 0 percent instead of the group's 5.
  const unreached = policy('produto', { produto_id: 'agua', faixas_desconto: [tier(50, null, 20)] });

  test.each([
    { name: 'the customer goes first', policies: [group, product, customer], chosen: 'cliente', percent: 5 },
    { name: 'the product before the group', policies: [group, product], chosen: 'produto', percent: 5 },
    { name: 'then the priority', policies: [group, groupFirst], chosen: 'grupo preferido', percent: 5 },
    { name: 'an unreached one hides others', policies: [group, unreached], chosen: 'produto', percent: 0 },
  ])('$name', ({ policies, chosen, percent }) => {
    const result = calcPoliticaDesconto(policies, line);
    expect(result.politicaAplicada?.nome).toBe(chosen);
    expect(result.percentualDesconto).toBe(percent);
  });

  test('a group policy does not match a product without a group', () => {
    expect(calcPoliticaDesconto([group], { ...line, grupoId: null }).politicaAplicada).toBeNull();
  });
});
