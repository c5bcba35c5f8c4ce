/*
 * Checks the steps of editing a combo without any backend: adding a line, changing its unit,
 * ticking group products and naming the first fault that blocks saving. Each step returns its
 * result instead of changing its input, so the tests can chain them.
 */
import { expect, test } from 'vitest';
import { addComboLine, mixBonusFault, toggleGroupEntry, unitChange } from './comboDraft';

const product = (id: string, preco_base = 10) => ({ id, codigo: id, nome: id, preco_base });

test('a product enters a combo once, under the operation of the line above, and its unit sets the price', () => {
  const [first] = addComboLine([], product('agua'), '1');
  const lines = addComboLine([{ ...first!, operacao_codigo: '9' }], product('suco'), '2');
  expect(lines.map((line) => line.operacao_codigo)).toEqual(['9', '9']);
  // The product agua is already in, so the new id 3 adds nothing and the length stays 2.
  expect(addComboLine(lines, product('agua'), '3')).toHaveLength(2);

  const units = [{ unidade_id: 'cx', fator_conversao: 12, preco: null }];
  // With no price of its own the unit costs the base price times its factor: 10 × 12 = 120.
  expect(unitChange(first!, 'cx', units)).toEqual({ unidade_id: 'cx', preco_unitario: 120 });
  // Since kg is not among the units, the change leaves the price out and the line keeps its own.
  expect(unitChange(first!, 'kg', units)).toEqual({ unidade_id: 'kg' });
});

test('products ticked in a row share the operation', () => {
  const one = toggleGroupEntry([], 'a').map((entry) => ({ ...entry, operacao: '5' }));
  const three = toggleGroupEntry(toggleGroupEntry(one, 'b'), 'c');
  expect(three.map((entry) => entry.operacao)).toEqual(['5', '5', '5']);
  expect(toggleGroupEntry(three, 'b').map((entry) => entry.produto_id)).toEqual(['a', 'c']);
});

const bonus = [{ produto_id: 'a', preco_unitario: 0 }];
const tier = (sold: number | null, granted = 1, itens = bonus) => ({
  qtd_venda_minima: sold,
  qtd_bonus_maxima: granted,
  itens,
});

// Each faulty row passes the checks that come before its own in mixBonusFault; the last row shows
// that tiers need not be sorted.
test.each([
  { faixas: [tier(null)], fault: 'Toda faixa precisa de quantidade mínima > 0' },
  { faixas: [tier(5, 0)], fault: 'Toda faixa precisa de quantidade bonificada máxima > 0' },
  { faixas: [tier(50), tier(50)], fault: 'Faixas com quantidades vendidas repetidas' },
  { faixas: [tier(50, 1, [])], fault: 'Cada faixa precisa de pelo menos 1 produto bonificável' },
  { faixas: [tier(100), tier(25)], fault: null },
])('mix-bonus combo: $fault', ({ faixas, fault }) => {
  expect(mixBonusFault({ codigo: 'C', nome: 'C', produtos_elegiveis_ids: ['a'], faixas })).toBe(fault);
});
