/*
 * Checks the rules of one working day: who is due, in which order the stops are visited, how
 * waiting changes are laid over the visits, and which navigation links come out. The visit helper
 * makes its records with withWaitingChanges, so a change to that function's insert can show up in
 * nearly every test here.
 */
import { expect, test } from 'vitest';
import { dayStops } from './dayStops';
import {
  mapStops,
  ordenarVizinhoMaisProximo,
  ordenarVizinhoMaisProximoSemPosicao,
  renumbered,
  routeOrder,
} from './routeOrder';
import { linkRotaGoogleMaps, navigationLink, type VisitaRoteiro } from './visita';
import { withWaitingChanges } from './waitingChanges';

/**
 * Inserts into an empty list and takes the one visit that results, so defaults such as the status
 * 'programada' come from the real code. aguarda_envio goes back to false, and columns come last to
 * override the rest.
 */
const visit = (id: string, columns: Partial<VisitaRoteiro> = {}): VisitaRoteiro => ({
  ...(withWaitingChanges(
    [],
    [
      {
        type: 'insert',
        data: { id, cliente_id: `c-${id}`, vendedor_id: 'v', data_programada: '2026-03-16' },
      },
    ],
    '2026-03-16',
  )[0] as VisitaRoteiro),
  aguarda_envio: false,
  ...columns,
});
/**
 * The latitude is fixed, so distances in these tests depend on the longitude alone.
 */
const at = (longitude: number) => ({ cliente_latitude: -23, cliente_longitude: longitude });
const idsOf = (visits: readonly { id: string }[]) => visits.map(({ id }) => id).join('');

test('the list follows the numbers, without any the distance; the map begins with what has no number, and leads past no closed visit', () => {
  // One number is enough for routeOrder to go by numbers: c has 1, a has 3, then b and d share the
  // fallback and keep their order. mapStops takes a missing number as 0, so b leads there, and d
  // drops out without a position.
  const numbered = [
    visit('a', { ordem_sequencia: 3, ...at(-47) }),
    visit('b', at(-47)),
    visit('c', { ordem_sequencia: 1, ...at(-47) }),
    visit('d'),
  ];
  const here = { latitude: -23, longitude: -47 };
  expect(idsOf(routeOrder(numbered, here))).toBe('cabd');
  const { ahead, behind } = mapStops([
    ...numbered,
    visit('e', { status: 'realizada', ordem_sequencia: 2, ...at(-47) }),
  ]);
  expect([idsOf(ahead), idsOf(behind)]).toEqual(['bca', 'e']);
  // No numbers here, so distance decides: near is 0.1 degrees away, far a whole degree, and lost
  // has no position and goes last. Without a starting point the given order stays.
  const free = [visit('lost'), visit('far', at(-48)), visit('near', at(-47.1))];
  expect(idsOf(routeOrder(free, here))).toBe('nearfarlost');
  expect(idsOf(routeOrder(free, null))).toBe('lostfarnear');
});

test('a dragged visit takes its place, and only numbers that change are written', () => {
  // Moving index 2 to 0 gives c, a, b, d. d keeps its 4 and is therefore not in the result.
  const visits = ['a', 'b', 'c', 'd'].map((id, index) => visit(id, { ordem_sequencia: index + 1 }));
  expect(renumbered(visits, 2, 0)).toEqual([
    { id: 'c', ordem_sequencia: 1 },
    { id: 'a', ordem_sequencia: 2 },
    { id: 'b', ordem_sequencia: 3 },
  ]);
});

test('the tour goes to the nearest next stop, and leaves nobody out whom no road reaches', () => {
  // Row and column 0 are the salesperson, so a is 1, b is 2 and island is 3. From the start b at 2
  // beats a at 5; then a is the only one within reach, and island is appended.
  const fromHere = [
    [0, 5, 2, null],
    [5, 0, 9, null],
    [2, 9, 0, null],
    [null, null, null, 0],
  ];
  expect(ordenarVizinhoMaisProximo(['a', 'b', 'island'], fromHere)).toEqual(['b', 'a', 'island']);
  // Here row 0 is stop a itself, where the tour begins: c at 1 beats b at 9, and b follows.
  const among = [
    [0, 9, 1],
    [9, 0, 4],
    [1, 4, 0],
  ];
  expect(ordenarVizinhoMaisProximoSemPosicao(['a', 'b', 'c'], among)).toEqual(['a', 'c', 'b']);
  expect(ordenarVizinhoMaisProximoSemPosicao([], [])).toEqual([]);
});

test('who was visited today is not visited again, and who is not due stays away', () => {
  // Date counts months from 0, so this is 16 March, a Monday that matches 'seg'. It is also one
  // day past the first fortnight, which keeps 'first half' away.
  const monday = new Date(2026, 2, 16, 9);
  const customer = (id: string, columns = {}) => ({
    id,
    status: 'ativo',
    dias_atendimento: ['seg'],
    frequencia_atendimento: 'semanal',
    quinzena_inicio: null,
    place: null,
    ...columns,
  });
  // Open visits come first, then due customers with a null visitId. b is left out twice over: its
  // visit is closed, and having one today bars it from the due list.
  const stops = dayStops(
    [visit('open', { cliente_id: 'a' }), visit('done', { cliente_id: 'b', status: 'realizada' })],
    [
      customer('a'),
      customer('b'),
      customer('c'),
      customer('tuesday', { dias_atendimento: ['ter'] }),
      customer('gone', { status: 'inativo' }),
      customer('first half', { frequencia_atendimento: 'quinzenal' }),
    ],
    monday,
  );
  expect(stops.map(({ clienteId, visitId }) => [clienteId, visitId])).toEqual([
    ['a', 'open'],
    ['c', null],
  ]);
});

test('what was done without signal counts at once', () => {
  const visits = [
    visit('a', { ordem_sequencia: 1 }),
    visit('b', { ordem_sequencia: 2 }),
    visit('c', { ordem_sequencia: 3 }),
    visit('moved here', { data_programada: '2026-03-17' }),
    visit('added elsewhere', { status: 'realizada' }),
  ];
  // An update can take a visit out of the day, as with c, or bring it in. One for an unknown id
  // adds nothing, and an insert for a visit already listed neither doubles it nor sets 'realizada'
  // back.
  const day = withWaitingChanges(
    visits,
    [
      { type: 'update', data: { id: 'a', status: 'realizada' } },
      { type: 'delete', data: { id: 'b' } },
      { type: 'update', data: { id: 'c', data_programada: '2026-03-18' } },
      { type: 'update', data: { id: 'moved here', data_programada: '2026-03-16' } },
      {
        type: 'insert',
        data: { id: 'new', cliente_id: 'x', vendedor_id: 'v', data_programada: '2026-03-16' },
      },
      { type: 'update', data: { id: 'unknown', status: 'realizada' } },
      { type: 'insert', data: { id: 'added elsewhere', status: 'programada' } },
    ],
    '2026-03-16',
  );
  expect(day.map(({ id, status, aguarda_envio }) => [id, status, aguarda_envio])).toEqual([
    ['a', 'realizada', true],
    ['moved here', 'programada', true],
    ['added elsewhere', 'realizada', true],
    ['new', 'programada', true],
  ]);
});

test('navigation takes the position, else the address that is known', () => {
  const placed = visit('a', at(-47.5));
  expect(navigationLink('google', placed)).toMatch(
    /\/maps\/dir\/\?api=1&destination=-23,-47.5&travelmode=driving$/,
  );
  // Without coordinates the city becomes the search text, followed by the country and
  // percent-encoded. With neither there is no link.
  const named = visit('a', { cliente_cidade: 'São Paulo' });
  expect(navigationLink('waze', named)).toMatch(/\/ul\?q=S%C3%A3o%20Paulo%2C%20Brasil&navigate=yes$/);
  expect(navigationLink('apple', visit('a'))).toBeNull();
  // Without a starting position the first stop serves as origin and the last as destination.
  // Without stops there is no link, even from a known start.
  const [one, two] = [-47, -48].map((longitude) => ({ latitude: -23, longitude }));
  expect(linkRotaGoogleMaps([one!, two!], null)).toMatch(
    /origin=-23,-47&destination=-23,-48&travelmode=driving&waypoints=-23%2C-47$/,
  );
  expect(linkRotaGoogleMaps([], one!)).toBeNull();
});
