/*
 * Runs one mixed set of activities and tickets against a fixed moment, checking which are kept,
 * their order and how their due dates read.
 */
import { expect, test } from 'vitest';
import { dueLabel, notificationsOf } from './notifications';

test('what is late comes first, and a young ticket only when it is urgent', () => {
  // Times without an offset are local, as is the day they are compared by. At 15:00 on 10 March,
  // `old` has waited five full days and stays, while `young` has waited two and drops out because
  // it is not urgent.
  const now = new Date('2026-03-10T15:00:00');
  const activity = (id: string, due_date: string) => ({ id, title: id, type: 'call', due_date });
  const ticket = (id: string, prioridade: string, created_at: string) => ({
    id,
    titulo: id,
    prioridade,
    created_at,
  });
  const found = notificationsOf(
    [
      activity('late', '2026-02-28T10:00:00'),
      activity('this morning', '2026-03-10T09:00:00'),
      activity('tomorrow', '2026-03-11T09:00:00'),
    ],
    [
      ticket('old', 'baixa', '2026-03-05T14:00:00'),
      ticket('young', 'alta', '2026-03-08T14:00:00'),
      ticket('burning', 'urgente', '2026-03-10T14:00:00'),
    ],
    now,
  );
  expect(found.map(({ id, status, description }) => [id, status, description])).toEqual([
    ['late', 'overdue', 'Ligação'],
    ['burning', 'overdue', 'Ticket urgente'],
    ['this morning', 'today', 'Ligação'],
    ['old', 'today', 'Ticket pendente há 5 dias'],
    ['tomorrow', 'upcoming', 'Ligação'],
  ]);
  // Tickets carry no due date, so they yield null here instead of a label.
  expect(found.map(({ due_date }) => due_date && dueLabel(due_date, now))).toEqual([
    'Atrasado (28/02)',
    null,
    'Hoje',
    null,
    'Amanhã',
  ]);
});
