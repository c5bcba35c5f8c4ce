/*
 * Checks the two lookups for the highest discount: the ceiling by seller and product, and the one
 * by state and order value. Both run on plain rows, without a backend. The seller rows are always
 * asked for 'ana' with two products, and a product missing from the answer has no ceiling.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { findDescontoMaximoUfValor, resolveDescontoMaximoOffline } from './ceilings';

const row = (vendedor_id: string | null, produto_id: string | null, percentual_desconto: number) => ({
  vendedor_id: vendedor_id === null ? null : asVendedorId(vendedor_id),
  produto_id,
  percentual_desconto,
});
const everybody = row(null, null, 15);
const ana = row('ana', null, 10);
const water = row(null, 'agua', 20);

test.each([
  {
    name: "the seller's own before the product's",
    rows: [everybody, ana, water],
    expected: { agua: 10, suco: 10 },
  },
  {
    name: 'seller and product first',
    rows: [everybody, ana, row('ana', 'agua', 30)],
    expected: { agua: 30, suco: 10 },
  },
  {
    name: "another seller's rule does not count",
    rows: [row('rui', null, 1), water],
    expected: { agua: 20 },
  },
  {
    name: '0 forbids, 100 frees',
    rows: [row(null, 'agua', 0), row('ana', 'suco', 100), everybody],
    expected: { agua: 0 },
  },
])('ceiling per product: $name', ({ rows, expected }) => {
  // `toEqual` compares the whole record: 'suco' at 100 percent has to be absent, not listed as
  // 100.
  expect(resolveDescontoMaximoOffline(rows, asVendedorId('ana'), ['agua', 'suco'])).toEqual(expected);
});

/**
 * Both bands of 1000 fit SP at 800, and the tie goes to the larger discount, 8 rather than 5. At
 * 2000 only the band of 5000 is left.
 */
const bands = [
  { sg_uf: 'SP', vl_pedido: 5000, vl_desconto: 3 },
  { sg_uf: 'SP', vl_pedido: 1000, vl_desconto: 5 },
  { sg_uf: '', vl_pedido: 1000, vl_desconto: 8 },
];

test.each([
  { uf: 'SP', value: 800, expected: 8 },
  { uf: 'sp ', value: 2000, expected: 3 },
  { uf: 'SP', value: 5000, expected: 3 },
  { uf: 'SP', value: 6000, expected: null },
  { uf: 'RJ', value: 2000, expected: null },
  { uf: '', value: 100, expected: null },
])('ceiling in $uf for an order of $value: $expected', ({ uf, value, expected }) => {
  expect(findDescontoMaximoUfValor(bands, uf, value)).toBe(expected);
});
