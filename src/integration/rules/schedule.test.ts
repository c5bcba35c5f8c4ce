/*
 * Checks the next run of a schedule for each frequency, around the edges of a day, week, month and
 * year, and the short text for lists. Each case gives its settings, the present moment and the
 * expected run, or null for a schedule that is off.
 */
import { expect, test } from 'vitest';
import { computeNextSyncRun, defaultSyncSchedule, scheduleBadge, scheduleOf } from './schedule';

/**
 * A text with a time but no offset is read as local time, the same clock by which
 * `computeNextSyncRun` reckons.
 */
const local = (text: string) => new Date(text);
/** 6 March 2026 is a Friday. */
test.each([
  ['daily before its time', {}, '2026-03-06T05:59', '2026-03-06T06:00'],
  ['daily at its very time', {}, '2026-03-06T06:00', '2026-03-07T06:00'],
  ['times out of order', { schedule_time: '18:00,06:00' }, '2026-03-06T12:00', '2026-03-06T18:00'],
  ['weekly over the weekend', { schedule_frequency: 'weekly' }, '2026-03-06T06:01', '2026-03-09T06:00'],
  [
    'weekly without a day',
    { schedule_frequency: 'weekly', schedule_days_of_week: [] },
    '2026-03-06T06:01',
    '2026-03-07T06:00',
  ],
  [
    'only today, but past',
    { schedule_frequency: 'weekly', schedule_days_of_week: [5] },
    '2026-03-06T06:01',
    '2026-03-13T06:00',
  ],
  ['monthly on its day', { schedule_frequency: 'monthly' }, '2026-03-01T05:00', '2026-03-01T06:00'],
  ['monthly over the year', { schedule_frequency: 'monthly' }, '2026-12-31T05:00', '2027-01-01T06:00'],
  [
    'every quarter of an hour',
    { schedule_frequency: 'interval', schedule_interval_minutes: 15 },
    '2026-03-06T05:59',
    '2026-03-06T06:14',
  ],
  ['off', { schedule_enabled: false }, '2026-03-06T05:59', null],
] as const)('%s', (_name, settings, now, expected) => {
  // A case names only what differs from the defaults: daily, 06:00, Monday to Friday. The default
  // is off, so it is switched on here, before the case's own settings can switch it off again.
  const schedule = scheduleOf({
    ...defaultSyncSchedule,
    schedule_enabled: true,
    ...settings,
  } as typeof defaultSyncSchedule);
  // The search spans eight days, today included. So a schedule for Fridays alone, asked on Friday
  // at 06:01, still finds 13 March. An expected null passes through `&&` as it is.
  expect(computeNextSyncRun(schedule, local(now))).toBe(expected && local(expected).toISOString());
});

test('lists tell a schedule in short', () => {
  expect(
    scheduleBadge({ schedule_enabled: true, schedule_frequency: 'weekly', schedule_time: '06:00,12:00' }),
  ).toBe('Semanal 06:00,12:00');
  expect(scheduleBadge({ schedule_enabled: false })).toBeNull();
});
