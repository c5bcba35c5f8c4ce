/*
 * Checks what the ERP receives for an order, both as API bodies and as an SQL script. Two small
 * builders supply a plain line and a plain order, and each case overrides only the fields it is
 * about. Whole outputs are compared with stored files, while tables of cases cover prices, units,
 * portal discounts, operations and gifts. A change of the defaults in the builders therefore
 * shifts the expected numbers of many cases at once.
 */
import { expect, test } from 'vitest';
import { type ErpExportLine, type ErpExportOrder, productUnitCode, surchargeKey } from './erpOrder';
import { buildHeaderInsert, buildMobiletecPayload, MobiletecGenerator } from './mobiletec';

/**
 * With `valor_total` at 0 the price sold is worked out from `preco_unitario` and the discount.
 * Cases that set a total above 0 get total divided by quantity instead.
 */
const line = (fields: Partial<ErpExportLine>): ErpExportLine => ({
  id: 'linha',
  pedido_id: 'p1',
  produto_codigo: '1001',
  quantidade: 1,
  unidade_codigo: 'UN',
  preco_unitario: 10,
  fator_conversao: 1,
  campanha_operacao: null,
  percentual_desconto: 0,
  valor_total: 0,
  preco_tabela: 10,
  margem_percent: null,
  combo_codigo: null,
  is_combo: false,
  is_bonificado: false,
  ...fields,
});

/**
 * The hour is late in the day on purpose of the checks below: the script takes "23:30" straight
 * from this text, while the API body converts it to the time zone it is given.
 */
const order = (fields: Partial<ErpExportOrder> = {}): ErpExportOrder => ({
  id: 'p1',
  pedido_numero: 'PED-000123',
  data_pedido: '2025-03-10T23:30:00.000Z',
  cliente_codigo: '1042',
  cliente_uf: 'SP',
  vendedor_codigo: '7',
  condicao_pagamento_codigo: '28',
  forma_pagamento_codigo: '2',
  tabela_preco_codigo: '4',
  operacao_codigo: '1',
  observacoes: null,
  data_entrega: '2025-03-12',
  ordem_compra: null,
  origem: 'afv',
  valor_total: 0,
  itens: [line({})],
  ...fields,
});

/** Boxes, a discount, a gift of a campaign, a combo and a lowered price, under a surcharge of 5 %. */
const richOrder = order({
  cliente_uf: 'RS',
  cliente_codigo: "10'42\n; delete from pedido; --",
  observacoes: 'Caixa d\'água\n\'); drop table pedido; -- "fim" \\',
  ordem_compra: 'OC-778',
  itens: [
    line({
      id: 'caixa',
      quantidade: 2,
      unidade_codigo: 'CX',
      fator_conversao: 12,
      preco_unitario: 126,
      margem_percent: 20,
    }),
    line({
      id: 'desconto',
      produto_codigo: '1002',
      quantidade: 3,
      preco_unitario: 21,
      preco_tabela: 20,
      percentual_desconto: 10,
      margem_percent: 20,
    }),
    line({ id: 'brinde', produto_codigo: '1003', preco_unitario: 8.5, campanha_operacao: '0426' }),
    line({ id: 'combo', produto_codigo: '1004', quantidade: 4, preco_unitario: 7.3, is_combo: true }),
    line({ id: 'abaixo', produto_codigo: '1005', quantidade: 2.5, preco_unitario: 9 }),
  ],
});
/**
 * The key must hold the condition and table codes of `order`. The surcharge lifts the table price
 * of the box line from 10 × 12 = 120 to 126, just what it was sold for.
 */
const options = { prAcrescimoByPair: new Map([[surchargeKey('28', '4'), 5]]) };

// The clock and the time zone are fixed, or the stored file would depend on the day and the
// machine. In São Paulo the order's time reads 20:30. The generator takes no clock, so of its
// output only the endpoints are compared: the header first, then one call for each of the five
// lines.
test('the API gets a rich order field by field', async () => {
  const now = new Date('2025-03-11T01:00:00Z');
  const bodies = buildMobiletecPayload(richOrder, options, { now, timeZone: 'America/Sao_Paulo' });
  await expect(`${JSON.stringify(bodies, null, 2)}\n`).toMatchFileSnapshot('expected/mobiletec.json');
  expect(MobiletecGenerator.buildApiPayloads([richOrder], options).map(({ endpoint }) => endpoint)).toEqual([
    'pedido',
    ...Array(5).fill('pedido_item'),
  ]);
});

// Quotes inside typed text are doubled. The line break in the customer code becomes a space in the
// script's heading comment but stays as it is inside the quoted value.
test('the script holds the same order, and no typed text leaves its quotes', async () => {
  await expect(MobiletecGenerator.generate([richOrder])).toMatchFileSnapshot('expected/mobiletec.sql');
});

// Each triple is price sold, table price and lowest price, with a margin of 20 %. For a table
// raised to 20, 10 less 10 % gives 9; the lowest would be 16, but it may not exceed the price
// sold, so it is 9. In the last case 1012 less 6.13 % would be 949.96, and the line's total of 950
// wins.
test.each([
  { name: 'sold below the table', sold: { preco_unitario: 9 }, prices: [10, 9, 8] },
  { name: 'sold above the table', sold: { preco_unitario: 12 }, prices: [12, 12, 9.6] },
  { name: 'a table raised since', sold: { percentual_desconto: 10, preco_tabela: 20 }, prices: [20, 9, 9] },
  { name: 'a table lowered since', sold: { preco_tabela: 7 }, prices: [10, 10, 8] },
  { name: 'a table emptied since', sold: { preco_tabela: 0 }, prices: [10, 10, 8] },
  { name: 'a combo', sold: { is_combo: true, preco_tabela: 12 }, prices: [10, 10, 10] },
  {
    name: 'a combo with a discount',
    sold: { is_combo: true, percentual_desconto: 15, valor_total: 8.5 },
    prices: [10, 8.5, 8.5],
  },
  {
    name: 'a typed price whose discount has more places than are stored',
    sold: { preco_unitario: 1012, percentual_desconto: 6.13, valor_total: 950, preco_tabela: 1012 },
    prices: [1012, 950, 809.6],
  },
])('price sent: $name', ({ sold, prices }) => {
  const { itens } = buildMobiletecPayload(order({ itens: [line({ margem_percent: 20, ...sold })] }));
  expect([itens[0]?.precobase, itens[0]?.preco, itens[0]?.precomin]).toEqual(prices);
});

// Up to three letters from A to Z and up to three digits pass after trimming and upper-casing.
// Whatever starts with "UN" ends as plain "UN", and so do "PÇ", for its cedilla, and "Caixa", for
// its length.
test.each([
  [null, 'UN'],
  ['', 'UN'],
  [' cx ', 'CX'],
  ['CX12', 'CX12'],
  ['M2', 'M2'],
  ['Und', 'UN'],
  ['UNID', 'UN'],
  ['PÇ', 'UN'],
  ['Caixa', 'UN'],
])('a unit typed as %j reaches the ERP as "%s"', (typed, code) => {
  expect(productUnitCode(typed)).toBe(code);
});

/**
 * Unlike `line` it fills in the total, which the sharing of a discount needs. Without a table
 * price, the line's own price serves as the base.
 */
const sold = (quantidade: number, preco_unitario: number, fields: Partial<ErpExportLine> = {}) =>
  line({
    quantidade,
    preco_unitario,
    valor_total: quantidade * preco_unitario,
    preco_tabela: null,
    ...fields,
  });

test.each([
  { name: 'one line', itens: [sold(100, 30)], total: 2550, prices: [25.5], billed: 2550 },
  {
    name: 'the few units take what the cents of the many leave',
    itens: [sold(1, 50), sold(100, 3.33)],
    total: 344.7,
    prices: [44.7, 3],
    billed: 344.7,
  },
  {
    name: 'a gift that the salesperson has added bears none of it',
    itens: [sold(10, 10), sold(2, 5, { is_bonificado: true })],
    total: 100,
    prices: [9, 5],
    billed: 90,
  },
  { name: 'discounts of more than all', itens: [sold(2, 10)], total: 0, prices: [0], billed: 0 },
])('a portal order is billed what its customer was promised: $name', ({ itens, total, prices, billed }) => {
  // The discount may lower only the price sold: the base price must still be the one before it.
  // The script has to show the same price and total as the API body.
  const promised = order({ origem: 'b2b', valor_total: total, itens });
  const bodies = buildMobiletecPayload(promised);
  expect(bodies.itens.map(({ preco }) => preco)).toEqual(prices);
  expect(bodies.itens.map(({ precobase }) => precobase)).toEqual(itens.map((each) => each.preco_unitario));
  expect(bodies.pedido.totalpedido).toBe(billed);
  const script = MobiletecGenerator.generate([promised]);
  expect(script).toContain(`'UN','${prices[0]}',`);
  expect(script).toContain(`'${billed.toFixed(2)}','23:30'`);
});

// Operation 1 depends on the state, which must be in capitals: "rs" counts as any other state.
// Code 2 has no entry in the table and passes unchanged.
test.each([
  ['1', 'PR', 481],
  ['1', 'rs', 341],
  ['0426', 'RS', 426],
  ['2', 'RS', 2],
  ['', null, 0],
])('operation %j in %j is booked as %i', (operacao_codigo, cliente_uf, expected) => {
  const { pedido } = buildMobiletecPayload(order({ operacao_codigo, cliente_uf }));
  expect(pedido.operacaovenda).toBe(expected);
});

// The gift takes the order's operation 1 when it has none, and as that is a sale it goes out under
// 2. Operation 900 is neither a known sale nor that of the order, so it stays. The gift's 10
// counts only in the bonus total.
test.each([
  ['without an operation of its own', null, 2],
  ['under that of a sale', '1', 2],
  ["under the company's own", '900', 900],
])('a gift %s is not billed', (_name, campanha_operacao, operacao) => {
  const gift = order({ itens: [line({}), line({ is_bonificado: true, campanha_operacao })] });
  const { pedido, itens } = buildMobiletecPayload(gift);
  expect(pedido).toMatchObject({ totalpedido: 10, totalbonificacaopedido: 10 });
  expect(itens.map((item) => item.operacao)).toEqual([1, operacao]);
  expect(buildHeaderInsert(gift)).toContain("'10.00'");
});

// Here the operation of the order itself makes every line a gift, though none is marked as one.
// The error names the order's number, so that the user can find it.
test('an order of gifts sells nothing, and one without a delivery date is refused', () => {
  const gifts = order({ operacao_codigo: '2' });
  expect(buildMobiletecPayload(gifts).pedido).toMatchObject({ totalpedido: 0, totalbonificacaopedido: 10 });
  expect(buildHeaderInsert(gifts)).toContain("'0.00','23:30'");
  expect(() => buildMobiletecPayload(order({ data_entrega: null }))).toThrow('PED-000123');
});
