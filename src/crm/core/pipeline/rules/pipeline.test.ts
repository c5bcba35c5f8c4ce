/*
 * Checks the rules that date, match, filter, group and save deals, and the text an activity leaves
 * as a comment. The cases hand plain objects to the functions and pass the current day or moment
 * in where it matters, so the results do not hang on the day of the run. `contact` and `customers`
 * are shared by the customer cases, and no case changes them.
 */
import { expect, test } from 'vitest';
import { activityComment } from './activityComment';
import { dealColumns, dealFormDefaults } from './dealForm';
import {
  byStage,
  closeDateStatus,
  type Deal,
  noFilters,
  passesFilters,
  pendingActivityStatuses,
} from './deals';
import { linkedCustomers, namesToLookUp } from './linkedCustomer';

const contact = (name: string | null, company_name: string | null = null) => ({
  name,
  company_name,
  phone: '55',
  email: null,
  cargo: null,
});

// Both ends of the warning band count: seen from 10 March, the day itself and 17 March, seven days
// on, still warn, while 18 March no longer does. A deal without a date is normal, not late.
test.each([
  ['2026-03-09', 'overdue'],
  ['2026-03-10', 'warning'],
  ['2026-03-17', 'warning'],
  ['2026-03-18', 'normal'],
  [null, 'normal'],
])('on 10 March a deal that should close on %s is %s', (expected_close_date, status) =>
  expect(closeDateStatus({ expected_close_date }, '2026-03-10')).toBe(status),
);

test('one late activity makes its deal late, whatever else is planned', () => {
  const at = (opportunity_id: string, due_date: string | null) => ({ opportunity_id, due_date });
  const statuses = pendingActivityStatuses(
    [at('a', '2026-03-01T10:00:00'), at('a', '2026-04-01T10:00:00'), at('b', null)],
    new Date('2026-03-10T10:00:00'),
  );
  // Deal `a` has one activity nine days late and one still ahead, and the late one decides. An
  // activity without a due date is merely pending.
  expect([...statuses]).toEqual([
    ['a', 'overdue'],
    ['b', 'pending'],
  ]);
});

/**
 * The names overlap on purpose: 2 trades under the legal name of 1, and 3 and 4 share a legal
 * name, so each case shows which field decides.
 */
const customers = [
  { id: '1', razao_social: 'Padaria Sol', nome_fantasia: 'Sol' },
  { id: '2', razao_social: 'Comercial Lima', nome_fantasia: 'Padaria Sol' },
  { id: '3', razao_social: 'Mercado Bom', nome_fantasia: 'Unidade 1' },
  { id: '4', razao_social: 'Mercado Bom', nome_fantasia: 'Unidade 2' },
];
// "padaria sol" fits 1 by legal name and 2 by trade name, whatever the capitals, and the trade
// name wins. "Mercado Bom" as the contact's own name fits two legal names and links nobody, but as
// the company name it takes the first, 3, unless the contact's name singles out 4.
test.each([
  { name: 'two under its name: the one known by it', contact: contact('padaria sol'), customer: '2' },
  {
    name: 'two companies of one name, none known by it',
    contact: contact('Mercado Bom'),
    customer: undefined,
  },
  { name: 'the company: the first of two', contact: contact('Ana', 'Mercado Bom'), customer: '3' },
  { name: 'the company and the shop', contact: contact('Unidade 2', 'Mercado Bom'), customer: '4' },
  { name: 'nobody', contact: contact('Ana'), customer: undefined },
])('a deal finds its customer by $name', ({ contact: person, customer }) => {
  const deal = { id: 'd', account: null, contact: person };
  expect(linkedCustomers([deal], customers).get('d')).toBe(customer);
});

test('a linked account needs no look-up', () => {
  // Customer 9 is not in the list, so the answer can only come from the account; the contact's
  // name alone would have led to customer 2.
  const account = { id: 'a', razao_social: 'x', nome_fantasia: null, cliente_id: '9' };
  const deal = { id: 'd', account, contact: contact('Padaria Sol') };
  expect(namesToLookUp([deal])).toEqual([]);
  expect(linkedCustomers([deal], customers).get('d')).toBe('9');
});

test('filters bound values and local days, and a deal whose stage is gone is not lost', () => {
  // The time has no offset and is read as local. At 23:30 the date in UTC may already be 6 March,
  // which the one-day range below would miss.
  const deal = {
    value: null,
    tags: [{ id: 't' }],
    stage_id: 'gone',
    created_at: '2026-03-05T23:30:00',
  } as unknown as Deal;
  const passes = (filters: Partial<typeof noFilters>) => passesFilters({ ...noFilters, ...filters })(deal);
  // A deal without a value counts as zero: it passes a minimum of 0 but not one of 1.
  expect(passes({ tag: 't', min: 0, from: '2026-03-05', to: '2026-03-05' })).toBe(true);
  expect(passes({ min: 1 })).toBe(false);
  expect(passes({ to: '2026-03-04' })).toBe(false);
  // Stage `gone` is not among those given, so the deal lands under the key null instead of
  // vanishing from the board.
  expect(byStage([deal], [{ id: 's' }]).get(null)).toEqual([deal]);
});

test.each([
  [null, 50],
  [0, 50],
  [100, 100],
])('a probability of %s is kept as %i', (probability, kept) =>
  expect(dealColumns({ ...dealFormDefaults, probability }).probability).toBe(kept),
);

test('an activity leaves its trace among the comments', () => {
  const activity = { title: 'Ligar', type: 'email', description: '', due_date: '2026-03-05T10:00' };
  expect(activityComment(activity)).toBe('📋 Atividade criada: Ligar\n\nTipo: E-mail\nPrazo: 05/03/2026');
  // Without a due date the line reads "Sem prazo", and the description gets a line only when there
  // is one.
  expect(activityComment({ ...activity, due_date: '', description: 'Cedo' })).toBe(
    '📋 Atividade criada: Ligar\n\nTipo: E-mail\nPrazo: Sem prazo\nDescrição: Cedo',
  );
});
