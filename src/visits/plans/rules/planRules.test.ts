/*
 * Tests the rules around the plan editor: ticking days, saving them, counting and measuring the
 * weeks, numbering the map, filtering customers and building the address query. One helper makes
 * complete customers, so each test names only the fields that matter to it. The small plan in the
 * middle is shared by the tests on counting, measuring and the map, so a change to it alters the
 * numbers expected in all three.
 */
import { expect, test } from 'vitest';
import { defaultClienteFilters, filterClientes } from './clientFilters';
import { geocodeQueryOf } from './geocodeQuery';
import type { ClienteRoteiro } from './plan';
import { dayRoutes, frequencyText, shownStops, visitNumbers } from './planMap';
import {
  countVisits,
  daysByCliente,
  itemsToSave,
  removeDays,
  selectionsOfClientes,
  selectionsOfItems,
  serviceDaysToSave,
  setOneDay,
  toggleDays,
} from './selections';
import { daysToMeasure, hoursAndMinutes, placedStops, weekMetrics } from './weekMetrics';

/**
 * Weekly by default, since no frequency is set, and placed at -22, -47.
 */
const cliente = (id: string, changes: Partial<ClienteRoteiro> = {}): ClienteRoteiro => ({
  id,
  codigo: id,
  razao_social: id,
  nome_fantasia: null,
  endereco: null,
  numero: null,
  bairro: null,
  cidade: 'Campinas',
  uf: 'SP',
  status: 'ativo',
  latitude: -22,
  longitude: -47,
  dias_atendimento: null,
  frequencia_atendimento: null,
  quinzena_inicio: null,
  ...changes,
});
const byId = (clientes: readonly ClienteRoteiro[]) => new Map(clientes.map((each) => [each.id, each]));

test('a customer whose day is ticked anew moves to the end, and one without days leaves the plan', () => {
  const start = selectionsOfItems([
    { cliente_id: 'a', dia_semana: 'segunda' },
    { cliente_id: 'b', dia_semana: 'terca' },
    { cliente_id: 'a', dia_semana: 'quarta' },
  ]);
  expect(start).toEqual([
    { clienteId: 'a', dias: ['segunda', 'quarta'] },
    { clienteId: 'b', dias: ['terca'] },
  ]);
  // Wednesday was ticked and goes, Friday was not and comes; Monday is not touched.
  const changed = toggleDays(start, 'a', ['quarta', 'sexta']);
  expect(itemsToSave(changed)).toEqual([
    { cliente_id: 'b', dia_semana: 'terca' },
    { cliente_id: 'a', dia_semana: 'segunda' },
    { cliente_id: 'a', dia_semana: 'sexta' },
  ]);
  // Taking away his only day removes the customer altogether.
  expect(toggleDays(changed, 'b', ['terca'])).toEqual([{ clienteId: 'a', dias: ['segunda', 'sexta'] }]);
  // In contrast to ticking, setting one day keeps those already in the plan at their place and
  // replaces their days; only new ones go to the end.
  expect(setOneDay(start, ['c', 'a'], 'sabado')).toEqual([
    { clienteId: 'a', dias: ['sabado'] },
    { clienteId: 'b', dias: ['terca'] },
    { clienteId: 'c', dias: ['sabado'] },
  ]);
  expect(removeDays(start, ['a'])).toEqual([{ clienteId: 'b', dias: ['terca'] }]);
});

test('saving keeps Sundays, and the days of who was taken out; unchanged customers are not written', () => {
  // The codes stand out of weekday order on purpose: the order of stored days must not count as a
  // change.
  const clientes = [
    cliente('same', { dias_atendimento: ['qua', 'seg'] }),
    cliente('sunday', { dias_atendimento: ['seg', 'dom'] }),
    cliente('out', { dias_atendimento: ['sex'] }),
    cliente('none'),
  ];
  const start = selectionsOfClientes(clientes);
  expect(serviceDaysToSave(start, clientes)).toEqual([]);
  const changed = removeDays(toggleDays(start, 'sunday', ['terca']), ['out']);
  // Sunday has no tick in the plan and is put back behind the planned days. The customer who was
  // taken out is absent, so his stored Friday stays.
  expect(serviceDaysToSave(changed, clientes)).toEqual([
    { cliente_id: 'sunday', dias_atendimento: ['seg', 'ter', 'dom'] },
  ]);
});

/**
 * The weekly customer and the one without a position are due in every week, "third" in week 3
 * only, and "second" in weeks 2 and 4.
 */
const plan = [
  cliente('weekly'),
  cliente('third', { frequencia_atendimento: 'mensal', quinzena_inicio: '3', latitude: -22.2 }),
  cliente('second', { frequencia_atendimento: 'quinzenal', quinzena_inicio: 'segunda', latitude: -22.1 }),
  cliente('lost', { latitude: null }),
];
const allOnMonday = setOneDay([], ['weekly', 'third', 'second', 'lost'], 'segunda');

// Week 0 stands for the whole plan, whatever the frequency. Week 1 has the two weekly customers;
// weeks 2 and 3 add one each.
test.each([
  { week: 0, total: 4 },
  { week: 1, total: 2 },
  { week: 2, total: 3 },
  { week: 3, total: 3 },
] as const)('week $week of the plan has $total visits', ({ week, total }) => {
  expect(countVisits(allOnMonday, byId(plan), week)).toEqual({
    total,
    days: [{ value: 'segunda', label: 'Seg', count: total }],
  });
});

test('each week is measured with its own customers, and a day without an answer leaves it incomplete', () => {
  const base = { latitude: -21, longitude: -47 };
  // The customer without a position, counted as a visit above, is missing here because no route
  // can lead to him.
  const days = daysToMeasure(placedStops(allOnMonday, byId(plan)), base);
  expect(days.map(({ week, waypoints }) => [week, ...waypoints.map(({ id }) => id)])).toEqual([
    [1, '__start__', 'weekly', '__end__'],
    [2, '__start__', 'weekly', 'second', '__end__'],
    [3, '__start__', 'weekly', 'third', '__end__'],
    [4, '__start__', 'weekly', 'second', '__end__'],
  ]);
  const travel = { km: 12.34, minutes: 20.4 };
  const [first, second] = weekMetrics(
    days.map((day) => ({ ...day, travel: day.week === 2 ? null : travel })),
    30,
  );
  // One visit of 30 minutes and 20.4 minutes of travel make 50.4, rounded to 50.
  expect(first).toMatchObject({ totalKm: 12.3, totalMin: 50, isWhole: true });
  // Two visits still count their 60 minutes when the travel is unknown.
  expect(second).toMatchObject({ totalKm: 0, totalMin: 60, isWhole: false });
  expect(hoursAndMinutes(125)).toBe('02:05');
});

test('the map numbers the stops of a day from the base, and leaves out who is not visited in the week', () => {
  const selections = toggleDays(allOnMonday, 'second', ['quarta']);
  const stops = (week: 0 | 2, filter: 'todos' | 'quarta') =>
    shownStops(plan, daysByCliente(selections), week, filter);
  const numbers = (week: 0 | 2, filter: 'todos' | 'quarta') =>
    Object.fromEntries(
      visitNumbers(dayRoutes(stops(week, filter), filter, { latitude: -23, longitude: -47 })),
    );
  // From the base in the south, -22.2 comes first, then -22.1, then -22. "second" is also due on
  // Wednesday, as its only stop, but keeps the 2 from Monday.
  expect(numbers(0, 'todos')).toEqual({ third: 1, second: 2, weekly: 3 });
  // In week 2 "third" drops out and the others move up.
  expect(numbers(2, 'todos')).toEqual({ second: 1, weekly: 2 });
  expect(numbers(0, 'quarta')).toEqual({ second: 1 });
  expect(plan.map(frequencyText)).toEqual([
    'sem frequência',
    'mensal (3ª sem)',
    'quinzenal (2ª quinzena)',
    'sem frequência',
  ]);
});

// The centre of Campinas is the mean of its located customers, -22 and -22.5, so -22.25. The
// neighbour at -22.3 is about 6 km away and within the circle, while both customers of the city
// itself are about 28 km off. A city that has no located customer gives no circle, and then
// everybody passes.
test.each([
  { name: 'a city', filters: { cidade: 'CAMPINAS' }, expected: ['centre', 'far', 'unplaced'] },
  {
    name: 'a circle around a city, whatever the town',
    filters: { cidade: 'CAMPINAS', usaRaio: true, raioKm: 20 },
    expected: ['neighbour'],
  },
  {
    name: 'a circle around a city that nobody has located',
    filters: { cidade: 'NOWHERE', usaRaio: true },
    expected: ['centre', 'far', 'unplaced', 'neighbour', 'nowhere'],
  },
  {
    name: 'customers without a frequency',
    filters: { frequencia: 'sem_freq' },
    expected: ['unplaced', 'nowhere'],
  },
  { name: 'customers without a position', filters: { geo: 'sem_geo' }, expected: ['unplaced', 'nowhere'] },
  { name: 'stored days, not ticks', day: 'segunda' as const, expected: ['neighbour'] },
  { name: 'nobody, when that is the answer', aiIds: [], expected: [] },
])('filters by $name', ({ filters, day = null, aiIds = null, expected }) => {
  const weekly = { frequencia_atendimento: 'Semanal' };
  // A latitude of 0 counts as no position, just as null does; otherwise "unplaced" would pull the
  // centre of the city far to the north.
  const all = [
    cliente('centre', weekly),
    cliente('far', { ...weekly, latitude: -22.5 }),
    cliente('unplaced', { latitude: 0 }),
    cliente('neighbour', { ...weekly, latitude: -22.3, cidade: 'Valinhos', dias_atendimento: ['seg'] }),
    cliente('nowhere', { cidade: 'Nowhere', latitude: null }),
  ];
  // A null list of ids means that nobody asked, whereas an empty one is an answer that matches no
  // customer.
  const wanted = { filters: { ...defaultClienteFilters, ...filters }, day, aiIds };
  expect(filterClientes(all, all, wanted).map(({ id }) => id)).toEqual(expected);
});

// Only the part before the first comma is the street, so "apto 2" goes. The number is added unless
// the street holds it already, and "S/N" has no digits to add. With neither street nor number the
// city alone is not enough for a query.
test.each([
  ['Rua A, apto 2', '120', 'Rua A 120, Campinas, SP, Brasil'],
  ['Rua  A 120, fundos', '120', 'Rua A 120, Campinas, SP, Brasil'],
  ['Rua A', 'S/N', 'Rua A, Campinas, SP, Brasil'],
  [null, '45', ' 45, Campinas, SP, Brasil'],
  [null, '0', null],
])('looks for %s, %s as %s', (endereco, numero, expected) => {
  expect(geocodeQueryOf({ endereco, numero, cidade: 'Campinas', uf: 'SP' })).toBe(expected);
});
