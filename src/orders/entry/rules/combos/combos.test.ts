/*
 * Runs the combo rules through a whole form: each test opens one on a made-up market, sends events
 * as the screen would, and looks at the draft, the derived lists and the messages told. The first
 * four tests deal with group discounts, the last two with fixed combos and mix bonuses. Events
 * build on each other within a test, so their order matters.
 */
import { expect, test } from 'vitest';
import type { ComboWithItens, GroupCombo, MixBonusCombo } from '@/catalog/combos/rules/combo';
import { orderChecks } from '../checks/orderChecks';
import { standingReasons } from '../checks/standing';
import { customer, market, openForm, pricesOf, product } from '../fixture';
import { comboSummaries } from './fixedCombos';
import { appliedComboGroups, comboGroupPickers, comboGroupSuggestions } from './groupCombos';
import { mixBonusSuggestions, unearnedGifts } from './mixBonus';

const label = (id: string) => ({ id, codigo: id.toUpperCase(), nome: id });
/**
 * Six units in total earn 10%, with at most 8 of one product. Product b has a price of its own, 4,
 * while a has none and takes the table's.
 */
const group = {
  id: 'g1',
  nome: 'Leve 6',
  quantidade_minima: 6,
  desconto_percentual: 10,
  quantidade_maxima_item: 8,
  combos_grupo_produtos: [
    { produto_id: 'a', preco_unitario: null, operacao: null, produtos: label('a') },
    { produto_id: 'b', preco_unitario: 4, operacao: '9', produtos: label('b') },
  ],
} as unknown as GroupCombo;

test('a group is offered once, applied, and undone below its minimum', () => {
  const form = openForm(market({ groupCombos: [group] }));
  form.add('a', 3);
  form.add('b', 3);
  const quantity = (value: number) => ({
    type: 'quantityEntered' as const,
    lineId: form.line('a').id,
    quantity: value,
  });
  // The saving of 6 is 10% of 60: six units at 10 each. The group's own price of 4 for b plays no
  // part for goods added singly.
  expect(form.draft.comboGroupPrompt).toMatchObject({ quantidadeAtual: 6, economia: 6 });
  // Seven units still reach the minimum, but a declined offer does not come back while that lasts.
  form.send({ type: 'comboGroupOfferDeclined' }, quantity(4));
  expect(form.draft.comboGroupPrompt).toBeNull();
  // Falling to 5 units and rising to 6 again makes the offer anew.
  form.send(quantity(2), quantity(3));
  expect(form.draft.comboGroupPrompt).not.toBeNull();

  form.send({ type: 'comboGroupApplied', suggestion: form.draft.comboGroupPrompt! });
  expect(form.line('a').finalValue).toBeCloseTo(27);
  expect(comboGroupSuggestions(form.draft)).toEqual([]);
  expect(appliedComboGroups(form.draft)[0]!.economia).toBeCloseTo(6);

  // Leaves 5 units, one short of the minimum. The discount must go from b too, though only a was
  // changed.
  form.send(quantity(2));
  expect(form.line('b')).toMatchObject({ discountPercent: 0, comboGrupoId: undefined });
  expect(form.texts()).toEqual([
    'Leve 6 aplicado! Economia de R$ 6.00',
    'Leve 6 removido: quantidade mínima não atingida (6 necessário)',
  ]);
});

test('a group stays behind when the order goes to a customer who does not get it', () => {
  const form = openForm(market({ customers: [customer('c1'), customer('c2')], groupCombos: [group] }));
  form.add('a', 6);
  form.send({ type: 'comboGroupApplied', suggestion: form.draft.comboGroupPrompt! });
  form.send({ type: 'customerChosen', clientId: 'c2' });
  // `combosFor: null` means that the new customer's combos are not read yet. The empty list proves
  // nothing until then, so the discount has to stay.
  form.read({ groupCombos: [], combosFor: null });
  expect(form.line('a').discountPercent).toBe(10);
  // Now the empty list is known to be that of c2, and the group is taken off with a message.
  form.read({ combosFor: 'c2' });
  expect(form.line('a').discountPercent).toBe(0);
  expect(form.texts().at(-1)).toBe('Leve 6 removido: não disponível para este cliente');
});

test('what is typed on top of a group discount needs the approval that it would need elsewhere', () => {
  const form = openForm(market({ groupCombos: [{ ...group, desconto_percentual: 12 }] }));
  form.add('a', 6);
  form.send({ type: 'comboGroupApplied', suggestion: form.draft.comboGroupPrompt! });
  const type = (percent: number) => {
    form.send({ type: 'discountEntered', lineId: form.line('a').id, percent });
    return orderChecks(form.draft).requiresApproval;
  };
  // The steps run one after another on the same line. 12% off 10 is 8.80, and 12.01% is 8.799, the
  // same in cents, so it needs no approval; 60% does.
  expect([12, 12.01, 60].map(type), 'of R$ 10 a hundredth is no cent').toEqual([false, false, true]);
});

test('a composed group can be taken apart and composed again with the same quantities', () => {
  // Opened without table prices, to show that a group can be composed before they arrive.
  const form = openForm(market({ groupCombos: [group], prices: null }));
  const pick = (quantidade: number) => {
    const offer = comboGroupPickers(form.draft)[0]!;
    const chosen = offer.itensDisponiveis.map((item) => ({ ...item, quantidade }));
    form.send({ type: 'comboGroupPicked', offer, chosen });
  };
  // Nine is above the 8 allowed of one product, so nothing is added. Three of each makes exactly
  // the minimum of 6.
  pick(9);
  expect(form.draft.items).toEqual([]);
  pick(3);
  // The table's prices come after it was composed.
  form.read({ prices: pricesOf('t1', { a: 20 }) });
  // Product a takes the late table price: 3 × 20 less 10% is 54. Product b keeps the group's
  // price: 3 × 4 less 10% is 10.80.
  expect(form.draft.items.map((line) => line.finalValue)).toEqual([54, 10.8]);

  // These 6 units of b are a line outside the group. They must survive its reopening, and although
  // they reach the minimum alone, no offer may pop up over the composing.
  form.add('b', 6);
  form.send({ type: 'comboGroupReopened', group: appliedComboGroups(form.draft)[0]!, tab: 'itens' });
  expect(form.draft.question?.text).toContain('Alterar os 2 produtos do combo "Leve 6"?');
  form.send({ type: 'questionAnswered', yes: true });
  expect(form.draft).toMatchObject({
    items: [{ productId: 'b', quantity: 6 }],
    comboGroupPrompt: null,
    tab: 'combos',
    comboGroupPrefill: { g1: { a: 3, b: 3 } },
  });
  expect(comboGroupPickers(form.draft)).toHaveLength(1);
});

test('a fixed combo is added once, counted within the stock and removed whole', () => {
  const combo = {
    codigo: 'K1',
    nome: 'Kit',
    desconto_percentual: 10,
    itens: [
      { produto_id: 'a', quantidade: 2, preco_unitario: 9 },
      { produto_id: 'b', quantidade: 4, preco_unitario: 5 },
    ],
  } as unknown as ComboWithItens;
  // Stock is 7 of a and 0 of b, and selling without stock is forbidden, so the combo enters the
  // order with a alone.
  const form = openForm(
    market({
      products: [product('a', { estoque_disponivel: 7 }), product('b', { estoque_disponivel: 0 })],
      own: { ...market().own!, permitir_venda_sem_estoque: false },
    }),
  );
  form.send({ type: 'fixedComboAdded', combo }, { type: 'fixedComboAdded', combo });
  const { comboId } = comboSummaries(form.draft)[0]!;
  // Four combos need 8 of a and are refused; three need 6 and fit. The summary is then 6 × 9 = 54,
  // with 10% saved, 5.40.
  form.send(
    { type: 'fixedComboCounted', comboId, count: 4 },
    { type: 'fixedComboCounted', comboId, count: 3 },
  );
  expect(comboSummaries(form.draft)).toMatchObject([
    { comboQuantidade: 3, valorOriginal: 54, economia: 5.4 },
  ]);
  expect(form.texts()).toEqual([
    'Produto "Produto b" com estoque insuficiente. Adicionado 0 unidades.',
    'Combo "Kit" adicionado com 1 item(s)',
    'O combo "Kit" já está no pedido. Altere a quantidade se desejar mais unidades.',
    'Estoque insuficiente para "Produto a". Disponível: 7, Necessário: 8. Quantidade máxima de combos: 3',
  ]);
  expect(form.send({ type: 'lineRemoved', lineId: form.line('a').id }).items).toEqual([]);
});

test('bonus goods earn no further bonus', () => {
  // Two tiers, from 10 and from 20 units sold, each giving at most 2 units. Selling 15 earns the
  // first and shows 20 as the next goal.
  const combo = {
    id: 'm1',
    nome: 'Bônus',
    elegiveis: [{ id: '1', produto_id: 'a' }],
    faixas: [10, 20].map((minimum) => ({
      id: `f${minimum}`,
      qtd_venda_minima: minimum,
      qtd_bonus_maxima: 2,
      itens: [{ produto_id: 'a', preco_unitario: 1, produto: label('a') }],
    })),
  } as unknown as MixBonusCombo;
  const form = openForm(market({ mixBonusCombos: [combo] }));
  form.add('a', 15);
  const suggestion = mixBonusSuggestions(form.draft)[0]!;
  expect(suggestion).toMatchObject({ faixaId: 'f10', qtdVendaAtual: 15, proximaFaixaQtd: 20 });
  const chosen = [{ ...suggestion.itensDisponiveis[0]!, quantidade: 1 }];
  form.send({ type: 'mixBonusPicked', suggestion, chosen });
  expect(mixBonusSuggestions(form.draft)).toEqual([]);
  const gift = form.draft.items[0]!;
  expect(gift).toMatchObject({ isBonificado: true, finalValue: 1, comboMixBonusId: 'm1' });
  form.send({ type: 'quantityEntered', lineId: gift.id, quantity: 50 });
  expect(form.draft.items[0], 'no more than the tier gives').toMatchObject({ quantity: 2 });
  const sold = form.draft.items.find((line) => !line.isBonificado)!;
  // With 9 sold and 2 given, the order holds 11 units of a, yet the gift is no longer earned:
  // gifts do not count towards the tier. The gift stays in the order and calls for approval.
  form.send({ type: 'quantityEntered', lineId: sold.id, quantity: 9 });
  expect(orderChecks(form.draft).requiresApproval).toBe(true);
  expect(standingReasons(form.draft).join()).toContain('não atinge mais');
  expect(unearnedGifts(form.draft)).toEqual([expect.objectContaining({ productId: 'a' })]);
  // Exactly 10 reaches the tier again, so the minimum is inclusive.
  form.send({ type: 'quantityEntered', lineId: sold.id, quantity: 10 });
  expect(unearnedGifts(form.draft)).toEqual([]);
  form.send({ type: 'lineRemoved', lineId: gift.id });
  expect(mixBonusSuggestions(form.draft)).toHaveLength(1);
});
