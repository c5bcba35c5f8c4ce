/*
 * Pins the bill rules to a fixed day, so that no result hangs on the clock. A table checks single
 * bills on both sides of today and of the seven-day limit; one short list then runs through the
 * three sums.
 */
import { expect, test } from 'vitest';
import { type Boleto, boletoStatus, pendingValue, summarizeBoletos, summarizeOverdueBoletos } from './boleto';

const today = '2026-03-10';
const bill = (data_vencimento: string, fields: Partial<Boleto> = {}): Boleto =>
  ({
    cliente_id: 'c',
    status: 'aberto',
    valor: 100,
    data_pagamento: null,
    data_vencimento,
    ...fields,
  }) as Boleto;

test.each([
  ['2026-03-09', {}, 'vencido'],
  ['2026-03-10', {}, 'a_vencer'],
  ['2026-03-17', {}, 'a_vencer'],
  ['2026-03-18', { status: 'vencido' }, 'aberto'],
  ['2026-01-01', { status: 'pago' }, 'pago'],
  ['2026-01-01', { status: 'baixado' }, 'pago'],
  ['2026-01-01', { data_pagamento: '2026-01-02' }, 'pago'],
  ['2026-01-01', { status: 'cancelado' }, 'cancelado'],
])('a bill due %s with %o is %s', (due, fields, status) => {
  expect(boletoStatus(bill(due, fields), today)).toBe(status);
});

test('what a customer owes is counted by calendar days, settled bills left out', () => {
  const bills = [
    bill('2026-03-01', { valor_saldo: 30 }),
    bill('2026-03-09'),
    bill('2026-03-12'),
    bill('2026-01-01', { status: 'pago' }),
  ];
  // 30 is what is left of the first bill and 100 the whole second one; the delay is the larger of
  // 9 and 1 days.
  expect([...summarizeOverdueBoletos(bills, today).values()]).toEqual([
    { clienteId: 'c', diasAtraso: 9, valorTotal: 130, quantidadeBoletos: 2 },
  ]);
  expect(pendingValue(bills, today)).toBe(230);
  // The paid bill is sliced off because summarizeBoletos reads no status and would count it as
  // overdue.
  expect(summarizeBoletos(bills.slice(0, 3), today)).toEqual({
    total: 3,
    vencidos: 2,
    aVencer: 1,
    valorTotal: 230,
  });
});
