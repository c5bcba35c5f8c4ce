/*
 * Tests the spreading of customers over weekdays and weeks, from the parts up to the whole. The
 * first table fills one day and checks the load of its four weeks, the second groups customers by
 * place, and the later tests read the order of the days and the Portuguese texts. Positions lie
 * around -22, -47, so distances follow from small steps in latitude. Chance enters only through
 * the grouping, which is why one test passes its own generator.
 */
import { expect, test } from 'vitest';
import { distanceKm } from '@/shared/geo';
import { type ClienteParaSugestao, sugerirRoteirizacaoLocal } from './localSuggestion';
import { agruparClientesPorDia, usualWorkingDay } from './visitDays';
import { atribuirFrequenciasSemanais, cargaSemanal, slotLabel } from './weekSlots';

/** The same course of "chance" in every run. */
const repeatable = () => {
  // The state stays between 1 and 2,147,483,646, so the result is above 0 and below 1, as with
  // Math.random but never 0. The product stays far below 2 ** 53 and is therefore exact.
  let state = 7;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
};
const entry = (latitude: number, longitude: number) => ({
  cliente: `${latitude} ${longitude}`,
  frequencia: 'semanal',
  latitude,
  longitude,
});
const sizes = (groups: readonly unknown[][]) => groups.map(({ length }) => length);

// Each week has room for 18. With 19 customers, 17 weekly ones and one in each fortnight make 17 +
// 1 = 18 in every week. Four weeks hold 4 * 18 = 72 visits, so with 73 customers all are monthly
// and one week must take 19.
test.each([
  { customers: 18, slots: { S: 18 }, loads: [18, 18, 18, 18] },
  { customers: 19, slots: { S: 17, Q1: 1, Q2: 1 }, loads: [18, 18, 18, 18] },
  { customers: 20, slots: { S: 17, Q1: 1, M2: 1, M4: 1 }, loads: [18, 18, 18, 18] },
  { customers: 30, slots: { S: 14, M1: 4, M2: 4, M3: 4, M4: 4 }, loads: [18, 18, 18, 18] },
  { customers: 73, slots: { M1: 19, M2: 18, M3: 18, M4: 18 }, loads: [19, 18, 18, 18] },
])('a day of $customers customers gives each one as many visits as the weeks have room for', (expected) => {
  const entries = Array.from({ length: expected.customers }, (_, n) => ({
    latitude: -22 - n / 1e3,
    longitude: -47,
  }));
  const slots = atribuirFrequenciasSemanais(entries, 18);
  const counts: Record<string, number> = {};
  for (const slot of slots) counts[slotLabel(slot)] = (counts[slotLabel(slot)] ?? 0) + 1;
  expect(counts).toEqual(expected.slots);
  expect(cargaSemanal(slots)).toEqual(expected.loads);
});

test.each([
  { name: 'nobody', entries: [], expected: [0, 0, 0, 0, 0] },
  {
    name: 'seven without a position, in turn',
    entries: Array(7).fill(entry(0, 0)),
    expected: [2, 2, 1, 1, 1],
  },
  {
    name: 'ten at one place, together',
    entries: Array(10).fill(entry(-22, -47)),
    expected: [10, 0, 0, 0, 0],
  },
  {
    name: 'three places and one without a position',
    entries: [entry(-22, -47), entry(0, 0), entry(-23, -47), entry(-24, -47)],
    expected: [2, 1, 1, 0, 0],
  },
])('days of $name', ({ entries, expected }) => {
  // Customers at 0, 0 are dealt out from the first day on, which is why the last case has two on
  // day one: a place of its own and the one without a position.
  expect(sizes(agruparClientesPorDia(entries, 5))).toEqual(expected);
});

test('the days near the base come first and hold more visits, and nobody is lost', () => {
  const base = { latitude: -22, longitude: -47 };
  // Five bands of 20 customers, 0.4 degrees apart, the first beside the base. No two share a
  // position.
  const entries = Array.from({ length: 100 }, (_, n) => entry(-22 - (n % 5) * 0.4, -47 - n / 5000));
  const days = agruparClientesPorDia(entries, 5, { ...usualWorkingDay, base }, repeatable());
  const [near = [], , , , far = []] = days;
  const reach = (day: typeof near) => Math.max(...day.map((place) => distanceKm(base, place)));
  expect(reach(near)).toBeLessThan(reach(far));
  expect(near.length).toBeGreaterThan(far.length);
  // The set compares objects, so a customer lost or given twice would change the count.
  expect(new Set(days.flat()).size).toBe(100);
});

test('tells why each customer got his day, and leaves out who is inactive', () => {
  const cliente = (changes: Partial<ClienteParaSugestao>): ClienteParaSugestao => ({
    id: 'a',
    status: 'ativo',
    frequencia_atendimento: null,
    latitude: -22,
    longitude: -47,
    cidade: 'Campinas',
    ...changes,
  });
  // There is no base here, so the days run from north to south: -22 gets Monday and -23 Tuesday.
  const options = { ...usualWorkingDay, incluirSabado: false };
  const { suggestions, summary } = sugerirRoteirizacaoLocal(
    [
      cliente({}),
      cliente({ id: 'b', status: 'inativo' }),
      cliente({ id: 'c', latitude: -23, frequencia_atendimento: 'quinzenal', cidade: null }),
    ],
    options,
  );
  // A missing frequency counts as weekly and gives no warning; the fortnightly customer gets one
  // because his day has room for weekly visits.
  expect(suggestions).toEqual([
    {
      clienteId: 'a',
      dias: ['segunda'],
      visit_week: null,
      visit_fortnight: null,
      frequenciaSugerida: null,
      motivo: 'Segunda [S] – Campinas. Semanas 1/1/1/1',
    },
    {
      clienteId: 'c',
      dias: ['terca'],
      visit_week: null,
      visit_fortnight: null,
      frequenciaSugerida: 'semanal',
      motivo: 'Terça [S] – N/A ⚠️ frequência sugerida: semanal (era quinzenal). Semanas 1/1/1/1',
    },
  ]);
  expect(summary.split('\n').slice(0, 4)).toEqual([
    'Algoritmo distribuiu 2 clientes em 5 dias.',
    'Capacidade: 18 visitas/dia.',
    'Segunda: 1 clientes (Campinas)',
    'Terça: 1 clientes (-)',
  ]);

  // All 19 stand at one place and form a single group, so there is no other day to move the extra
  // one to.
  const many = Array.from({ length: 19 }, (_, n) => cliente({ id: String(n) }));
  expect(sugerirRoteirizacaoLocal(many, options).summary).toContain(
    'Segunda: 19 clientes (17S + 2Q | 18/18/18/18 | pico 18/sem) (Campinas)',
  );
});
