/*
 * Checks how mixCoverage rounds and where the bands begin, then the order and the summary over
 * four customers.
 */
import { expect, test } from 'vitest';
import { bandOf, type CustomerCount, mixCoverage } from './coverage';

/**
 * mixCoverage reads just these two counts, so the cast leaves out the rest.
 */
const customer = (produtos_comprados: number, produtos_total: number) =>
  ({ produtos_comprados, produtos_total }) as CustomerCount;

// 1 of 200 is 0.5 %, rounds up to 1 and is still baixa; 1 of 201 rounds down to 0.
test.each([
  [2, 3, 67, 'media'],
  [1, 8, 13, 'baixa'],
  [1, 200, 1, 'baixa'],
  [1, 201, 0, 'zero'],
  [4, 5, 80, 'alta'],
  [79, 100, 79, 'media'],
])('%i of %i is %i %%, %s', (bought, total, percent, band) => {
  const [covered] = mixCoverage([customer(bought, total)]).clientes;
  expect(covered!.cobertura_percentual).toBe(percent);
  expect(bandOf(percent)).toBe(band);
});

test('the summary counts each customer once', () => {
  const { resumo, clientes } = mixCoverage([customer(0, 4), customer(4, 4), customer(1, 4), customer(2, 4)]);
  expect(clientes.map(({ cobertura_percentual }) => cobertura_percentual)).toEqual([100, 50, 25, 0]);
  // The average is (100 + 50 + 25 + 0) / 4 = 43.75, rounded to 44.
  expect(resumo).toEqual({
    total_clientes: 4,
    media_cobertura: 44,
    clientes_cobertura_alta: 1,
    clientes_cobertura_media: 1,
    clientes_cobertura_baixa: 1,
    clientes_sem_compra: 1,
  });
});
