/*
 * Checks how an order's header gets its branch, salesperson, price table, payment terms and
 * delivery day. The tests open a form on a market of their own and look at the draft that the
 * rules leave. Some then go on with `send`, which plays an event such as a newly chosen customer,
 * or `read`, which brings in market data that arrives late. Both return the resulting draft, and
 * the form keeps its state between calls, so their order within a test matters.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { company, customer, market, openForm } from '../fixture';
import { allowedPriceTables } from './choices';

const label = (id: string, descricao: string) => ({ id, codigo: id, descricao });
const condition = (id: string, descricao: string) => ({
  ...label(id, descricao),
  parcelas: 1,
  valor_minimo_parcela: null,
});

test('a new order starts with what leaves no choice', () => {
  // The empty id opens the form for no customer. Of two operations neither is the only one, so the
  // one whose description contains "VENDA" is taken, whatever its case: "Venda normal", id 2.
  const form = openForm(market({ operations: [label('1', 'Bonificação'), label('2', 'Venda normal')] }), '');
  expect(form.draft).toMatchObject({
    filialId: 'b1',
    operacaoId: '2',
    paymentConditionId: 'p0',
    paymentMethodId: 'f1',
    priceTableId: 't1',
    deliveryDate: '2026-12-22',
  });
});

test('of several salespeople of a customer the one who takes the order sells it', () => {
  // Only c1 is among the user's own customers. For c2 the rule falls back to the salesperson in
  // the customer's record, v1.
  const ownSeller = { id: asVendedorId('v2'), customers: new Set(['c1']) };
  const customers = ['c1', 'c2'].map((id) => customer(id));
  const form = openForm(market({ ownSeller, customers }));
  expect(form.draft.vendedorIdOverride).toBe('v2');
  expect(form.send({ type: 'customerChosen', clientId: 'c2' }).vendedorIdOverride).toBe('v1');
});

test('an order leaves from the branch that last served the customer, or anybody', () => {
  const branches = ['b1', 'b2', 'b3'].map((id) => ({ id, codigo: id, nome: id }));
  // Covers three ways to a branch: c1 has one of its own, c2 points to one that is not in the
  // list, and c3 has no entry. The last two fall back to `latest`, b3.
  const lastBranches = { byCustomer: { c1: 'b2', c2: 'closed' }, latest: 'b3' };
  const customers = ['c1', 'c2', 'c3'].map((id) => customer(id));
  const form = openForm(market({ branches, customers }));
  expect(form.read({ lastBranches }).filialId).toBe('b2');
  expect(form.send({ type: 'customerChosen', clientId: 'c3' }).filialId).toBe('b3');
  expect(openForm(market({ branches, customers, lastBranches }), 'c2').draft.filialId).toBe('b3');
});

test('a company that has set no rules yet delivers on the usual day', () => {
  expect(openForm(market({ company: null }), '').draft.deliveryDate).toBe('2026-12-22');
});

test.each([
  ['one way to pay in advance is chosen', ['À vista'], '0'],
  ['with two the user chooses', ['À vista', 'Antecipado'], ''],
  ['with none nothing stands', [], ''],
])('with overdue titles %s', (_name, inAdvance, chosen) => {
  // The customer's agreed condition 9 is not paid in advance, so two overdue titles rule it out.
  // The conditions in advance are numbered from 0: a single one is taken as "0", while two or none
  // leave the field empty.
  const form = openForm(
    market({
      customers: [customer('c1', { condicao_pagamento_id: '9' })],
      conditions: [
        ...inAdvance.map((text, index) => condition(String(index), text)),
        condition('9', '30 dias'),
      ],
      receivables: { customerId: 'c1', vencidos: 2, aVencer: 0, valorTotal: 50 },
    }),
  );
  expect(form.draft.paymentConditionId).toBe(chosen);
});

test('the debts of one customer take no condition from the next', () => {
  const owing = (customerId: string, vencidos: number) => ({
    receivables: { customerId, vencidos, aVencer: 0, valorTotal: 0 },
  });
  const form = openForm(
    market({
      customers: [customer('c1'), customer('c2', { condicao_pagamento_id: 'p1' })],
      conditions: [condition('p0', 'À vista'), condition('p1', '30 dias')],
      ...owing('c1', 1),
    }),
  );
  // The debts at hand still belong to c1 here and must count as nothing for c2. Otherwise p1 would
  // give way to p0, the only condition in advance, and the later reading of c2's debts would not
  // bring it back.
  form.send({ type: 'customerChosen', clientId: 'c2' });
  expect(form.read(owing('c2', 0)).paymentConditionId).toBe('p1');
});

test('what the office has retired is not taken over from the customer', () => {
  const retired = { tabela_preco_id: 'old', condicao_pagamento_id: 'old', forma_pagamento_id: 'old' };
  const form = openForm(market({ customers: [customer('c1', retired)] }));
  expect(form.draft).toMatchObject({ priceTableId: 't1', paymentConditionId: 'p0', paymentMethodId: 'f1' });
});

test('a condition brings its usual method, which the user may change', () => {
  const form = openForm(
    market({
      conditions: [condition('p0', 'À vista'), condition('p1', '30 dias')],
      methods: [label('f1', 'Pix'), label('f2', 'Boleto')],
      conditionMethods: [
        { condicao_pagamento_id: 'p1', forma_pagamento_id: 'f1', ordem: 2 },
        { condicao_pagamento_id: 'p1', forma_pagamento_id: 'f2', ordem: null },
      ],
    }),
  );
  // A missing `ordem` sorts as 0, so f2 comes before f1 with its 2. The second change keeps
  // condition p1, which has already brought its method, so f1 stands.
  const change = (changes: object) => form.send({ type: 'headerChanged', changes }).paymentMethodId;
  expect(change({ paymentConditionId: 'p1' })).toBe('f2');
  expect(change({ paymentMethodId: 'f1' })).toBe('f1');
});

test('a customer held to his table sees no other', () => {
  const tables = ['t1', 't2'].map((id) => ({ id, codigo: id, nome: id, percentual_ajuste: 0 }));
  const restricting = { ...company, restringir_tabela_preco_cliente: true };
  const form = openForm(
    market({
      tables,
      company: restricting,
      customers: [customer('c1'), customer('c2', { restringir_tabela_preco: false })],
    }),
  );
  // c1 follows the company's setting. For c2 the customer's own `false` wins, because only a null
  // or undefined value lets the company decide.
  expect(allowedPriceTables(form.draft)).toHaveLength(1);
  expect(allowedPriceTables(form.send({ type: 'customerChosen', clientId: 'c2' }))).toHaveLength(2);
});
