/*
 * Checks the summary and the ranking of smart order figures with small hand-made rows.
 */
import { expect, test } from 'vitest';
import { type KpiRow, smartOrderRanking, smartOrderSummary } from './smartOrderKpis';

/**
 * Each row starts with 4 orders, 10 suggested items and a suggested sum of 100, so a test names
 * only the figures it is about.
 */
const row = (vendedor_id: string, figures: Partial<KpiRow>) =>
  ({
    vendedor_id,
    total_pedidos: 4,
    pedidos_com_sugestao: 2,
    total_itens_sugeridos: 10,
    itens_aceitos: 0,
    itens_editados: 0,
    itens_zerados: 0,
    soma_sugerido: 100,
    soma_comprado: 0,
    soma_erro_absoluto: 0,
    total_nbo_exibidos: 0,
    nbo_aceitos: 0,
    mix_score_medio: 0,
    ...figures,
  }) as KpiRow;

test('nobody with figures is not the same as somebody without any', () => {
  expect(smartOrderSummary([], null)).toBeNull();
  expect(smartOrderSummary([row('ana', {})], 'bia')).toMatchObject({ total_pedidos: 0, acuracia: 0 });
});

// The error of 250 against 200 suggested would give 100 - 125 = -25, which is held at 0. Over 20
// items the mean error is 250 / 20 = 12.5, and the mix score is (80 + 40) / 2 = 60.
test('a larger error than what was suggested is no accuracy at all, never less', () => {
  const rows = [
    row('ana', { soma_erro_absoluto: 250, mix_score_medio: 80 }),
    row('bia', { mix_score_medio: 40 }),
  ];
  expect(smartOrderSummary(rows, null)).toMatchObject({
    acuracia: 0,
    erroMedioAbsoluto: 12.5,
    taxaAdocaoPedidos: 50,
    mixScoreMedio: 60,
  });
});

test('the ranking goes by accepted items', () => {
  const rows = [row('ana', { itens_aceitos: 3 }), row('bia', { itens_aceitos: 5 })];
  expect(
    smartOrderRanking(rows, (id) => ((id as string) === 'bia' ? 'Bia' : undefined)).map((one) => [
      one.vendedor_nome,
      one.taxa_aceitacao,
    ]),
  ).toEqual([
    ['Bia', 50],
    ['Desconhecido', 30],
  ]);
});
