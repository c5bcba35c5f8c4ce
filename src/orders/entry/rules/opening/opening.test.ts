/*
 * Drives a whole form through events and checks what comes of an order that is opened for editing,
 * copied, or restored after the app ended. Most tests open a form on a market, send the stored
 * order, let prices or terms arrive through read, and then look at the lines, the checks or the
 * FLEX cost. The shared order and line are a sale of two boxes, and each test overrides just the
 * fields it is about. The order of send and read matters, since several tests are about data that
 * arrives after the order was opened.
 */
import { expect, test } from 'vitest';
import type { GroupCombo, MixBonusCombo } from '@/catalog/combos/rules/combo';
import { asVendedorId } from '@/shared/ids';
import { isSaveBlocked, orderChecks } from '../checks/orderChecks';
import { mixBonusSuggestions } from '../combos/mixBonus';
import { campaign, market, openForm, pricesOf, product, unit } from '../fixture';
import type { FlexRuleSettings } from '../flex/itemFlex';
import { orderFlex } from '../flex/orderFlex';
import type { Market } from '../market';
import { orderInput } from '../saving/orderInput';
import { keptPartOf } from './keptDraft';
import { groupDiscardedByReason, splitReplicableItems } from './replicate';
import type { StoredLine, StoredOrder } from './storedOrder';

/**
 * The order is pending and on condition p5, so it counts as agreed; tests that need a draft or
 * another state replace the status.
 */
const order: StoredOrder = {
  id: 'o1',
  numero: 'PED-1',
  status: 'pending',
  cliente_id: 'c1',
  cliente_codigo: 'c1',
  cliente_nome: 'Mercado',
  cliente_uf: 'SP',
  cliente_calcula_st: 'S',
  condicao_pagamento_id: 'p5',
  forma_pagamento_id: 'f2',
  tabela_preco_id: 't1',
  filial_id: 'b1',
  operacao_id: 'o1',
  vendedor_id: asVendedorId('v1'),
  ordem_compra: null,
  observacoes: null,
  data_entrega: '2026-12-30',
  latitude: -23,
  longitude: -46,
};

/**
 * Two boxes of twelve at 126 make 252 and hold 24 pieces. The 126 is the table's 10 per piece,
 * times 12, plus the 5 percent surcharge of condition p5. There is no discount, combo, group or
 * campaign unless a test adds one.
 */
const stored = (fields: Partial<StoredLine> = {}): StoredLine => ({
  id: 'l1',
  produto_id: 'a',
  produto_nome: 'Produto a',
  produto_codigo: 'A',
  quantidade: 2,
  preco_unitario: 126,
  percentual_desconto: 0,
  valor_total: 252,
  unidade_id: 'cx',
  unidade_codigo: 'CX',
  fator_conversao: 12,
  preco_referencia: 126,
  percentual_flexibilidade: null,
  combo_id: null,
  combo_codigo: null,
  combo_nome: null,
  combo_quantidade: null,
  combo_grupo_id: null,
  combo_grupo_aplicado: false,
  is_bonificado: false,
  combo_mix_bonus_id: null,
  campanha_id: null,
  campanha_operacao: null,
  ...fields,
});

const methods = ['f1', 'f2'].map((id) => ({ id, codigo: id, descricao: id }));
/**
 * Ties a payment method to condition p0, as the one the condition would bring by itself.
 */
const link = (forma_pagamento_id: string) => ({
  condicao_pagamento_id: 'p0',
  forma_pagamento_id,
  ordem: 1,
});

const units = [{ ...unit('cx', 12), produto_id: 'a' }];
/**
 * Neither combos nor FLEX costs: with flexCosts null the agreed cost is unknown, not zero.
 */
const nothing = { units, combos: [], comboItems: [], flexCosts: null };
/**
 * Made so that a stored order could easily fail: p5 would bring method f1 while the order has f2,
 * only six pieces are free, selling without stock is forbidden, and a position is required. The
 * terms are null here because they are read later.
 */
const surcharged = market({
  products: [product('a', { estoque_disponivel: 6 })],
  conditions: [{ id: 'p5', codigo: '5', descricao: '30 dias', parcelas: 1, valor_minimo_parcela: null }],
  methods: ['f1', 'f2'].map((id) => ({ id, codigo: id, descricao: id })),
  conditionMethods: [{ condicao_pagamento_id: 'p5', forma_pagamento_id: 'f1', ordem: 1 }],
  tableTerms: null,
  own: { ...market().own!, permitir_venda_sem_estoque: false, exigir_geolocalizacao_pedido: true },
});
/**
 * Condition 5 costs 5 percent more. Kept apart from the market so that it can arrive after the
 * order.
 */
const terms = {
  tableTerms: {
    tableCode: '1',
    rows: [{ condicao_pagamento_codigo: '5', pr_acrescimo: 5, vl_faixa_min: null }],
  },
};

test('a stored order opens as it was sold, and can be changed and saved', () => {
  const form = openForm(surcharged, '');
  // The stored total is four cents more than 2 × 126, which shows whether the form keeps it or
  // works it out again.
  form.send({ type: 'storedOrderOpened', order, lines: [stored({ valor_total: 252.04 })], parts: nothing });
  // The terms arrive once the line is in place. Adding the surcharge a second time would make the
  // price 132.30.
  form.read(terms);
  expect(orderInput(form.draft).totalValue).toBe(252.04);
  // Its price holds the surcharge already, and its payment method was chosen for it.
  expect(form.line('a').price).toBe(126);
  expect(form.draft.paymentMethodId).toBe('f2');
  // The market asks for a position, and the one stored with the order is enough.
  expect(orderChecks(form.draft).positionMissing).toBe(false);
  expect(isSaveBlocked(form.draft)).toBe(false);

  // Six units are free, and twenty-four are its own.
  form.send({ type: 'quantityEntered', lineId: 'l1', quantity: 5 });
  // Five boxes are 60 pieces, but only 6 + 24 = 30 can be had, so the entry is turned down and the
  // quantity stays.
  expect(form.line('a').quantity).toBe(2);
  form.send({ type: 'quantityEntered', lineId: 'l1', quantity: 1 });
  // After a change the total is worked out anew, 1 × 126, and the four cents are gone. Position
  // and delivery date still come from the stored order.
  expect(orderInput(form.draft)).toMatchObject({
    totalValue: 126,
    latitude: -23,
    deliveryDate: '2026-12-30',
  });
});

// A line without a reference price, sold by the piece at 10, is taken through three payment
// conditions.
test("the portal's price loses no surcharge, gives way to the table under dearer terms, and comes back", () => {
  const percents = { p0: 0, p5: 5, p9: 9 };
  // Code and id are the same here, so that the rows of the terms find their condition.
  const conditions = Object.keys(percents).map((id) => ({ ...surcharged.conditions[0]!, id, codigo: id }));
  const rows = Object.entries(percents).map(([code, pr_acrescimo]) => ({
    condicao_pagamento_codigo: code,
    pr_acrescimo,
    vl_faixa_min: null,
  }));
  const form = openForm(market({ conditions, tableTerms: { tableCode: '1', rows } }), '');
  // Without a reference, the sold price of 10 itself serves as the reference when the line is
  // built.
  const piece = { unidade_id: null, fator_conversao: 1, preco_unitario: 10, preco_referencia: null };
  form.send({ type: 'storedOrderOpened', order, lines: [stored(piece)], parts: nothing });
  // All three changes happen on one form, so each starts from what the one before has left. The
  // order itself was stored under p5.
  const prices = ['p0', 'p9', 'p5'].map((paymentConditionId) => {
    form.send({ type: 'headerChanged', changes: { paymentConditionId } });
    return form.line('a').price;
  });
  // Under p0 the price is not divided by 1.05, which would give 9.52. Under p9 the table's 10 plus
  // 9 percent is dearer and wins with 10.90. Back on p5 the sold price returns.
  expect(prices).toEqual([10, 10.9, 10]);
});

test('what was agreed stays so, and what is changed is judged by today', () => {
  const settings = {
    flex_enabled: true,
    flex_margin_percent: 0,
    flex_exclude_items_with_commercial_policy: false,
    flex_policy_types_excluded: [],
    flex_generate_credit_above_base: true,
  };
  // Everything here speaks against the order as it was sold: the FLEX balance is zero, its table
  // has been retired, and the seller may give 2 percent on a product that was sold with 5.
  const today = market({
    flex: { settings, balance: 0, isLoading: false },
    tables: [],
    retiredTable: market().tables[0]!,
    sellerCeilings: { customerId: 'c1', byProduct: { a: 2 } },
  });
  // 5 percent off 252 leaves 239.40.
  const line = stored({ percentual_desconto: 5, valor_total: 239.4 });
  // The 3 is deliberately not what today's rules would give, so the result tells which of the two
  // was used.
  const parts = { ...nothing, flexCosts: { l1: 3 } };
  // Opens the same line each time, so that only the status makes the difference.
  const open = (status: string) => {
    const form = openForm(today, '');
    form.send({ type: 'storedOrderOpened', order: { ...order, status }, lines: [line], parts });
    return form;
  };
  const sent = open('pending');
  // The cost is the stored 3, and the empty balance does not stop an order that was agreed
  // already.
  expect(orderFlex(sent.draft)).toMatchObject({ totalConsumed: 3, canProceed: true });
  const handedOn = { ...sent.draft, vendedorIdOverride: asVendedorId('v2') };
  // For another seller the cost stays 3, but that seller's balance has not paid for it yet, so the
  // order cannot go on.
  expect(orderFlex(handedOn)).toMatchObject({ totalConsumed: 3, canProceed: false });
  expect(orderChecks(sent.draft)).toMatchObject({ overSellerCeiling: false, requiresApproval: false });
  // A changed quantity ends the agreement for this line. The cost becomes 5 percent of 3 × 126,
  // which is 18.90, and the ceiling of 2 percent applies.
  sent.send({ type: 'quantityEntered', lineId: 'l1', quantity: 3 });
  expect(orderFlex(sent.draft)).toMatchObject({ totalConsumed: 18.9, canProceed: false });
  expect(orderChecks(sent.draft).overSellerCeiling).toBe(true);

  const grouped = open('pending').draft;
  // Only the group differs from the agreed values; quantity, price and discount are untouched.
  const joined = { ...grouped, items: grouped.items.map((each) => ({ ...each, comboGrupoId: 'g1' })) };
  expect(orderFlex(joined).totalConsumed, 'a group judges it anew, at the same discount too').not.toBe(3);

  // An order that was waiting for approval goes on needing it, even when nothing is changed.
  expect(orderChecks(open('pending_approval').draft).requiresApproval).toBe(true);
  // A draft has no agreed values, so today's ceiling applies from the moment it opens.
  expect(orderChecks(open('draft').draft)).toMatchObject({ overSellerCeiling: true, requiresApproval: true });
});

// In the first case campaign 1 still exists but now gives five of another product; in the second
// only campaign 2, for product B, is left. The last column lists each remaining gift with its
// quantity and whether the order needs approval.
test.each([
  ['has got other goods, and waits', [campaign({ cd_produto_ganha: 'Y', qt_produto_ganha: 5 })], [[2, true]]],
  ['is over, and goes', [campaign({ id: 2, cd_produto_compra: 'B' })], []],
])('a gift stays as it was given when its campaign %s once less is bought', (_name, campaigns, left) => {
  const products = [product('a'), product('x'), product('y')];
  const form = openForm(market({ products, campaigns }), '');
  // The gift belongs to campaign 1 and has its own line id, so the purchase can change without
  // touching it directly.
  const gift = { id: 'l2', produto_id: 'x', produto_codigo: 'X', quantidade: 2, campanha_id: 1 };
  const lines = [stored({ quantidade: 20 }), stored(gift)];
  form.send({ type: 'storedOrderOpened', order, lines, parts: nothing });
  expect([form.line('x').quantity, orderChecks(form.draft).requiresApproval]).toEqual([2, false]);
  form.send({ type: 'quantityEntered', lineId: 'l1', quantity: 10 });
  // Filtered instead of looked up, so that a gift that went shows as an empty list.
  const gifts = form.draft.items.filter(({ productId }) => productId === 'x');
  expect(gifts.map(({ quantity }) => [quantity, orderChecks(form.draft).requiresApproval])).toEqual(left);
  form.send({ type: 'quantityEntered', lineId: 'l1', quantity: 20 });
  // With the purchase back at 20 the gift is there again as it was given, also in the case where
  // it had gone, and no approval is needed.
  expect([form.line('x').quantity, orderChecks(form.draft).requiresApproval]).toEqual([2, false]);
  // On other terms somebody looks at it.
  form.send({ type: 'headerChanged', changes: { paymentConditionId: 'p0' } });
  expect([form.line('x').quantity, orderChecks(form.draft).requiresApproval]).toEqual([2, true]);
});

// The two stored totals make 504, between the bands' 300 and 9999. Without l2 only 252 is left,
// below 300, and the 9 percent on l1 is over the ceiling although that line was not touched.
test('what is left of a big order keeps no discount that only its value has earned', () => {
  const stateBands = [
    { sg_uf: 'SP', vl_pedido: 300, vl_desconto: 1 },
    { sg_uf: 'SP', vl_pedido: 9999, vl_desconto: 9 },
  ];
  const form = openForm(market({ stateBands }), '');
  const lines = [stored({ percentual_desconto: 9 }), stored({ id: 'l2', produto_id: 'b' })];
  form.send({ type: 'storedOrderOpened', order, lines, parts: nothing });
  expect(orderChecks(form.draft).overStateCeiling).toBe(false);
  form.send({ type: 'lineRemoved', lineId: 'l2' });
  expect(orderChecks(form.draft).overStateCeiling).toBe(true);
});

// The line was stored at 7 with 5 percent, while the combo now says 8 with 4 percent.
test('the combo of a reopened draft is priced by today', () => {
  const itens = [{ produto_id: 'a', unidade_id: 'cx', preco_unitario: 8 }];
  const kit = { codigo: 'K1', desconto_percentual: 4, itens };
  const fixedCombos = [kit] as unknown as Market['fixedCombos'];
  const form = openForm(surcharged, '');
  const line = stored({ combo_id: 'k', combo_codigo: 'K1', preco_unitario: 7, percentual_desconto: 5 });
  form.send({
    type: 'storedOrderOpened',
    order: { ...order, status: 'draft' },
    lines: [line],
    parts: nothing,
  });
  // The market has not yet read its terms and combos, so the draft's line cannot be priced and the
  // form reports that rules are loading.
  expect(orderChecks(form.draft).rulesLoading).toBe(true);
  form.read({ ...terms, prices: pricesOf('t1', {}), fixedCombos });
  // The combo's price takes the surcharge of the condition too: 8 × 1.05 is 8.40. Nothing of the
  // stored 7 and 5 percent is left.
  expect(form.line('a')).toMatchObject({ price: 8.4, discountPercent: 4, awaitsPrice: false });
});

// The stored cost of 6 is 2 × (10 − 7). Having a cost at all marks the line as outside its combo
// when it is opened.
test('goods that a combo had lost before its draft was stored cost FLEX, unless it has them again', () => {
  const settings = { flex_enabled: true, flex_margin_percent: 0 } as FlexRuleSettings;
  const flex = { settings, balance: 100, isLoading: false };
  const kitOf = (...held: string[]) =>
    [{ codigo: 'K1', itens: held.map((produto_id) => ({ produto_id })) }] as unknown as Market['fixedCombos'];
  // The combo holds only b, while the line sells a.
  const form = openForm(market({ flex, fixedCombos: kitOf('b') }), '');
  const line = stored({ combo_id: 'k', combo_codigo: 'K1', preco_unitario: 7, preco_referencia: 10 });
  const parts = { ...nothing, flexCosts: { l1: 6 } };
  form.send({ type: 'storedOrderOpened', order: { ...order, status: 'draft' }, lines: [line], parts });
  expect(orderFlex(form.draft).totalConsumed).toBe(6);
  // Once the combo holds a again, the line belongs to it and costs nothing, whatever was stored.
  form.read({ fixedCombos: kitOf('a', 'b') });
  expect(orderFlex(form.draft).totalConsumed).toBe(0);
});

// The lines carry combo id k and the definition has id d, so only the code K1 joins them. No count
// was stored: 6 of 2 each and 12 of 4 each both give 3.
test('how many fixed combos an old order holds follows from what one consists of', () => {
  const line = (id: string, quantidade: number) =>
    stored({ id, produto_id: id, quantidade, combo_id: 'k', combo_codigo: 'K1', combo_nome: 'Kit' });
  const form = openForm(market(), '');
  const comboItems = [
    { combo_id: 'd', produto_id: 'a', quantidade: 2 },
    { combo_id: 'd', produto_id: 'b', quantidade: 4 },
  ];
  const parts = { ...nothing, combos: [{ id: 'd', codigo: 'K1' }], comboItems };
  form.send({ type: 'storedOrderOpened', order, lines: [line('a', 6), line('b', 12)], parts });
  expect(form.draft.items.map((each) => each.comboQuantidade)).toEqual([3, 3]);
});

// The group needs six pieces, gives 10 percent and names a price of its own, 4, for the product.
test('goods that a combo group priced cost what the table says once the group is gone', () => {
  const group = {
    id: 'g1',
    nome: 'Leve 6',
    quantidade_minima: 6,
    desconto_percentual: 10,
    combos_grupo_produtos: [{ produto_id: 'a', preco_unitario: 4 }],
  } as unknown as GroupCombo;
  const form = openForm(market({ groupCombos: [group] }), '');
  // With a group but no reference price the line opens as one that the group has priced.
  const line = stored({ quantidade: 6, preco_unitario: 4, preco_referencia: null, combo_grupo_id: 'g1' });
  // 6 × 4 less 10 percent is 21.60.
  const sold = { ...line, unidade_id: null, fator_conversao: 1, percentual_desconto: 10, valor_total: 21.6 };
  form.send({ type: 'storedOrderOpened', order, lines: [sold], parts: nothing });
  expect(form.line('a').price).toBe(4);
  form.send({ type: 'quantityEntered', lineId: 'l1', quantity: 5 });
  // Five pieces are below the group's minimum. Both its price and its discount go, which leaves 5
  // × 10 = 50 with a reference price from the table.
  expect(form.line('a')).toMatchObject({ price: 10, precoReferencia: 10, finalValue: 50 });
});

// Buying two of a allows up to two of b as a bonus. The stored gifts do not say which combo they
// came from.
test('the gift of a mix combo is known again, and neither spends the budget nor is offered twice', () => {
  const combo = {
    id: 'm1',
    nome: 'Bônus',
    operacao: '2',
    elegiveis: [{ id: '1', produto_id: 'a' }],
    faixas: [
      { id: 'f1', qtd_venda_minima: 2, qtd_bonus_maxima: 2, itens: [{ produto_id: 'b', preco_unitario: 3 }] },
    ],
  } as unknown as MixBonusCombo;
  const form = openForm(market({ mixBonusCombos: [combo] }), '');
  const gift = { unidade_id: null, fator_conversao: 1, preco_referencia: null, is_bonificado: true };
  // The first line earns the bonus. Product b is in the combo's band, and c is not, so that only
  // one of the two gifts can be recognised.
  const lines = [
    stored(),
    stored({ ...gift, id: 'l2', produto_id: 'b', preco_unitario: 3, campanha_operacao: '2' }),
    stored({ ...gift, id: 'l3', produto_id: 'c', preco_unitario: 3, campanha_operacao: '2' }),
  ];
  form.send({ type: 'storedOrderOpened', order, lines, parts: nothing });
  expect(form.draft.items.map((line) => line.comboMixBonusId)).toEqual([undefined, 'm1', undefined]);
  // The recognised gift counts as taken, so the combo is not suggested once more.
  expect(mixBonusSuggestions(form.draft)).toEqual([]);
});

// Prices are missing at first, and product z is not in the catalog.
test('a copied box costs what a box costs today, and what cannot be copied is told', () => {
  const form = openForm(market({ prices: null }), '');
  const lines = [stored(), stored({ produto_id: 'z', produto_codigo: 'Z', produto_nome: 'Antigo' })];
  form.send({ type: 'storedOrderCopied', order, lines, parts: { units }, otherProducts: [] });
  // Without prices no line can be copied yet; the copy waits for them instead of dropping the
  // lines.
  expect(form.draft.items).toEqual([]);
  form.read({ prices: pricesOf('t1', { a: 11 }) });
  // 12 pieces at 11 make a box of 132, and two boxes 264. The 126 of the source plays no part.
  expect(form.line('a')).toMatchObject({ quantity: 2, price: 132, finalValue: 264, unidadeCodigo: 'CX' });
  expect(form.draft.replicationDiscards).toMatchObject([{ descricao: 'Z — Antigo', quantidade: 2 }]);
  // The copy gets a delivery date of its own instead of the source's, and no tie to the order it
  // came from.
  expect(form.draft).toMatchObject({ deliveryDate: '2026-12-22', editedOrder: null });
  // The source's condition and method were retired.
  expect(form.draft).toMatchObject({ paymentConditionId: 'p0', paymentMethodId: 'f1' });
});

test('a copy whose table is gone waits for another one', () => {
  // The source's table t1 is not among these two, and the form does not pick one of them by
  // itself.
  const tables = ['t2', 't3'].map((id) => ({ id, codigo: id, nome: id, percentual_ajuste: 0 }));
  const form = openForm(market({ tables }), '');
  form.send({ type: 'storedOrderCopied', order, lines: [stored()], parts: { units }, otherProducts: [] });
  expect(form.draft).toMatchObject({ priceTableId: '', items: [] });
  form.send({ type: 'priceTableChosen', priceTableId: 't3' });
  form.read({ prices: pricesOf('t3', {}), tableTerms: { tableCode: 't3', rows: [] } });
  // The choice of table and its prices bring the waiting line in: 12 × 10, with no surcharge
  // because the terms have no rows.
  expect(form.line('a').price).toBe(120);
});

test('why lines are left out', () => {
  const gone = product('gone', { ativo: false });
  const byId = new Map([gone, product('a')].map((each) => [each.id, each]));
  // The first line has two reasons against it, and the combo is the one told. The line with
  // quantity zero and nothing else against it is the only one that passes.
  const { replicados, descartados } = splitReplicableItems({
    itens: [
      stored({ combo_id: 'k', campanha_id: 1 }),
      stored({ campanha_id: 1 }),
      stored({ is_bonificado: true, quantidade: 0 }),
      stored({ produto_id: 'gone' }),
      stored({ produto_id: null, produto_codigo: '', produto_nome: '' }),
      stored({ quantidade: 0 }),
      stored({ combo_grupo_id: 'g' }),
    ],
    produtosPorId: byId,
    // The inactive product has no price either, which shows that being inactive is told first.
    precoDe: ({ id }) => (id === 'a' ? 5 : 0),
  });
  // A quantity of zero is copied as one.
  expect(replicados).toMatchObject([{ quantidade: 1, preco: 5 }]);
  expect(descartados.map(({ motivo }) => motivo)).toEqual([
    'combo',
    'campanha',
    'bonificado',
    'produto-inativo',
    'produto-nao-encontrado',
    'combo',
  ]);
  // With neither name nor code there is still a word to show.
  expect(descartados[4]!.descricao).toBe('Produto');
  // The first and the last line, a fixed combo and a combo group, share one reason.
  expect(groupDiscardedByReason(descartados)[0]!.itens).toHaveLength(2);
});

test('an order typed before a crash goes on as it was, at the prices of today', () => {
  const form = openForm(market({ conditionMethods: [link('f1')], methods }));
  form.add('a', 3);
  // Method f2 is chosen against f1, the one that the condition brings, so that it shows whether
  // the choice survives.
  form.send({ type: 'headerChanged', changes: { paymentMethodId: 'f2', observations: 'Portão azul' } });
  form.send({ type: 'discountEntered', lineId: form.line('a').id, percent: 5 });
  // The trip through JSON stands for storage: fields that are undefined are lost on the way, as
  // they would be there.
  const kept = JSON.parse(JSON.stringify(keptPartOf(form.draft)));

  // A second form takes the place of the restarted app, with the product's price risen from 10 to
  // 12.
  const after = openForm(
    market({ conditionMethods: [link('f1')], methods, prices: pricesOf('t1', { a: 12 }) }),
    '',
  );
  after.send({ type: 'draftRestored', kept: { ...kept, deliveryDate: '2026-12-18' } });
  // The kept day has passed, so it is dropped and the form's own date takes its place.
  expect(after.draft.deliveryDate).toBe('2026-12-22');
  expect(after.draft).toMatchObject({ clientId: 'c1', paymentMethodId: 'f2', observations: 'Portão azul' });
  expect(after.line('a')).toMatchObject({ quantity: 3, price: 12, discountPercent: 5 });
  // 3 × 12 less 5 percent is 34.20: quantity and discount are the typed ones, the price is the new
  // one. Compared loosely because of floating-point rounding.
  expect(after.line('a').finalValue).toBeCloseTo(34.2);
  expect(isSaveBlocked(after.draft)).toBe(false);
});
