/*
 * Checks the score of an order against the mandatory mix: percentage and status first, then which
 * entries and items count at all.
 */
import { expect, test } from 'vitest';
import { idealMixScore } from './idealMixScore';

const line = (id: string, tipo_item = 'BASE') => ({ linha_produto_id: id, tipo_item });
const item = (produto_id: string, linha_produto_id: string | null, quantidade = 1) => ({
  produto_id,
  produto_nome: produto_id,
  linha_produto_id,
  quantidade,
});
/**
 * Only l1 has a name, so l2 shows the fallback for unknown lines.
 */
const names = new Map([['l1', 'Bebidas']]);

// 1 of 8 is 12.5 %, which rounds up to 13. The 80 and the 50 sit exactly on the limits of their
// status.
test.each([
  { held: 4, of: 5, percentual: 80, status: 'VERDE' },
  { held: 1, of: 2, percentual: 50, status: 'AMARELO' },
  { held: 1, of: 8, percentual: 13, status: 'VERMELHO' },
])('$held of $of mandatory lines score $percentual %', ({ held, of, ...expected }) => {
  const lines = Array.from({ length: of }, (_, n) => line(`l${n}`));
  const items = lines.slice(0, held).map(({ linha_produto_id }, n) => item(`p${n}`, linha_produto_id));
  expect(idealMixScore(items, lines, [], names)).toMatchObject({
    ...expected,
    itensBaseFaltantes: of - held,
  });
});

test('products count beside lines; what is optional, or ordered zero times, does not', () => {
  const products = [{ produto_id: 'p9', tipo_item: 'BASE', produto: null }];
  // l1 is held, l2 was ordered zero times, l3 is optional, and p9 is held: 2 of 3 give 67.
  const score = idealMixScore(
    [item('p1', 'l1'), item('p2', 'l2', 0), item('p9', null), item('p9', null, 5)],
    [line('l1'), line('l2'), line('l3', 'COMPLEMENTAR')],
    products,
    names,
  );
  expect(score).toMatchObject({ percentual: 67, totalBase: 3 });
  expect(score?.detalhes.map(({ nome, atendido }) => [nome, atendido])).toEqual([
    ['Bebidas', true],
    ['Linha desconhecida', false],
    ['Produto desconhecido', true],
  ]);
  // p9 stands in the order twice, but a product entry lists just the first item.
  expect(score?.detalhes[2]?.itensNoPedido).toHaveLength(1);
  expect(idealMixScore([], [line('l3', 'COMPLEMENTAR')], [], names)).toBeNull();
});
