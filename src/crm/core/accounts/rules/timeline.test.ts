/*
 * Checks that timelineOf merges its sources newest first and that byDay groups the result.
 */
import { expect, test } from 'vitest';
import { byDay, timelineOf } from './timeline';

test('everything that happened stands on one line, the newest first, under its local day', () => {
  // The dates carry no offset, so they are read as local time and 23:30 stays on March 5 in any
  // time zone. Activities are left out to use their default.
  const events = timelineOf({
    events: [
      {
        id: 'n',
        tipo: 'nota',
        titulo: 'Nota',
        descricao: null,
        metadata: null,
        created_at: '2026-03-04T09:00:00',
      },
    ],
    deals: [{ id: 'd', title: 'Bebidas', value: 1234.5, status: 'open', created_at: '2026-03-05T23:30:00' }],
    messages: [
      { id: 'm', content: 'x'.repeat(150), is_from_contact: true, created_at: '2026-03-05T08:00:00' },
    ],
  });
  expect(events.map(({ id, descricao }) => [id, descricao])).toEqual([
    ['opp-d', 'Valor: R$ 1.234,5 • Status: open'],
    ['msg-m', `${'x'.repeat(100)}...`],
    ['n', null],
  ]);
  expect(byDay(events).map(({ day, events: those }) => [day, those.length])).toEqual([
    ['2026-03-05', 2],
    ['2026-03-04', 1],
  ]);
});
