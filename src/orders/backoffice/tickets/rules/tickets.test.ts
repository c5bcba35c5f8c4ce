/*
 * Pins down the ticket rules with fixed inputs: lateness, the SLA field, grouping of titles, the
 * timeline and the wording of AI failures. The rules are plain functions, so the tests need
 * neither a backend nor a rendered screen.
 */
import { expect, test } from 'vitest';
import { chamadoTimeline, describeAiFailure, isChamadoAtrasado, slaFault, topCausas } from './tickets';

// The current time is passed in, so the result does not depend on the clock. The deadlines lie one
// minute before and one minute after it.
test('a ticket is late from its deadline until it is closed', () => {
  const now = new Date('2026-03-10T12:00:00Z');
  const isLate = (data_limite: string | null, status: string) =>
    isChamadoAtrasado({ data_limite, status }, now);
  expect(isLate('2026-03-10T11:59:00Z', 'aberto')).toBe(true);
  expect(isLate('2026-03-10T11:59:00Z', 'resolvido')).toBe(false);
  expect(isLate('2026-03-10T12:01:00Z', 'aberto')).toBe(false);
  expect(isLate(null, 'aberto')).toBe(false);
});

// '1e23' is a valid number but above the limit, an empty field counts as 0, and fractions such as
// '2.5' are allowed.
test.each([
  ['-5', true],
  ['1e23', true],
  ['', false],
  ['0', false],
  ['2.5', false],
])('an SLA of "%s" hours is refused: %s', (typed, isRefused) => {
  expect(slaFault(typed) !== undefined).toBe(isRefused);
});

// The two long titles differ at character 61, which is cut off, so they count as one cause. The
// blank title is dropped.
test('titles that begin alike count as one cause', () => {
  const long = 'x'.repeat(60);
  expect(topCausas([' Boleto ', 'Entrega', 'boleto', '  ', `${long}a`, `${long}b`, 'BOLETO'])).toEqual([
    { titulo: 'boleto', count: 3 },
    { titulo: long, count: 2 },
    { titulo: 'entrega', count: 1 },
  ]);
});

test('the timeline tells what was said before what was done, and hides internal notes from the requester', () => {
  const at = (minute: number) => `2026-03-10T12:0${minute}:00Z`;
  const said = { id: 'm1', mensagem: 'Olá', visibilidade: 'publica', created_at: at(1) };
  const internal = { id: 'm2', mensagem: 'Cuidado', visibilidade: 'interna', created_at: at(2) };
  const done = {
    id: 'a1',
    acao: 'mudanca_status',
    status_anterior: 'aberto',
    status_novo: 'sumiu',
    setor_novo: null,
    created_at: at(1),
  };
  // The messages go in newest first to prove the sorting; m1 and a1 share a minute to prove that
  // the message wins the tie.
  const ids = (isRequester: boolean) =>
    chamadoTimeline([internal, said], [done], isRequester).map(({ id }) => id);
  expect(ids(false)).toEqual(['m1', 'a1', 'm2']);
  expect(ids(true)).toEqual(['m1', 'a1']);
  // 'sumiu' is not a known status, so it is shown as a dash.
  expect(chamadoTimeline([], [done], false)[0]).toMatchObject({ text: 'Status: Aberto → —' });
});

// The first case is recognised by its text without a status, the second by its status alone.
test.each([
  ['rate_limit exceeded', undefined, 'Muitas requisições. Tente novamente em instantes.'],
  ['x', 402, 'Créditos de IA esgotados'],
  ['x', 500, 'Erro de IA'],
])('an AI failure %j with status %s is told as %s', (text, status, title) => {
  expect(describeAiFailure(text, status).title).toBe(title);
});
