import 'fake-indexeddb/auto';
import fc from 'fast-check';
import { expect, vi } from 'vitest';
import { supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import type { ComboWithItens } from '@/catalog/combos/rules/combo';
import { flushOrderOutbox, listOutboxOrders } from '@/offline/outbox/orderOutbox';
import { tellDearerOrder } from '@/offline/outbox/sendOrder';
import { newId } from '@/shared/ids';
import { isAtivoNaData } from '@/shared/validity';
import { isSaveBlocked, orderChecks } from '../../../rules/checks/orderChecks';
import { orderTotals } from '../../../rules/checks/totals';
import { comboGroupPickers, comboGroupSuggestions } from '../../../rules/combos/groupCombos';
import { mixBonusSuggestions } from '../../../rules/combos/mixBonus';
import { openForm } from '../../../rules/fixture';
import { orderFlex } from '../../../rules/flex/orderFlex';
import { responsibleSellerOf } from '../../../rules/header/customer';
import { unreadMarket } from '../../../rules/market';
import { type CreateOrderInput, orderInput } from '../../../rules/saving/orderInput';
import { memoryFor } from '../../../rules/saving/saveMemory';
import { type CreatedOrder, createOrder } from '../createOrder';
import { updateOrder } from '../updateOrder';
import { marketFor, type Office, PEOPLE, type Person } from './office';
import { changedOffers, dearGoods, ids, portalRules, someChanges, someOffers, someRules } from './rules';

/** What somebody does in the form, by places, so that a smaller story still makes sense. */
const place = fc.nat({ max: 3 });
const amount = fc.constantFrom(1, 2, 3, 5, 6, 10, 12, 0.5, 24, 7);
const deed = fc.oneof(
  { weight: 4, arbitrary: fc.record({ do: fc.constant('add'), at: place, amount }) },
  fc.record({
    do: fc.constantFrom('quantity', 'fixed', 'group', 'groupPicked', 'mix', 'mix'),
    at: place,
    amount,
  }),
  fc.record({
    do: fc.constantFrom('price', 'discount', 'general'),
    at: place,
    amount: fc.constantFrom(1, 2.5, 5, 10, 10.82, 15, 8),
  }),
  fc.record({
    do: fc.constantFrom('unit', 'remove', 'bonus', 'table', 'condition', 'remark', 'customer'),
    at: place,
    amount,
  }),
);
type Deed = { do: string; at: number; amount: number };

const opening = { who: fc.constantFrom(...PEOPLE), deeds: fc.array(deed, { maxLength: 6 }) };
const someStory = fc.record({
  rules: someRules,
  ...opening,
  road: fc.constantFrom('online', 'online', 'draft', 'offline', 'portal', 'import'),
  days: fc.constantFrom(0, 0, 1, 3, 6),
  /** The office's changes while the form was open, or the order on the device. */
  meanwhile: fc.option(someChanges, { freq: 4 }),
  /** An order that waits is approved before anything else happens to it. */
  isApproved: fc.boolean(),
  later: fc.option(
    fc.record({
      ...opening,
      /** `send` is the button of a stored draft. */
      how: fc.constantFrom('edit', 'edit', 'copy', 'send'),
      changes: fc.option(someChanges, { freq: 2 }),
      /** What is done in a further edit. */
      thereafter: fc.option(opening.deeds, { freq: 2 }),
    }),
    { freq: 2 },
  ),
});
/** An order holds what offers give, and they change before it is edited. */
const offerStory = fc.record({
  rules: someOffers,
  who: fc.constant(PEOPLE[0]),
  deeds: fc
    .tuple(
      fc.array(deed, { minLength: 1, maxLength: 3 }),
      fc.record({ do: fc.constantFrom('fixed', 'group', 'groupPicked', 'mix'), at: place, amount }),
    )
    .map(([before, offer]) => [...before, offer]),
  road: fc.constantFrom('online', 'draft'),
  days: fc.constant(0),
  meanwhile: fc.constant(null),
  isApproved: fc.boolean(),
  later: fc.record({
    ...opening,
    how: fc.constant('edit'),
    changes: changedOffers,
    thereafter: fc.constant(null),
  }),
});

const added = fc.record({ do: fc.constant('add'), at: place, amount });
const typed = fc.record({
  do: fc.constant('price'),
  at: fc.nat({ max: 1 }),
  amount: fc.constantFrom(2.5, 8, 10.82, 15),
});
const corrections = fc.array(
  fc.oneof(deed, fc.record({ do: fc.constantFrom('quantity', 'condition'), at: fc.nat({ max: 1 }), amount })),
  { maxLength: 3 },
);
/** What is seldom met by chance: an order with these deeds that has come by one of these roads is opened again. */
const reopened = (rules: typeof someRules, deeds: fc.Arbitrary<Story['deeds']>, ...roads: Story['road'][]) =>
  fc.record({
    rules,
    who: opening.who,
    deeds,
    road: fc.constantFrom(...roads),
    days: fc.constant(0),
    meanwhile: fc.constant(null),
    isApproved: fc.constant(true),
    later: fc.record({
      who: opening.who,
      deeds: corrections,
      how: fc.constantFrom('edit', 'edit', 'send'),
      changes: fc.option(someChanges, { freq: 2 }),
      thereafter: fc.option(corrections, { freq: 2 }),
    }),
  });
const goods = fc.array(added, { minLength: 1, maxLength: 3 });
/** Dear goods, on which the two places of a stored discount make cents. */
const typedPrices = fc.tuple(goods, typed).map(([lines, price]) => [...lines, price]);

export const anyStory = fc.oneof(
  { weight: 5, arbitrary: someStory },
  { weight: 2, arbitrary: offerStory },
  { weight: 2, arbitrary: reopened(dearGoods, typedPrices, 'draft', 'online') },
  { weight: 2, arbitrary: reopened(portalRules, goods, 'portal', 'portal', 'import') },
);
export type Story = typeof someStory extends fc.Arbitrary<infer Value> ? Value : never;

type Form = ReturnType<typeof openForm>;

function act(form: Form, { do: what, at, amount }: Deed, office: Office, combos: ComboWithItens[]) {
  const { draft } = form;
  // Those of fixed combos are not among the lines that can be opened.
  const line = draft.items.filter(({ comboId }) => !comboId)[at];
  const lineId = line?.id ?? '';
  const product = draft.market.products.get(ids.product(at));
  switch (what) {
    case 'add':
      return form.add(
        ids.product(at),
        amount,
        office.units.filter(({ produto_id }) => produto_id === ids.product(at)),
      );
    case 'quantity':
      return form.send({ type: 'quantityEntered', lineId, quantity: amount });
    case 'price':
      return form.send({ type: 'priceEntered', lineId, price: (line?.price ?? 0) * (1 - amount / 100) });
    case 'discount':
      return form.send({ type: 'discountEntered', lineId, percent: amount });
    case 'general':
      return form.send({ type: 'generalDiscountEntered', text: String(amount), overwrite: true });
    case 'remove':
      return form.send({ type: 'lineRemoved', lineId });
    case 'unit':
      return form.send({ type: 'unitChosen', lineId, unidadeId: ids.unit(1) });
    case 'bonus':
      return product && form.send({ type: 'bonusProductAdded', product });
    case 'fixed': {
      const combo = combos[at];
      if (!combo) return;
      form.send({ type: 'fixedComboAdded', combo });
      const comboId = form.draft.items.find(({ comboCodigo }) => comboCodigo === combo.codigo)?.comboId;
      return comboId && form.send({ type: 'fixedComboCounted', comboId, count: Math.ceil(amount / 3) });
    }
    case 'group': {
      const suggestion = comboGroupSuggestions(draft)[at];
      // As its card does: a group is applied once it is reached.
      if (!suggestion || suggestion.quantidadeAtual < suggestion.quantidadeMinima) return;
      return form.send({ type: 'comboGroupApplied', suggestion });
    }
    case 'groupPicked': {
      const offer = comboGroupPickers(draft)[at];
      const [first] = offer?.itensDisponiveis ?? [];
      const quantidade = Math.max(amount, offer?.quantidadeMinima ?? 0);
      return (
        offer && first && form.send({ type: 'comboGroupPicked', offer, chosen: [{ ...first, quantidade }] })
      );
    }
    case 'mix': {
      const suggestion = mixBonusSuggestions(draft)[at % 2];
      const [first] = suggestion?.itensDisponiveis ?? [];
      const quantidade = Math.min(Math.ceil(amount), suggestion?.qtdBonusMaxima ?? 0);
      return (
        suggestion &&
        first &&
        form.send({ type: 'mixBonusPicked', suggestion, chosen: [{ ...first, quantidade }] })
      );
    }
    case 'table':
      return (
        draft.market.tables[at] &&
        form.send({ type: 'priceTableChosen', priceTableId: draft.market.tables[at]!.id })
      );
    case 'condition':
      return form.send({ type: 'headerChanged', changes: { paymentConditionId: ids.condition(at % 2) } });
    case 'remark':
      return form.send({ type: 'headerChanged', changes: { observations: at % 2 ? 'Cedo' : '' } });
    case 'customer':
      return (
        draft.market.customers.has(ids.customer(at % 2)) &&
        draft.mode === 'new' &&
        form.send({ type: 'customerChosen', clientId: ids.customer(at % 2) })
      );
  }
}

/** The sender keeps to himself that his order needs an approval: the backend has to find out. */
const silently = (input: CreateOrderInput) => ({ ...input, requerAprovacaoPreco: false });

/** On a busy machine the line seems dead, and the order waits on the device. */
async function arrivedId(order: CreatedOrder): Promise<string> {
  if (!order.isLocal) return order.id;
  await flushOrderOutbox();
  return (await listOutboxOrders('sent')).find(({ id }) => id === order.id)!.remoteId!;
}

/** A colleague's order: he never gets to see it, or to change it. */
const unlessHidden = <T>(work: Promise<T>) =>
  work.catch((error: Error) => {
    if (!error.message.startsWith('Pedido não encontrado')) throw error;
  });

const DAY_MS = 86_400_000;
const dayOf = (moment: number) =>
  new Date(moment).toLocaleDateString('sv-SE', { timeZone: 'America/Sao_Paulo' });

/** What the form announces at the moment of the save. */
function announced(form: Form, waitedBefore: boolean) {
  const { draft } = form;
  const totals = orderTotals(draft);
  const flex = orderFlex(draft);
  const spent = flex.totalConsumed;
  return {
    total: totals.orderTotal,
    st: totals.st,
    ipi: totals.ipi,
    spent,
    payer: responsibleSellerOf(draft),
    waits: orderChecks(draft).requiresApproval || waitedBefore,
    lines: draft.items.length,
  };
}
type Announced = ReturnType<typeof announced>;

/** Orders that were compared, how many of them wait for an approval, and how many had been stored before. */
export type Tally = { saved: number; waiting: number; reopened: Record<Reopened, number> };
/** What the order was when it was opened again. */
type Reopened = 'typedDraft' | 'approved' | 'portal' | 'imported';

/** One order from its first line to the last save, compared each time with what the backend has booked. */
export async function live(
  office: Office,
  story: Story,
  tally: Tally,
  /** The customer orders these units by himself; null when there is nothing to compare. */
  buy: (units: ReadonlyMap<string, number>) => Promise<string | null>,
): Promise<void> {
  await office.begin(story.rules);
  const moment = Date.now();
  const taken = story.road === 'offline' ? moment - story.days * DAY_MS : moment;

  async function write(form: Form, who: Person, deeds: readonly Deed[], day: string, own = 0) {
    const rules = await office.readRules();
    const read = () => form.read(marketFor(rules, form.draft, who, day, own));
    const combos = rules.combos.filter((combo: ComboWithItens) => isAtivoNaData(combo, day));
    read();
    for (const each of deeds) {
      const { clientId, priceTableId, mode } = form.draft;
      act(form, each, office, combos);
      const isOther =
        clientId !== form.draft.clientId ||
        priceTableId !== form.draft.priceTableId ||
        mode !== form.draft.mode;
      if (isOther) read();
    }
    read();
  }

  const compare = async (orderId: string, said: Announced, hasChanged: boolean) => {
    const order = await office.booked(orderId);
    const waits = order.status === 'pending_approval';
    tally.saved += 1;
    if (waits) tally.waiting += 1;
    expect(Number(order.valor_total), 'total').toBeCloseTo(said.total, 2);
    if (!hasChanged) {
      expect(Number(order.valor_st), 'st').toBeCloseTo(said.st, 2);
      expect(Number(order.valor_ipi), 'ipi').toBeCloseTo(said.ipi, 2);
    }
    // Beyond the budget, nothing is booked before somebody has decided.
    const spent = Number((waits ? order.cost : order.spent[said.payer ?? '']) ?? 0);
    const others = Object.keys(order.spent).filter((id) => id !== said.payer);
    expect(others, 'somebody else pays').toEqual([]);
    // Each line is booked in whole cents.
    const cents = 0.0051 * said.lines + 0.001;
    if (hasChanged) {
      // The office may make an order dearer only where its salesperson hears of it.
      const isDearer = order.status === 'pending' && spent > said.spent + cents;
      expect(!isDearer || (await tellDearerOrder(order as { id: string }, said.spent)), 'unheard of').toBe(
        true,
      );
    } else {
      expect(Math.abs(spent - said.spent) <= cents, `FLEX: announced ${said.spent}, booked ${spent}`).toBe(
        true,
      );
      expect(order.status, 'outcome').toBe(said.waits ? 'pending_approval' : 'pending');
    }
    if ('motivos_espera' in order)
      expect((order.motivos_espera ?? []).length > 0, 'reasons').toBe(order.status !== 'pending');
  };

  /** The order's id, unless it was never stored. */
  async function place(): Promise<string | null> {
    if (story.road === 'portal' || story.road === 'import') {
      const bought = story.deeds.filter((each) => each.do === 'add');
      const units = new Map(bought.map(({ at, amount }) => [ids.product(at), Math.ceil(amount)]));
      if (units.size === 0) return null;
      if (story.road === 'import') return office.bringIn(units);
      const orderId = await buy(units);
      if (orderId) tally.saved += 1;
      return orderId;
    }
    const form = openForm(unreadMarket, '', newId);
    const userId = await office.enter(story.who);
    const rules = await office.readRules();
    form.read(marketFor(rules, form.draft, story.who, dayOf(taken)));
    form.send({ type: 'customerChosen', clientId: ids.customer(0) });
    await write(form, story.who, story.deeds, dayOf(taken));
    if (isSaveBlocked(form.draft)) return null;
    const isDraft = story.road === 'draft';
    const input = silently(orderInput(form.draft, { isDraft }));
    const said = announced(form, false);
    const memory = memoryFor(null, input);
    const saver = { userId, tenantId: office.tenantId, memory };
    let orderId: string;
    if (story.road === 'offline') {
      vi.useFakeTimers({ toFake: ['Date'], now: taken });
      await createOrder(input, { ...saver, isOnline: false });
      vi.useRealTimers();
      if (story.meanwhile) await office.change(story.meanwhile);
      expect(await flushOrderOutbox()).toMatchObject({ sent: 1, failed: 0 });
      const { rows } = await office.db.query<{ id: string }>('select id from pedidos');
      orderId = rows[0]!.id;
    } else {
      if (story.meanwhile) await office.change(story.meanwhile);
      try {
        orderId = await arrivedId(await createOrder(input, { ...saver, isOnline: true }));
      } catch (error) {
        // By rules that the form didn't know yet; its user is told, and still has it open.
        if (story.meanwhile) return null;
        throw error;
      }
    }
    if (!isDraft) await compare(orderId, said, !!story.meanwhile);
    return orderId;
  }

  /** The id of the order that was saved, which is another one for a copy. */
  async function reopen(orderId: string, later: NonNullable<Story['later']>): Promise<string | null> {
    const before = await office.booked(orderId);
    const { who, changes } = later;
    const isSent = later.how === 'send' && before.status === 'draft' && !story.meanwhile;
    const how = later.how === 'copy' ? 'copy' : 'edit';
    // Nobody sees the form then: it tells only what it would have announced.
    const deeds = isSent ? [] : later.deeds;
    if (changes && !isSent) await office.change(changes);
    const next = openForm(unreadMarket, '', newId);
    const nextUser = await office.enter(who);
    const nextRules = await office.readRules();
    const today = dayOf(moment);
    next.read(marketFor(nextRules, next.draft, who, today));
    const stored = await unlessHidden(office.load(orderId));
    if (!stored) return null;
    if (how === 'edit') next.send({ type: 'storedOrderOpened', ...stored });
    else next.send({ type: 'storedOrderCopied', ...stored, otherProducts: [] });
    next.read(marketFor(nextRules, next.draft, who, today));
    // The portal and imports name neither.
    next.send({ type: 'headerChanged', changes: { filialId: ids.branch, operacaoId: ids.operation } });
    const own = how === 'edit' ? Number(before.spent[responsibleSellerOf(next.draft) ?? ''] ?? 0) : 0;
    // Campaigns, which the portal doesn't know, bring their gifts with any form.
    const isAsOrdered = next.draft.items.every((line) => line.agreed?.hasOwnPrice && !line.campanhaId);
    if (how === 'edit' && isAsOrdered && stored.lines.every((line) => line.percentual_desconto === 0)) {
      expect(orderTotals(next.draft).orderTotal, 'promised').toBeCloseTo(Number(before.valor_total), 2);
    }
    await write(next, who, deeds, today, own);
    if (isSaveBlocked(next.draft)) return null;
    const again = silently(orderInput(next.draft));
    const said = announced(next, how === 'edit' && before.status === 'pending_approval');
    let savedId = orderId;
    if (isSent) {
      const sent = changeRows(
        supabase.from('pedidos').update({ status: 'pending' }).eq('id', orderId).select('id'),
        1,
        'Pedido não encontrado',
      );
      if (!(await unlessHidden(sent))) return null;
      // It goes as it was stored, while the form works values out anew from their rounded discounts.
      Object.assign(said, {
        total: Number(before.valor_total),
        st: Number(before.valor_st),
        ipi: Number(before.valor_ipi),
      });
    } else if (how === 'edit') {
      if (!(await unlessHidden(updateOrder({ ...again, orderId }, { key: newId() })))) return null;
    } else {
      const saver = { userId: nextUser, tenantId: office.tenantId, memory: memoryFor(null, again) };
      savedId = await arrivedId(await createOrder(again, { ...saver, isOnline: true }));
    }
    await compare(savedId, said, false);
    if (savedId === orderId) {
      const hasTypedPrice = story.deeds.some((each) => each.do === 'price');
      if (before.status === 'draft' && hasTypedPrice) tally.reopened.typedDraft += 1;
      if (before.aprovado_por) tally.reopened.approved += 1;
      if (story.road === 'portal') tally.reopened.portal += 1;
      if (story.road === 'import') tally.reopened.imported += 1;
    }
    return savedId;
  }

  const orderId = await place();
  const { later } = story;
  if (!orderId || !later) return;
  if (story.isApproved) await office.approve(orderId);
  const savedId = await reopen(orderId, later);
  if (savedId && later.thereafter)
    await reopen(savedId, { ...later, how: 'edit', deeds: later.thereafter, changes: null });
}
