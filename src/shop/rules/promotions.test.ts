/*
 * Pins the rules for coupons, campaigns and accepted payments at their edges. One valid coupon and
 * one fixed moment serve the date and coupon tests, and each refused case spoils a single field,
 * so the message can come from that field alone. Nothing here depends on the clock of the machine.
 */
import { expect, test } from 'vitest';
import { acceptedPayments } from './orders';
import {
  couponRefusal,
  dayOf,
  discountedPrice,
  endOfDay,
  isRunning,
  lojaCampaignDiscount,
  startOfDay,
} from './promotions';

/**
 * Stands right at its limits: one use is left of five, and the minimum equals the subtotal of 50
 * that the cases pass in.
 */
const coupon = {
  ativo: true,
  data_inicio: startOfDay('2026-05-01'),
  data_fim: endOfDay('2026-05-10') as string | null,
  limite_uso: 5 as number | null,
  usos_realizados: 4,
  valor_minimo_pedido: 50,
};
/**
 * In UTC this is already 02:30 on the 11th, so reading the day in UTC would end the promotion too
 * early.
 */
const tenthAtNight = new Date('2026-05-10T23:30:00-03:00');

test('a promotion until the 10th holds until the 10th ends in Brazil', () => {
  expect(isRunning(coupon, tenthAtNight)).toBe(true);
  expect(isRunning(coupon, new Date('2026-05-11T00:00:00-03:00'))).toBe(false);
  expect([dayOf(coupon.data_inicio), dayOf(coupon.data_fim!)]).toEqual(['2026-05-01', '2026-05-10']);
});

// A minimum of 50.01 refuses an order of 50, while exactly 50 passes. A limit of 0 lets nine uses
// through.
test.each([
  ['none of this code', null, 'Cupom não encontrado'],
  ['switched off', { ...coupon, ativo: false }, 'Cupom não encontrado'],
  ['over', { ...coupon, data_fim: endOfDay('2026-05-09') }, 'Cupom expirado'],
  ['to come', { ...coupon, data_inicio: startOfDay('2026-05-11') }, 'Cupom ainda não está ativo'],
  ['used up', { ...coupon, usos_realizados: 5 }, 'Cupom esgotado'],
  ['for larger orders', { ...coupon, valor_minimo_pedido: 50.01 }, 'Pedido mínimo: R$50.01'],
  ['without limit and end', { ...coupon, limite_uso: 0, usos_realizados: 9, data_fim: null }, null],
  ['good', coupon, null],
])('a coupon that is %s', (_, one, refusal) => {
  expect(couponRefusal(one, 50, tenthAtNight)).toBe(refusal);
});

// The banner and the 0 % campaign are passed over, so 10 wins over the later 20. Category names
// match by exact case: "bebidas" misses them and falls to the product campaign's 5. A discount of
// 120 % stops at a price of 0.
test('the first campaign that means a product counts, also where a later one gives more', () => {
  const campaign = { tipo: 'desconto_categoria', categoria_filtro: 'Bebidas', produto_ids: null };
  const campaigns = [
    { ...campaign, tipo: 'banner', desconto_percentual: 50 },
    { ...campaign, desconto_percentual: 0 },
    { ...campaign, desconto_percentual: 10 },
    { ...campaign, desconto_percentual: 20 },
    { ...campaign, tipo: 'desconto_produto', desconto_percentual: 5, produto_ids: ['p1'] },
  ];
  expect(lojaCampaignDiscount(campaigns, 'p1', 'Bebidas')).toBe(10);
  expect(lojaCampaignDiscount(campaigns, 'p1', 'bebidas')).toBe(5);
  expect(lojaCampaignDiscount(campaigns, 'p2', null)).toBe(0);
  expect([discountedPrice(17.5, 10), discountedPrice(19.99, 10), discountedPrice(5, 120)]).toEqual([
    15.75, 17.99, 0,
  ]);
});

// Only the card depends on being switched on here; cash is offered without any setting.
test('a shop without a card machine takes cash and PIX', () => {
  const values = acceptedPayments({ aceita_pix: true, aceita_cartao: false }).map(({ value }) => value);
  expect(values).toEqual(['pix', 'dinheiro']);
});
