/*
 * Checks the mix analysis on one small customer history, and the limits at which the coverage
 * changes its tone.
 */
import { expect, test } from 'vitest';
import { analyseMix, type BoughtItem, coverageTone, type MixLine } from './clientMix';

const line = (linha_produto_id: string, quantidade_sugerida: number | null = 1): MixLine => ({
  linha_produto_id,
  quantidade_sugerida,
  linha: { nome: linha_produto_id, cor: null },
});
const item = (
  produto_id: string,
  linha_produto_id: string | null,
  data_pedido = '2026-01-05',
): BoughtItem => ({
  produto_id,
  linha_produto_id,
  data_pedido,
  valor_total: 10,
});

test('a line is reached by different products, not by buying one twice', () => {
  // Line a wants 2 products and got p1 twice, which is one product worth 20. Line b suggests 0,
  // which counts as 1, so p2 reaches it. Line c has no purchase: 1 of 3 lines gives 33.
  const analysis = analyseMix(
    [line('a', 2), line('b', 0), line('c')],
    [
      { produto_id: 'solto', produto: null },
      { produto_id: 'nunca', produto: null },
    ],
    [item('p1', 'a'), item('p1', 'a', '2026-02-01'), item('p2', 'b'), item('solto', null)],
  );
  expect(analysis).toMatchObject({ cobertura_geral: 33, total_linhas_atingidas: 1 });
  expect(analysis.linhas[0]).toMatchObject({
    produtos_comprados: 1,
    valor_comprado: 20,
    ultima_compra: '2026-02-01',
    atingido: false,
  });
  // A product without a line still counts as bought.
  expect(analysis.produtos_recomendados.map(({ ja_comprou }) => ja_comprou)).toEqual([true, false]);
});

test.each([
  [80, 'success'],
  [50, 'warning'],
  [49, 'danger'],
])('%i %% reads as %s', (percent, tone) => expect(coverageTone(percent)).toBe(tone));
