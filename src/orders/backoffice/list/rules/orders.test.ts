/*
 * Checks the rules behind the order list: building rows, naming saved ones, choosing the state to
 * show, wording dates, and filtering. The cases start from one stored order, which `row` converts
 * through toPedidoListRow and then overrides field by field, so each case spells out only what
 * matters to it. Cases that depend on the present moment pass a fixed `now`, which keeps them
 * independent of the day they run.
 */
import { describe, expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { matchesFilters, type Period, periodBounds, shownOrders } from './orderFilters';
import { type PedidoListRow, type StoredListOrder, toPedidoListRow, withCustomerNames } from './orderRow';
import { displayStateOf, formatOrderDateLabel } from './orderStatus';

/**
 * Several values are edge cases on purpose of the tests below: coordinates of 0, null amounts, a
 * blank trade name, and one relation given as a list while the other is a single object.
 */
const stored: StoredListOrder = {
  id: 'p1',
  numero: 'PED-000001',
  cliente_id: 'c1',
  data_pedido: '2026-03-10T09:05:00-03:00',
  created_at: '2026-03-10T09:05:00-03:00',
  valor_total: 100,
  valor_st: null,
  valor_ipi: null,
  valor_bonificacao: null,
  status: 'pending',
  motivo_cancelamento: null,
  data_cancelamento: null,
  cancelado_por: null,
  latitude: 0,
  longitude: -47,
  vendedor_id: asVendedorId('v1'),
  origem: null,
  enviado_erp_em: null,
  numero_pedido_erp: null,
  observacoes: null,
  situacao_codigo: null,
  requer_aprovacao_preco: false,
  aprovado_por: null,
  cliente: {
    codigo: '1042',
    razao_social: 'São João Ltda',
    nome_fantasia: '',
    endereco: 'Rua A',
    numero: null,
    bairro: 'Centro',
    cidade: 'Campinas',
    uf: 'SP',
    latitude: 0,
    longitude: 0,
  },
  operacao: [{ descricao: 'VENDA' }],
  vendedor: { nome: 'Ana' },
};
/**
 * Overrides are laid over the finished row, not over the stored order, so derived fields do not
 * follow them: row({ origem: 'b2b' }) still has `is_b2b` false.
 */
const row = (fields: Partial<PedidoListRow> = {}) => ({ ...toPedidoListRow(stored, 5.5), ...fields });

test('a stored order becomes a row of the list', () => {
  // The blank trade name gives way to the legal name, the missing street number leaves no gap in
  // the address, and the zero latitude becomes null while -47 stays.
  expect(row()).toMatchObject({
    cliente_nome: 'São João Ltda',
    cliente_endereco: 'Rua A, Centro, Campinas, SP',
    cliente_latitude: null,
    latitude: null,
    longitude: -47,
    valor_st: 0,
    itens_count: 5.5,
    operacao_descricao: 'VENDA',
    is_b2b: false,
  });
  // Without a customer the name has a fallback word, whereas the address stays null.
  expect(toPedidoListRow({ ...stored, cliente: null }, 0)).toMatchObject({
    cliente_nome: 'Cliente',
    cliente_endereco: null,
  });
});

test('saved rows without a name get it from the catalog, by id or by code', () => {
  // The first row holds both id 'c1' and code '1042', which point to different customers, so it
  // proves that the id goes first. The second has an unknown id and is found by code, text against
  // number.
  const named = withCustomerNames(
    [
      row({ cliente_nome: '', cliente_uf: null }),
      row({ cliente_nome: '', cliente_id: 'gone' }),
      row({ cliente_nome: 'Bar' }),
    ],
    [
      { id: 'c1', codigo: 7, razao_social: 'Por id', uf: 'PR' },
      { id: 'c2', codigo: 1042, nome_fantasia: 'Por código' },
    ],
  );
  expect(named.map(({ cliente_nome }) => cliente_nome)).toEqual(['Por id', 'Por código', 'Bar']);
  // The null state is filled from the same customer that gave the name.
  expect(named[0]?.cliente_uf).toBe('PR');
});

// Code 999 is not in the ERP table, so the order's own status decides. Code 0 is falsy and is
// passed over, after which the sending date outranks 'approved'. 'pending_approval' has no look of
// its own and shows as 'Aguardando'.
test.each([
  [{ situacao_codigo: 272, status: 'pending' }, 'Faturado'],
  [{ situacao_codigo: 261, status: 'delivered' }, 'Cancelado'],
  [{ situacao_codigo: 999, status: 'shipped' }, 'Em trânsito'],
  [{ situacao_codigo: 0, status: 'approved', enviado_erp_em: '2026-03-10' }, 'Enviado ERP'],
  [{ status: 'pending_approval' }, 'Aguardando'],
  [{ status: 'processing' }, 'Em processamento'],
])('an order with %j is shown as %s', (fields, label) => {
  expect(displayStateOf(row(fields)).label).toBe(label);
});

test('the day of an order in words', () => {
  // Late in the evening at -03:00 it is already 11 March in UTC, so a day taken from UTC would
  // fail the first expectation.
  const now = new Date('2026-03-10T22:00:00-03:00');
  const label = (timestamp: string) => formatOrderDateLabel(timestamp, now);
  expect(label('2026-03-10T09:05:00-03:00')).toBe('Hoje, 09:05');
  // 02:30 UTC on the 10th is 23:30 on the 9th at -03:00, so both the day and the hour must follow
  // local time, not the written text.
  expect(label('2026-03-10T02:30:00Z')).toBe('Ontem, 23:30');
  expect(label('2026-03-08T14:05:00-03:00')).toBe('08/03, 14:05');
});

describe('filters', () => {
  const now = new Date('2026-03-10T15:00:00-03:00');
  // Runs the two steps as a pair: periodBounds turns the period into limits, and matchesFilters
  // holds the order's date against them.
  const isIn = (period: Period, moment: string) =>
    matchesFilters(row({ data_pedido: moment }), periodBounds(period, now));

  // Code '7' reaches back to midnight of 3 March although `now` is 15:00 on the 10th, so it counts
  // whole days, not hours. A custom range includes its last day up to 23:59:59, and missing or
  // unreadable dates set no limit.
  test.each<[Period, string, boolean]>([
    [{ code: '-2', from: null, to: null }, '2026-03-10T00:00:00-03:00', false],
    [{ code: '-2', from: null, to: null }, '2026-03-09T23:59:00-03:00', true],
    [{ code: '7', from: null, to: null }, '2026-03-03T00:00:00-03:00', true],
    [{ code: '-3', from: '2026-03-01', to: '2026-03-01' }, '2026-03-01T23:59:59-03:00', true],
    [{ code: '-3', from: '2026-03-01', to: '2026-03-01' }, '2026-03-02T00:00:00-03:00', false],
    [{ code: '-3', from: null, to: null }, '2020-01-01T00:00:00-03:00', true],
    [{ code: '-3', from: 'ontem', to: 'hoje' }, '2020-01-01T00:00:00-03:00', true],
  ])('period %j and an order of %s: %s', (period, moment, expected) => {
    expect(isIn(period, moment)).toBe(expected);
  });

  test('search finds numbers of the ERP; typed orders include those without an origin', () => {
    // Only 'b' has a later date; 'a' and 'c' share theirs, so their order shows that ties keep the
    // given sequence.
    const rows = [
      row({ id: 'a', numero_pedido_erp: '99812' }),
      row({ id: 'b', origem: 'afvm', data_pedido: '2026-03-11T09:00:00-03:00' }),
      row({ id: 'c', origem: 'b2b' }),
    ];
    const ids = (search: string, origin: 'all' | 'digitado' | 'importado') =>
      shownOrders(rows, search, origin).map(({ id }) => id);
    // A part of the ERP number is enough for a match.
    expect(ids('9981', 'all')).toEqual(['a']);
    // All three share the customer 'São João Ltda', so this shows that case does not matter and
    // that the newest order comes first.
    expect(ids('SÃO', 'all')).toEqual(['b', 'a', 'c']);
    // A null origin and 'b2b' both count as typed; 'afvm' counts as imported.
    expect(ids('', 'digitado')).toEqual(['a', 'c']);
    expect(ids('', 'importado')).toEqual(['b']);
  });
});
