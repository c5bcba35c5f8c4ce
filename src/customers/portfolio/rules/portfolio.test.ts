/*
 * Pins down the rules of the customer list with small made-up customers: credit status, phone
 * numbers, form values, search, paging and filters. Customers come from `build`, and the list and
 * filter tables spread a few fields over a neutral baseline, so that a row shows just what it
 * changes. The list tests share `rows`, the filter table shares `facts` and a fixed `now`. The
 * test bodies assign to none of these.
 */
import { expect, test } from 'vitest';
import { clienteStatusKey } from './credit';
import { type Cliente, clienteColumns, clienteDisplayName, whatsAppNumber } from './customer';
import { findClientes, initialLettersOf, type ListRequest, pageOf, searchableClientes } from './customerList';
import {
  type ClienteFilters,
  countActiveClienteFilters,
  defaultClienteFilters,
  passesFilters,
  readDays,
} from './filters';

/**
 * The id follows `codigo`, or is 'x' without one; a given `id` wins because `fields` is spread
 * last. The cast allows columns to be left out, so a rule that reads a further column gets
 * undefined here.
 */
const build = (fields: Partial<Cliente>): Cliente =>
  ({ id: fields.codigo ?? 'x', razao_social: 'Mercado', status: 'ativo', ...fields }) as Cliente;

test.each([
  { name: 'no limit', fields: { limite_credito: 0, saldo_devedor: 900 }, overdue: false, key: 'ok' },
  { name: 'at 80 %', fields: { limite_credito: 1000, saldo_devedor: 800 }, overdue: false, key: 'warning' },
  { name: 'below 80 %', fields: { limite_credito: 1000, saldo_devedor: 799.99 }, overdue: false, key: 'ok' },
  {
    name: 'overdue',
    fields: { limite_credito: 1000, saldo_devedor: 900 },
    overdue: true,
    key: 'boleto_aberto',
  },
  { name: 'blocked and overdue', fields: { status: 'bloqueado' }, overdue: true, key: 'blocked' },
  { name: 'inactive and overdue', fields: { status: 'inativo' }, overdue: true, key: 'inativo' },
])('a customer with $name shows $key', ({ fields, overdue, key }) => {
  expect(clienteStatusKey(build(fields), overdue)).toBe(key);
});

// In the second row the area code equals the country code, so a leading 55 alone must not pass for
// the prefix: its 10 digits become 12, while the 13 digits of the third row stay as they are.
test.each([
  ['(11) 99999-9999', '5511999999999'],
  ['(55) 3222-1111', '555532221111'],
  ['+55 11 99999-9999', '5511999999999'],
])('%s is called on WhatsApp as %s', (phone, number) => expect(whatsAppNumber(phone)).toBe(number));

test('a form writes empty texts as no value, and keeps a position on the equator', () => {
  const columns = clienteColumns({ codigo: '1', razao_social: 'A', nome_fantasia: '', latitude: 0 });
  expect(columns).toMatchObject({ nome_fantasia: null, latitude: 0, longitude: null, limite_credito: 0 });
  expect(clienteDisplayName({ razao_social: 'A Ltda', nome_fantasia: 'Casa A' })).toBe('Casa A (A Ltda)');
});

/**
 * `customerIds: null` sets no portfolio limit, whereas an empty array finds nobody; the two must
 * stay distinct.
 */
const everybody: ListRequest = {
  search: '',
  letter: '',
  customerIds: null,
  includeInactive: false,
  typeIds: [],
};
/**
 * Érica must be listed before Esquina and Zebra, though a comparison of character codes would put
 * É after Z.
 */
const rows = searchableClientes([
  build({ codigo: '3', razao_social: 'Zebra', cidade: 'Campinas' }),
  build({ codigo: '1', razao_social: 'Érica Doces', nome_fantasia: '100% Doce' }),
  build({ codigo: '2', razao_social: 'Empório', status: 'inativo' }),
  build({ codigo: '4', razao_social: 'Esquina', tipo_cliente_id: 't' }),
]);

test.each<{ name: string; request: Partial<ListRequest>; found: string[] }>([
  { name: 'all active ones by name', request: {}, found: ['1', '4', '3'] },
  { name: 'a letter without its accented sister', request: { letter: 'e' }, found: ['4'] },
  { name: 'text as it was typed', request: { search: ' 100% ' }, found: ['1'] },
  { name: 'inactive ones too', request: { search: 'emp', includeInactive: true }, found: ['2'] },
  { name: 'one portfolio', request: { customerIds: ['3'] }, found: ['3'] },
  { name: 'nobody in an empty portfolio', request: { customerIds: [] }, found: [] },
  { name: 'one type', request: { typeIds: ['t'] }, found: ['4'] },
])('the list on the device finds $name', ({ request, found }) => {
  expect(findClientes(rows, { ...everybody, ...request }).map(({ codigo }) => codigo)).toEqual(found);
});

test('fifty customers fill one page, the next one opens a second', () => {
  // Codes 0 to 50 make 51 customers. `slice(1)` leaves exactly 50, which must not announce a
  // second page; pages count from 0, so page 1 holds the one left over.
  const many = Array.from({ length: 51 }, (_, index) => build({ codigo: String(index) }));
  expect(pageOf(many.slice(1), 0)).toMatchObject({ nextPage: undefined, totalCount: 50 });
  expect(pageOf(many, 0).nextPage).toBe(1);
  expect(pageOf(many, 1).data).toHaveLength(1);
  expect([...initialLettersOf(rows.map(({ cliente }) => cliente))].sort()).toEqual(['E', 'Z']);
});

const now = new Date('2026-03-31T12:00:00-03:00');
/**
 * 'recent' lies exactly 29 days before `now` and 'old' at least 30. `nonBuyers: undefined` stands
 * for an answer that has not arrived, which must let customers pass and not empty the list.
 */
const facts = {
  overdueIds: new Set(['late']),
  lastPurchases: new Map([
    ['recent', '2026-03-02T12:00:00-03:00'],
    ['old', '2026-03-01'],
  ]),
  openActions: new Set(['busy']),
  nonBuyers: undefined,
};

test.each<{ name: string; filters: Partial<ClienteFilters>; id: string; passes: boolean }>([
  { name: 'bought 29 days ago', filters: { diasSemCompra: 30 }, id: 'recent', passes: false },
  { name: 'bought 30 days ago', filters: { diasSemCompra: 30 }, id: 'old', passes: true },
  { name: 'never bought', filters: { diasSemCompra: 30 }, id: 'new', passes: true },
  { name: 'owes, asked for', filters: { credito: ['boleto_vencido'] }, id: 'late', passes: true },
  { name: 'owes nothing', filters: { credito: ['boleto_vencido'] }, id: 'new', passes: false },
  { name: 'has no action', filters: { acoes: 'none' }, id: 'busy', passes: false },
  { name: 'answer on its way', filters: { produtosNaoComprados: ['p'] }, id: 'new', passes: true },
])('a customer who $name: shown is $passes', ({ filters, id, passes }) => {
  expect(passesFilters(build({ id }), { ...defaultClienteFilters, ...filters }, facts, now)).toBe(passes);
});

test('the badge counts groups of filters, not the window alone; days are whole and above 0', () => {
  expect(countActiveClienteFilters({ ...defaultClienteFilters, janelaNaoComprou: 90 })).toBe(0);
  // Two states are one group and the actions another, hence 2 and not 3.
  expect(countActiveClienteFilters({ ...defaultClienteFilters, ufs: ['SP', 'MG'], acoes: 'none' })).toBe(2);
  expect(['0', '-5', 'abc', '45'].map(readDays)).toEqual([null, null, null, 45]);
});
