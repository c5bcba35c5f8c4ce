/*
 * Pins down the arithmetic of mixIndicators with small sums whose results can be checked by hand.
 * The tests share three lines, an empty month, one seller and one order, and each spreads these
 * and overrides just what it is about. Expected figures therefore depend on the shared values: a
 * change to the seller moves the index in two tests.
 */
import { expect, test } from 'vitest';
import { type MixSums, mixIndicators, ticketChange } from './indicators';

/**
 * The position becomes ordem, so basica sits at place 0 and is the basic line.
 */
const lines = ['basica', 'bebidas', 'premium'].map((id, ordem) => ({ id, nome: id, cor: null, ordem }));
const nothing: MixSums = {
  pedidos: 0,
  faturamento: 0,
  anterior: { pedidos: 0, faturamento: 0 },
  linhas: {},
  vendedores: [],
  recentes: [],
};
/**
 * Scores 75 for mix (3 of 4 items), 50 for the ticket (1000 an order against 2000) and 20 for the
 * margin (200 / 10).
 */
const seller = {
  nome: 'Ana',
  pedidos: 2,
  faturamento: 2000,
  margem: 200,
  quantidade: 10,
  itens: 4,
  premium: 3,
};
/**
 * With 1000 items, a basico of 700 is exactly 70 %.
 */
const order = { numero: '1', cliente: 'Bar', vendedor: 'Ana', valor: 100, data: '2026-05-04', itens: 1000 };

test('a month without orders has zeros, every line and no alert', () => {
  const { kpis, distribuicao, ranking, alertas } = mixIndicators(nothing, lines, []);
  expect(kpis).toMatchObject({ percentualPremium: 0, percentualAderente: 100, ticketMedio: 0 });
  expect(distribuicao.map(({ percentual }) => percentual)).toEqual([0, 0, 0]);
  expect([...ranking, ...alertas]).toEqual([]);
  expect(ticketChange(kpis)).toBe(0);
});

test('shares count sales of lines no longer in use, and only lines with a band can leave it', () => {
  const sums = { ...nothing, linhas: { basica: 50, bebidas: 20, premium: 10, antiga: 20 } };
  const { kpis, distribuicao } = mixIndicators(sums, lines, [
    { linha_produto_id: 'basica', percentual_minimo: 0, percentual_maximo: 50 },
    { linha_produto_id: 'premium', percentual_minimo: 11, percentual_maximo: 100 },
  ]);
  // The line antiga has no row here, yet its 20 stay in the total of 100.
  expect(distribuicao.map(({ percentual }) => percentual)).toEqual([50, 20, 10]);
  expect(kpis.percentualPremium).toBe(30);
  // The basic line at 50 is still within its maximum of 50, bebidas has no band and fits, premium
  // at 10 misses its minimum of 11: 2 of 3.
  expect(Math.round(kpis.percentualAderente)).toBe(67);
});

test('the index weighs mix 40, ticket 30 and margin 30, the best first', () => {
  const { ranking } = mixIndicators(
    {
      ...nothing,
      vendedores: [
        { ...seller, id: 'a' },
        { ...seller, id: 'b', faturamento: 90_000, margem: -500 },
        { ...seller, id: 'c', itens: 0, premium: 0 },
      ],
    },
    lines,
    [],
  );
  // For a: 30 + 15 + 6 = 51. For b the ticket stops at 100 and the margin is -50: 30 + 30 - 15 =
  // 45. For c, without items, mix counts as 50: 20 + 15 + 6 = 41.
  expect(ranking.map(({ vendedorId, iqvTotal }) => [vendedorId, Math.round(iqvTotal)])).toEqual([
    ['a', 51],
    ['b', 45],
    ['c', 41],
  ]);
});

test('the company weighs the index, and only the basic line is left out of the premium ones', () => {
  const sums = { ...nothing, linhas: { basica: 50, bebidas: 50 }, vendedores: [{ ...seller, id: 'a' }] };
  const weights = { iqv_peso_mix: 100, iqv_peso_ticket: 0, iqv_peso_margem: 0 };
  // The lines come in reverse, so this holds only if the basic one is found by ordem and not by
  // position.
  const { kpis, ranking } = mixIndicators(sums, [lines[1]!, lines[0]!], [], weights);
  expect([ranking[0]!.iqvTotal, kpis.percentualPremium]).toEqual([75, 50]);
});

test('an order warns above 70 % of the basic line, not at it', () => {
  const recentes = [700, 701].map((basico) => ({ ...order, id: String(basico), basico }));
  const { alertas } = mixIndicators({ ...nothing, recentes }, lines, []);
  expect(alertas.map(({ pedidoId }) => pedidoId)).toEqual(['701']);
});
