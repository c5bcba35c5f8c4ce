/*
 * Checks the pricing rules with small figures that can be worked out by hand, calling the
 * functions directly on plain objects with nothing mocked. The cases follow a price from its
 * formation through margin, waterfall and approval status to a simulation, then to the items of a
 * table and the unit costs beneath them. The shared policy, tax rule and cost feed several tests,
 * so a changed number there moves expected results in more than one place.
 */
import { describe, expect, test } from 'vitest';
import { grossMargins } from './dashboard';
import {
  buildPriceWaterfall,
  computeContributionMargin,
  computeTargetPrices,
  evaluateMarginGovernance,
  roundTo,
  sumSellingCostPct,
  sumTaxPct,
} from './priceFormation';
import { fiscalRuleFor, simulatePrice } from './simulation';
import { editedPrice, newTableItem, repricedItem, summaryOf } from './tableItems';
import { ctuOf, firstCosts, latestCosts, openingParts } from './unitCost';

/**
 * With a fee of 1 the selling costs come to 3 + 4 + 2 + 1 = 10 percent; the margin and discount
 * limits take no part in that sum.
 */
const policy = {
  comissao_pct: 3,
  rebate_pct: 4,
  verba_pct: 2,
  mc_min_pct: 10,
  mc_alvo_pct: 20,
  desconto_max_sem_aprovacao_pct: 5,
  desconto_max_com_aprovacao_pct: 15,
};
/**
 * Adds up to 18 + 1.65 + 0.35 = 20 percent of taxes.
 */
const rule = { icms_pct: 18, pis_pct: 1.65, cofins_pct: 0.35, ipi_pct: 0 };
const cost = { produto_id: 'p', ctu: 10, cmu: 8, clu: 2, csu: 0, data_calculo: '2026-01-01T00:00:00Z' };

describe('how a price is formed', () => {
  // Halves go up towards positive infinity, not away from zero, so -0.125 becomes -0.12.
  test.each([
    [0.125, 0.13],
    [-0.125, -0.12],
  ])('%d is rounded to %d', (value, rounded) => expect(roundTo(value, 2)).toBe(rounded));

  // A price is the cost divided by the share left after selling costs, taxes and margin: 10 / (1 -
  // 0.4) = 16.67. When the shares reach 100 percent, as 30 + 40 + 30 do, no price can satisfy them
  // and the result is 0.
  test.each([
    { name: 'the usual case', dvPct: 10, impPct: 20, mcMinPct: 10, mcAlvoPct: 20, prices: [16.67, 20] },
    {
      name: 'nothing left for the target',
      dvPct: 30,
      impPct: 40,
      mcMinPct: 10,
      mcAlvoPct: 30,
      prices: [50, 0],
    },
  ])('minimum and target: $name', ({ prices: [precoMin, precoAlvo], ...basis }) =>
    expect(computeTargetPrices({ ctu: 10, ...basis })).toEqual({ precoMin, precoAlvo }),
  );

  test('a negative IPI takes nothing off the taxes, a positive one adds', () => {
    expect(sumTaxPct({ ...rule, ipi_pct: -5 })).toBe(20);
    expect(sumTaxPct({ ...rule, ipi_pct: 5 })).toBe(25);
    expect(sumSellingCostPct(policy, 1)).toBe(10);
  });

  // At a price of 50 the 10 and 20 percent take 15, so 50 - 50 - 15 leaves -15, or -30 percent of
  // the price. At a price of 0 the percentage is 0 instead of a division by zero.
  test.each([
    [100, 50, { mcValor: 20, mcPct: 20 }],
    [50, 50, { mcValor: -15, mcPct: -30 }],
    [0, 50, { mcValor: -50, mcPct: 0 }],
  ])('the margin of %d at a cost of %d', (price, ctu, margin) =>
    expect(computeContributionMargin(price, ctu, 10, 20)).toEqual(margin),
  );

  test('rebate and allowance come off the invoice, the rest off the net price', () => {
    const steps = buildPriceWaterfall(100, 10, 10, 0, 10, 0, 20, 30);
    // The discount leaves 90 and the 10 percent rebate is taken from that, leaving 81. Commission
    // and taxes are then 10 and 20 percent of 81, not of 100, and 81 - 8.1 - 16.2 - 30 = 26.7.
    expect(steps.map(({ valor }) => valor)).toEqual([100, -10, 90, -9, 0, 81, -8.1, 0, -16.2, -30, 26.7]);
    // The last share is measured against the net price: 26.7 / 81 is about 32.96 percent, rounded
    // to 33.
    expect(steps.at(-1)!.percentual).toBe(33);
    const givenAway = buildPriceWaterfall(100, 100, 10, 0, 10, 0, 20, 30).at(-1)!;
    expect(givenAway).toMatchObject({ valor: -30, percentual: 0 });
  });

  // The order of the checks decides the reason given: minimum margin, maximum discount, target
  // margin, then the discount limit without approval. The first row breaks two blocking limits and
  // reports the margin. A value equal to its limit passes, as the last row shows with 15 and 7.5.
  test.each([
    [4.5, 20, 'BLOQUEADO', 'Margem de contribuição (4.5%) abaixo do mínimo permitido (5%)'],
    [20, 20, 'BLOQUEADO', 'Desconto (20.0%) acima do máximo permitido (15%)'],
    [12, 15, 'REQUER_APROVACAO', 'Margem de contribuição (12.0%) abaixo do alvo (15%)'],
    [15, 15, 'REQUER_APROVACAO', 'Desconto (15.0%) acima do limite sem aprovação (7.5%)'],
    [15, 7.5, 'LIBERADO', null],
  ])('a margin of %d with a discount of %d', (margin, discount, status, motivo) =>
    expect(evaluateMarginGovernance(margin, 5, 15, discount, 7.5, 15)).toEqual({ status, motivo }),
  );
});

test('a simulation judges the discounted price, and keeps the extra rebate out of the selling costs', () => {
  const offer = { price: 100, discountPct: 20, extraRebatePct: 5 };
  // The net price is 80, of which 30 percent and the cost of 40 leave 16, or 20 percent. The extra
  // rebate is 5 percent of 80, hence the line of -4, while dvPct stays at 10.
  const result = simulatePrice(offer, { ctu: 40, policy, rule, feePct: 1 });
  expect(result).toMatchObject({ dvPct: 10, impPct: 20, precoLiquido: 80, mcValor: 16, mcPct: 20 });
  expect(result.governanca.motivo).toBe('Desconto (20.0%) acima do máximo permitido (15%)');
  expect(result.waterfall.find(({ label }) => label === 'Rebate')!.valor).toBe(-4);
});

test('the tax rule follows the way to the customer, and is the first one where none fits', () => {
  const rules = ['SP-MG', 'SP-RJ', 'PR-RJ', 'SP-SP'].map((way) => ({
    uf_origem: way.slice(0, 2),
    uf_destino: way.slice(3),
  }));
  const settings = { taxa_cobranca_pct: null, uf_origem_padrao: 'SP' };
  expect(fiscalRuleFor(rules, settings, { uf: 'RJ' })).toBe(rules[1]);
  expect(fiscalRuleFor(rules, settings, { uf: 'BA' })).toBe(rules[0]);
  // Without a customer the destination is the home state, which picks SP-SP; without settings
  // there is no home, so the next case falls back to the first rule.
  expect(fiscalRuleFor(rules, settings, null)).toBe(rules[3]);
  expect(fiscalRuleFor(rules, null, { uf: 'RJ' })).toBe(rules[0]);
  expect(fiscalRuleFor([], settings, null)).toBeUndefined();
  // The ended copy stands first and fits the way, so only its end date keeps it from being chosen.
  const ended = { ...rules[1]!, vigencia_fim: '2027-02-28' };
  expect(fiscalRuleFor([ended, ...rules], settings, { uf: 'RJ' }, '2027-03-01')).toBe(rules[1]);
});

describe('items of a table', () => {
  test('begin under the policy, and keep its conditions when the cost changes', () => {
    const item = newTableItem(cost, { policy, rule, feePct: 1 });
    expect(item).toMatchObject({ preco_min: 16.67, preco_alvo: 20, mc_min_pct: 10, ctu_snapshot: 10 });
    // The components keep the unrounded price, 10 / 0.6, beside the item's own 16.67.
    expect(item.componentes_json).toMatchObject({
      dv_pct: 10,
      imp_pct: 20,
      preco_min: 10 / 0.6,
      preco_max: null,
    });
    // The 99 and 79.4 stand for values typed by hand. Repricing ignores them and reads the kept
    // components: 20 / 0.6 = 33.33 and 20 / 0.5 = 40.
    const repriced = repricedItem({ id: 'i', ...item, preco_alvo: 99, mc_alvo_pct: 79.4 } as never, {
      ...cost,
      ctu: 20,
    });
    expect(repriced).toMatchObject({ preco_min: 33.33, preco_alvo: 40, mc_alvo_pct: 20, ctu_snapshot: 20 });
    expect(repriced.componentes_json).toMatchObject({ dv_pct: 10, mc_alvo_pct: 20, ctu: 20 });
  });

  test('a typed price changes its own margin alone', () => {
    const item = { ctu_snapshot: 50, componentes_json: { dv_pct: 10, imp_pct: 20 } };
    const typed = editedPrice(item, 'preco_min', 50);
    expect(typed).toEqual({ preco_min: 50, mc_min_pct: expect.closeTo(-30) });
    expect(editedPrice(item, 'preco_alvo', 0)).toEqual({ preco_alvo: 0, mc_alvo_pct: 0 });
  });

  test('a missing target price counts as none in the summary', () => {
    const items = [
      { preco_alvo: null, mc_alvo_pct: null },
      { preco_alvo: 10, mc_alvo_pct: 20 },
    ];
    expect(summaryOf(items)).toEqual({ count: 2, meanPrice: 5, meanMargin: 10, lowest: 0, highest: 10 });
  });
});

describe('unit costs', () => {
  test('are the sum of their parts, and the newest one counts', () => {
    const parts = { cmu: 10, clu: 2, csu: 1, custo_perda: 0.5, custo_estoque: 0.3, custo_prazo: 0.2 };
    expect(ctuOf(parts)).toBe(14);
    const newer = { ...cost, data_calculo: '2026-02-01T00:00:00Z' };
    expect(latestCosts([cost, newer]).get('p')).toBe(newer);
    // A part of 0 in a known cost is kept; the catalog's 12.5 steps in only when there is no such
    // part.
    expect(openingParts({ id: 'p', custo: 12.5 }, undefined)).toMatchObject({ cmu: 12.5, clu: 0 });
    expect(openingParts({ id: 'p', custo: 12.5 }, { cmu: 0, clu: 1 })).toMatchObject({ cmu: 0, clu: 1 });
  });

  test('a first cost comes from the price only where no cost is registered', () => {
    const products = [
      { id: 'a', custo: null, preco_base: 12.5 },
      { id: 'b', custo: 0, preco_base: 12.5 },
      { id: 'c', custo: 7, preco_base: 12.5 },
    ];
    expect(firstCosts(products, new Set(['c']))).toMatchObject([
      { produto_id: 'a', cmu: 12.5, ctu: 12.5 },
      { produto_id: 'b', cmu: 12.5, ctu: 12.5 },
    ]);
    expect(() => firstCosts(products, new Set(['a', 'b', 'c']))).toThrow(
      'Todos os produtos já possuem CTU calculado',
    );
    // This product has neither cost nor price, so it can't get a first cost. Beside a covered
    // product it changes the message, and alone it leaves nothing usable at all.
    const free = { id: 'd', custo: 0, preco_base: 0 };
    expect(() => firstCosts([products[0]!, free], new Set(['a']))).toThrow('não têm custo nem preço');
    expect(() => firstCosts([free], new Set())).toThrow('Nenhum produto com custo válido encontrado');
  });

  test('a cost of nothing stands among the lowest margins, but in no average', () => {
    const product = { codigo: '1', nome: 'Arroz', preco_base: 10 };
    // The product at 10 with a cost of 12 gives (10 - 12) / 10 = -20 percent. The zero cost gives
    // 100 percent and is left out of both means, and the cost whose product is not in the list is
    // dropped.
    const margins = grossMargins(
      [
        { id: '1', produto_id: 'a', ctu: 0 },
        { id: '2', produto_id: 'b', ctu: 12 },
        { id: '3', produto_id: 'gone', ctu: 99 },
      ],
      [
        { ...product, id: 'a' },
        { ...product, id: 'b' },
      ],
    );
    expect(margins).toMatchObject({ meanPct: -20, meanPerSku: -2, negative: 1 });
    expect(margins.lowest.map(({ margin }) => margin)).toEqual([-20, 100]);
  });
});
