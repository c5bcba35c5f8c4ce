/*
 * Pins down the pure rules of the order detail: which status moves and deeds an order offers, and
 * how its distances, payment terms, taxed totals and map links come out. The tables feed small
 * literal orders straight into the functions, so no backend or rendering takes part.
 */
import { expect, test } from 'vitest';
import type { StoredLine } from '@/orders/entry/rules/opening/storedOrder';
import type { PedidoListRow } from '../../list/rules/orderRow';
import { conditionText, formatDistance, mapLinks, totalsWithTaxes } from './orderFacts';
import { orderActionsFor } from './statusChanges';

test.each([
  ['pending_approval', 'pending', ['approved', 'cancelled'], true, false],
  ['sent_to_erp', 'pending', [], false, false],
  ['cancelled', 'cancelled', [], false, true],
  ['shipped', 'shipped', ['delivered'], false, false],
  ['draft', 'draft', ['pending', 'cancelled'], true, true],
])('what an order in %s offers', (stored, shown, targets, canEdit, canDelete) => {
  expect(orderActionsFor({ status: stored })).toMatchObject({ shown, targets, canEdit, canDelete });
});

// With envio_erp_desde set, approval is the one forward step left, so the administrator's approved
// order loses shipped and keeps cancelled. With enviado_erp_em alone, shipping stays possible.
test.each([
  [{ status: 'pending', envio_erp_desde: '2026-03-10' }, false, ['approved']],
  [{ status: 'approved', envio_erp_desde: '2026-03-10' }, true, ['cancelled']],
  [{ status: 'approved', enviado_erp_em: '2026-03-10' }, false, ['shipped']],
])(
  'what the ERP holds is not edited, and cancelled by administrators only: %o',
  (order, isAdmin, targets) => {
    expect(orderActionsFor(order, isAdmin)).toMatchObject({ targets, canEdit: false, canDelete: false });
  },
);

// The unit is chosen before rounding: 0.9996 km is below 1, so it becomes 999.6 and reads 1000 m,
// not 1.0 km.
test.each([
  [0.457, '457 m'],
  [0.9996, '1000 m'],
  [1, '1.0 km'],
  [1.25, '1.3 km'],
])('%f km reads %s', (kilometres, text) => {
  expect(formatDistance(kilometres)).toBe(text);
});

test('a condition without description shows its code alone', () => {
  expect(conditionText({ codigo: '28', descricao: '' })).toBe('28');
  expect(conditionText({ codigo: '28', descricao: '28 dias' })).toBe('28 - 28 dias');
  expect(conditionText({ codigo: null, descricao: 'À vista' })).toBe('À vista');
});

// ST is 100 × 1.5 × 18 % − 100 × 12 % = 15 and IPI is 5, hence 120 with ST and 105 without. The
// map is keyed by the code as text, though the tax row holds a number.
test('the lines carry ST only for a customer who pays it', () => {
  const line = { id: 'l', produto_codigo: '7', valor_total: 100, is_bonificado: false } as StoredLine;
  const tax = { produto_codigo: 7, pc_margem_va: 50, pc_aliq_icms_st: 18, pc_ipi: 5, pc_icms_int: 12 };
  const totalFor = (paysST: boolean) => totalsWithTaxes([line], new Map([['7', tax]]), paysST).get('l');
  expect([totalFor(true), totalFor(false)]).toEqual([120, 105]);
});

// A known position wins over the address; with neither, the position link remains and just the
// route is null.
test('the way to a customer without a position leads to the address', () => {
  const place = { latitude: -22.9, longitude: -47.1, cliente_latitude: null, cliente_longitude: null };
  const linksOf = (fields: Partial<PedidoListRow>) => mapLinks({ ...place, ...fields } as PedidoListRow);
  expect(linksOf({ cliente_endereco: 'Rua A, 1 & 2' })?.route).toMatch(
    /\/dir\/-22\.9,-47\.1\/Rua%20A%2C%201%20%26%202$/,
  );
  expect(linksOf({ cliente_latitude: -23, cliente_longitude: -47 })?.route).toMatch(/\/-23,-47$/);
  expect(linksOf({ cliente_endereco: null })?.route).toBeNull();
  expect(linksOf({ latitude: null })).toBeNull();
});
