/*
 * Pins the tone and percentage rules at their limits, where a changed comparison would show first.
 */
import { expect, test } from 'vitest';
import { changeText, conversionTone, delayTone, recencyTone } from './clienteSaude';

const compra = { ticket_medio: 0, qtd_pedidos: 1, positivado_mes: false };

// The limit for a usual 30 days is 45, and 45 itself still passes. Without a rhythm, 50 passes and
// 61 warns.
test.each([
  [50, 30, 'danger'],
  [45, 30, 'success'],
  [50, null, 'success'],
  [61, 0, 'warning'],
  [null, 30, undefined],
])('%s days without an order, usually one every %s: %s', (recencia_dias, frequencia_media_dias, tone) => {
  expect(recencyTone({ ...compra, recencia_dias, frequencia_media_dias })).toBe(tone);
});

test.each([
  [110, 100, '+10.0%'],
  [90, 100, '-10.0%'],
  [100, 100, '0.0%'],
  [100, 0, null],
])('%s against %s is %s', (current, base, text) => expect(changeText(current, base)).toBe(text));

test('delays and visits without orders stand out', () => {
  expect([0, 1, 30, 31].map(delayTone)).toEqual(['success', 'warning', 'warning', 'danger']);
  const visits = (conversao: number, visitas_mes: number) =>
    conversionTone({ conversao, visitas_mes, visitas_com_pedido: 0 });
  // Half is already a success, and no visits at all give no tone instead of a warning.
  expect([visits(0.5, 2), visits(0.49, 4), visits(0, 0)]).toEqual(['success', 'warning', undefined]);
});
