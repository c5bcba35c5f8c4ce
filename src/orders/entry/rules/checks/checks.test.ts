/*
 * Checks what holds an order back, what sends it for approval and what is finally saved. Each test
 * builds a market from the fixture, opens a form on it and sends the events that a user would
 * cause. The resulting draft is then read through the checks, the messages, the totals and the
 * input for saving, which have to agree with one another. Amounts are chosen to lie at a limit or
 * just beside it, because rounding would show there first.
 */
import { expect, test } from 'vitest';
import { company, customer, market, openForm, pricesOf, product } from '../fixture';
import type { CompanyRules } from '../market';
import { orderInput } from '../saving/orderInput';
import { firstObstacle, lineProblems } from './obstacle';
import { approvalNotice, blockMessage, isSaveBlocked, orderChecks } from './orderChecks';
import { orderTotals } from './totals';

/**
 * Spread into the cases below, so that they change one setting and keep the others of the fixture.
 */
const own = market().own!;
/**
 * `rules` change single settings of the company, `fields` whole parts of the market. The fields
 * come last, so a `company` among them would replace the rules.
 */
const withRules = (rules: Partial<CompanyRules>, fields: Parameters<typeof market>[0] = {}) =>
  openForm(market({ company: { ...company, ...rules }, ...fields }));

test('an order in order is sent', () => {
  const form = openForm();
  form.add('a', 3);
  expect(isSaveBlocked(form.draft)).toBe(false);
  expect(firstObstacle(form.draft)).toBeNull();
  expect(orderInput(form.draft)).toMatchObject({
    clientId: 'c1',
    deliveryDate: '2026-12-22',
    totalValue: 30,
    requerAprovacaoPreco: false,
    vendedorIdOverride: 'v1',
  });
});

test('a draft closes the visit that it was begun on', () => {
  const origin = { roteiroId: 'r1' };
  // The visit has to reach the saved input for a draft too, not only for an order that is sent.
  expect(orderInput(openForm().draft, { isDraft: true, origin })).toMatchObject({ isDraft: true, ...origin });
});

test('lines without a price are named, the first three of them', () => {
  const ids = ['a', 'b', 'c', 'd'];
  // A price of 0 and a missing one (`null`) count alike as no price.
  const form = openForm(
    market({ products: ids.map((id) => product(id)), prices: pricesOf('t1', { a: 0, b: 0, c: null, d: 0 }) }),
  );
  for (const id of ids) form.add(id);
  expect(isSaveBlocked(form.draft)).toBe(true);
  // The line added last is named first. Four lines lack a price: three are named and the fourth is
  // only counted.
  expect(blockMessage(form.draft)).toBe(
    'Sem preço na tabela selecionada: D, C, B e outros 1. Remova o item ou escolha outra tabela de preço.',
  );
});

test('what stands exactly at a limit keeps to it', () => {
  const prices = { a: 0.57, b: 1.71, c: 97.72, d: 1.1 };
  const products = Object.entries(prices).map(([id, preco_base]) => product(id, { preco_base }));
  const form = withRules({ valor_minimo_pedido: 100 }, { products });
  for (const id of ['a', 'b', 'c']) form.add(id);
  // On paper 0.57 + 1.71 + 97.72 is exactly 100, but the binary sum falls just short. This line
  // proves that the case really occurs; the next one, that the minimum counts as reached all the
  // same.
  expect(orderTotals(form.draft).orderTotal).toBeLessThan(100);
  expect(orderChecks(form.draft).belowMinimumOrder).toBe(false);
  form.add('d');
  // From 1.10 down to 0.99 is exactly 10%, which must not be taken for more than the limit.
  form.send({ type: 'priceEntered', lineId: form.line('d').id, price: 0.99 });
  expect(form.line('d').discountPercent).toBe(10);
  expect(orderChecks(form.draft).requiresApproval).toBe(false);
});

/**
 * Name, the form to open, the check that must respond, and the exact message. `null` means that
 * `blockMessage` has no text for this case; `firstObstacle` must still report something.
 */
type Blocker = [
  string,
  () => ReturnType<typeof openForm>,
  keyof ReturnType<typeof orderChecks>,
  string | null,
];

/**
 * The test's order of 30 × 10 = 300 makes three instalments of 100, below the 150 asked for. The
 * same condition serves as the one that isn't payment in advance.
 */
const threeInstalments = [{ id: 'p0', codigo: '0', descricao: '3x', parcelas: 3, valor_minimo_parcela: 150 }];
/**
 * The id has to be that of the form's customer.
 */
const overdue = { receivables: { customerId: 'c1', vencidos: 1, aVencer: 0, valorTotal: 10 } };
const flexSettings = {
  flex_enabled: true,
  flex_margin_percent: 0,
  flex_exclude_items_with_commercial_policy: false,
  flex_policy_types_excluded: [],
  flex_generate_credit_above_base: true,
};

// Every case gets the same order of 300, so a minimum of 301 is missed by one. The forms are
// opened by functions, inside the test that needs them.
test.each<Blocker>([
  [
    'a missing branch',
    () => openForm(market({ branches: [] })),
    'missingHeaderFields',
    'Preencha os campos obrigatórios da capa: Filial.',
  ],
  ['a minimum order', () => withRules({ valor_minimo_pedido: 301 }), 'belowMinimumOrder', null],
  [
    'a minimum instalment',
    () => withRules({ validar_valor_minimo_parcela: true }, { conditions: threeInstalments }),
    'belowMinimumInstalment',
    null,
  ],
  [
    'a blocked customer',
    () => openForm(market({ customers: [customer('c1', { status: 'Bloqueado' })] })),
    'customerBlocked',
    'Cliente bloqueado. Não é possível digitar pedidos para este cliente.',
  ],
  [
    'overdue titles',
    () => openForm(market({ ...overdue, own: { ...own, bloquear_cliente_inadimplente: true } })),
    'defaulterBlocked',
    null,
  ],
  [
    'overdue titles without payment in advance',
    () => openForm(market({ ...overdue, conditions: threeInstalments })),
    'noAdvanceCondition',
    'Cliente com títulos vencidos: nenhuma condição de pagamento antecipada está disponível para a tabela de preço selecionada.',
  ],
  [
    'no position',
    () => openForm(market({ own: { ...own, exigir_geolocalizacao_pedido: true } })),
    'positionMissing',
    null,
  ],
  [
    'ceilings on their way',
    () => openForm(market({ stateBands: null })),
    'rulesLoading',
    'Aguarde o carregamento das regras comerciais para salvar o pedido.',
  ],
  [
    'a refused read of the combos',
    () => openForm(market({ unreadPriceRules: ['combos'] })),
    'rulesUnread',
    'Não foi possível carregar: combos. Sem isso o preço pode estar errado: tente novamente ou salve como rascunho.',
  ],
  [
    'an administrator without a salesperson',
    () => openForm(market({ isAdmin: true, customers: [customer('c1', { vendedor_id: null })] })),
    'sellerMissing',
    null,
  ],
])('%s holds the order back', (_name, open, check, message) => {
  const form = open();
  form.add('a', 30);
  // Truthy rather than `true`, as not every check has to be a plain boolean.
  expect(orderChecks(form.draft)[check]).toBeTruthy();
  expect(isSaveBlocked(form.draft)).toBe(true);
  expect(blockMessage(form.draft)).toBe(message);
  expect(firstObstacle(form.draft), 'the screen says what stops the order').not.toBeNull();
});

// `vl_pedido` is the upper end of a band, itself included. At 1000 the ceiling is 8, from the band
// without a state and not SP's own 5; at 2000 it is SP's 3. Beyond 5000 no band applies, so even
// 50% passes. That row also shows that the value is taken before the discount: 3000 would fall
// under the 3% again.
test.each([
  [8, 1000, false],
  [8.5, 1000, true],
  [3, 2000, false],
  [4, 2000, true],
  [50, 6000, false],
])('a discount of %d%% on an order of %d in SP is over the ceiling: %s', (percent, value, isOver) => {
  const form = openForm(
    market({
      stateBands: [
        { sg_uf: 'SP', vl_pedido: 1000, vl_desconto: 5 },
        { sg_uf: 'SP', vl_pedido: 5000, vl_desconto: 3 },
        { sg_uf: '', vl_pedido: 1000, vl_desconto: 8 },
      ],
    }),
  );
  // Product `a` costs 10, so a tenth of the value is the quantity to order.
  form.add('a', value / 10);
  form.send({ type: 'discountEntered', lineId: form.line('a').id, percent });
  expect(orderChecks(form.draft).overStateCeiling).toBe(isOver);
  // The check for the whole order and the mark on the single line must not contradict each other.
  expect(lineProblems(form.draft).has(form.line('a').id)).toBe(isOver);
});

// A box holds 12 units at 10, so it costs 120. Two boxes make 240, and 10% off uses 24 of the
// budget: a balance of 24 is just enough, 23.50 is not.
test('the FLEX budget measures a box against the price of a box', () => {
  const at = (balance: number) => market({ flex: { settings: flexSettings, balance, isLoading: false } });
  const discounted = (balance: number) => {
    const form = openForm(at(balance));
    form.add('a', 2, [{ id: 'u', unidade_id: 'cx', fator_conversao: 12, preco: null, unidade: null }]);
    form.send({ type: 'discountEntered', lineId: form.line('a').id, percent: 10 });
    return form.draft;
  };
  expect(orderChecks(discounted(24)).flexInsufficient).toBe(false);
  expect(blockMessage(discounted(23.5))).toContain('(R$ 23,50) para o consumo deste pedido (R$ 24,00)');
});

// The reasons pile up on one form, so the order of the steps matters: first nothing to approve,
// then a 12% discount, then a bonus of 600 over the limit of 500, and last a remark.
test('what needs approval, and whom the user is told of', () => {
  const form = withRules(
    {
      controle_bonificacao_ativo: true,
      valor_maximo_bonificacao_sem_aprovacao: 500,
      tabela_preco_bonificacao_id: 't9',
      aprovacao_pedido_com_observacao: true,
    },
    { bonusPrices: pricesOf('t9', { b: 600 })!.byProduct },
  );
  form.add('a');
  const { id: lineId } = form.line('a');
  // The starting point: without it the later notices could come from the rules alone.
  expect(orderChecks(form.draft).requiresApproval).toBe(false);
  form.send({ type: 'discountEntered', lineId, percent: 12 });
  expect(approvalNotice(form.draft)).toContain('flexibilização de preço');
  form.send({ type: 'bonusProductAdded', product: form.draft.market.products.get('b')! });
  expect(approvalNotice(form.draft)).toContain('(total: R$ 600,00 > limite: R$ 500,00)');
  form.send({ type: 'headerChanged', changes: { observations: 'Entregar cedo' } });
  expect(approvalNotice(form.draft)).toContain('observações');
  expect(orderInput(form.draft).requerAprovacaoPreco).toBe(true);
  // The bonus stays apart from what is sold: 10 less 12% is 8.80, and the 600 enters neither the
  // gross total nor the discount. The discount is compared loosely because 10 − 8.8 isn't exactly
  // 1.2 in binary.
  expect(orderTotals(form.draft)).toMatchObject({
    bonusTotal: 600,
    soldTotal: 8.8,
    grossTotal: 10,
    discountTotal: expect.closeTo(1.2),
  });
});
