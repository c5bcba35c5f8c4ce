/*
 * Checks the rules by which a held order is explained: which reason is named, which lines count as
 * reduced and how their reduction is worded. `order` and `line` supply plain defaults, so each
 * case names just the fields that matter to it.
 */
import { expect, test } from 'vitest';
import {
  approvalSettingsOf,
  flexColorOf,
  flexedLinesOf,
  type HeldLine,
  type HeldOrder,
  holdReasonOf,
  reductionOf,
  reductionText,
} from './priceApproval';

/**
 * It has remarks but names no reasons, so 'observacao' depends on the setting alone and 'flex' is
 * what remains when nothing else applies.
 */
const order: HeldOrder = {
  id: 'p1',
  numero: 'PED-1',
  data_pedido: '',
  data_entrega: null,
  updated_at: '2026-03-10T12:00:00-03:00',
  valor_total: 100,
  observacoes: 'Entregar cedo',
  motivos_espera: null,
  cliente: null,
  vendedor: null,
};
const line = (fields: Partial<HeldLine>): HeldLine => ({
  id: 'i1',
  quantidade: 1,
  preco_unitario: 10,
  preco_referencia: 10,
  percentual_flexibilidade: 0,
  percentual_desconto: 0,
  valor_total: 50,
  is_bonificado: false,
  produto: null,
  ...fields,
});
const gift = line({ is_bonificado: true });

// The gift is worth 50: over the default limit of 0 it is 'bonus', but 50 is not above 50.
test.each([
  ['a gift above the limit', { controle_bonificacao_ativo: true }, [gift], 'bonus'],
  [
    'a gift at the limit',
    { controle_bonificacao_ativo: true, valor_maximo_bonificacao_sem_aprovacao: 50 },
    [gift],
    'flex',
  ],
  ['remarks that are reviewed', { aprovacao_pedido_com_observacao: true }, [gift], 'observacao'],
  ['neither rule switched on', {}, [gift], 'flex'],
] as const)('held for %s', (_name, stored, lines, reason) => {
  expect(holdReasonOf(order, lines, approvalSettingsOf(stored))).toBe(reason);
});

test('a price below the reference is seen although the line tells of none', () => {
  // 1 - 27.35 / 35 is about 0.2186, hence -21.9% although the stored percentage is 0.
  const cheap = line({ preco_unitario: 27.35, preco_referencia: 35 });
  expect(flexedLinesOf([cheap], 10)).toEqual([cheap]);
  expect(reductionText(reductionOf(cheap))).toBe('-21.9%');
  const blocked = { ...order, observacoes: null, motivos_espera: ['Cliente bloqueado.'] };
  expect(holdReasonOf(blocked, [line({})], approvalSettingsOf({}))).toBe('outro');
  expect(holdReasonOf(blocked, [cheap], approvalSettingsOf({}))).toBe('flex');
});

test('price cut and discount count together', () => {
  // 3 + 2 stays within 10; 8 + 4 passes it though neither does alone.
  const within = line({ percentual_flexibilidade: 3, percentual_desconto: 2 });
  const beyond = line({ percentual_flexibilidade: 8, percentual_desconto: 4 });
  expect(flexedLinesOf([line({}), within, beyond, { ...beyond, is_bonificado: true }], 10)).toEqual([
    within,
    beyond,
  ]);
  expect([within, beyond].map((each) => [flexColorOf(each, 10), reductionText(reductionOf(each))])).toEqual([
    ['yellow', '-5.0%'],
    ['red', '-12.0%'],
  ]);
});
