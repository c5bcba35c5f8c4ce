/*
 * Checks how a failed send is counted, delayed, judged permanent and put into words, for orders
 * and for other writes. Errors are recognised by phrases within their message, so these cases fix
 * what the phrase lists match.
 */
import { describe, expect, test } from 'vitest';
import {
  afterFailure,
  attemptThatArrived,
  describeOutboxError,
  describeRefusedWrite,
  isAlreadyThere,
  isPermanentMutationError,
  isPermanentOutboxError,
} from './sendFailures';

describe('after a failed attempt', () => {
  // Waits double from ten seconds: the eighth failure gives 10 × 2^7 = 1280, the ninth would give
  // 2560 and is cut to 1800. A dead entry has no next time.
  test.each([
    { name: 'first', before: 0, permanent: false, retries: 1, dead: false, waitSeconds: 10 },
    { name: 'third', before: 2, permanent: false, retries: 3, dead: false, waitSeconds: 40 },
    { name: 'eighth', before: 7, permanent: false, retries: 8, dead: false, waitSeconds: 1280 },
    {
      name: 'ninth waits no longer than half an hour',
      before: 8,
      permanent: false,
      retries: 9,
      dead: false,
      waitSeconds: 1800,
    },
    { name: 'tenth gives up', before: 9, permanent: false, retries: 10, dead: true, waitSeconds: null },
    { name: 'refused for good', before: 0, permanent: true, retries: 1, dead: true, waitSeconds: null },
  ])('$name', ({ before, permanent, retries, dead, waitSeconds }) => {
    const now = 1_000_000;
    const nextAttemptAt = waitSeconds === null ? null : now + waitSeconds * 1000;
    expect(afterFailure(before, permanent, now)).toEqual({ retries, dead, nextAttemptAt });
  });
});

// Case is ignored, as the upper-case message shows. The lists differ on row-level security: a
// write is refused by that phrase alone, an order only when "violates" stands before it.
test.each([
  { message: 'insert violates foreign key constraint', write: true, order: false },
  { message: 'PERMISSION DENIED for table pedidos', write: true, order: true },
  { message: 'new row violates row-level security policy', write: true, order: true },
  { message: 'blocked by row-level security', write: true, order: false },
  { message: 'Usuário não autenticado', write: false, order: true },
  { message: 'function belongs_to_tenant failed', write: false, order: false },
  { message: 'Failed to fetch', write: false, order: false },
])('refused for good? "$message"', ({ message, write, order }) => {
  expect(isPermanentMutationError(message)).toBe(write);
  expect(isPermanentOutboxError(message)).toBe(order);
});

// The last message matches no phrase, so it reaches the user unchanged.
test.each([
  [
    'invalid input syntax for type uuid: "x"',
    'Dado inválido no pedido (identificador). Suporte precisa corrigir.',
  ],
  ['28000', 'Sessão expirada. Faça login novamente para enviar.'],
  ['permission denied', 'Sem permissão para enviar este pedido.'],
  ['Cliente não pertence à empresa', 'Pedido de outra empresa/tenant.'],
  ['Limite de crédito excedido', 'Limite de crédito excedido'],
])('the user reads "%s" as "%s"', (message, text) => expect(describeOutboxError(message)).toBe(text));

// The code 23505 is enough whatever the message says; without a code the wording decides, and no
// error at all counts as no.
test.each([
  [{ code: '23505', message: 'x' }, true],
  [{ message: 'Duplicate order' }, true],
  [{ code: '23503', message: 'violates foreign key' }, false],
  [null, false],
])('an order that the backend already has: %o', (error, expected) =>
  expect(isAlreadyThere(error)).toBe(expected),
);

test('of several unanswered attempts the one nearest to the making of the order has brought it', () => {
  // The distances from 59,000 are 58,000, 1,000 and 21,000, so the second attempt wins although it
  // lies after the order's making.
  expect(attemptThatArrived([1_000, 60_000, 80_000], 59_000)).toBe(60_000);
  // With no recorded attempt, the backend's own time is the fallback.
  expect(attemptThatArrived([], 59_000)).toBe(59_000);
});

test('a refused write is told in the words of the person who made it', () => {
  const lastError = 'insert or update on table "roteiros_visita" violates foreign key constraint';
  expect(describeRefusedWrite({ type: 'insert', table: 'roteiros_visita', lastError })).toBe(
    'Visita (inclusão): depende de um cadastro que não existe mais',
  );
});
