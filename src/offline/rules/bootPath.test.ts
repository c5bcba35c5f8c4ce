/*
 * Checks which start decideBootPath chooses ten minutes after midnight, when a load from twenty
 * minutes earlier already belongs to the previous day.
 */
import { expect, test } from 'vitest';
import { decideBootPath } from './bootPath';

/**
 * Without an offset the text is read as local time, matching the local calendar day that the rule
 * compares, so the cases don't depend on the machine's time zone.
 */
const at = (text: string) => new Date(text).getTime();
const lateYesterday = at('2026-03-09T23:50:00');

test.each([
  {
    name: 'loaded today',
    loaded: at('2026-03-10T00:05:00'),
    usable: true,
    online: true,
    path: 'fast-path-ready',
  },
  {
    name: 'loaded before midnight, online',
    loaded: lateYesterday,
    usable: true,
    online: true,
    path: 'run-critical-sync',
  },
  {
    name: 'loaded before midnight, offline',
    loaded: lateYesterday,
    usable: true,
    online: false,
    path: 'offline-snapshot',
  },
  { name: 'nothing loaded, online', loaded: null, usable: false, online: true, path: 'run-critical-sync' },
  { name: 'nothing loaded, offline', loaded: null, usable: false, online: false, path: 'offline-no-catalog' },
])('start at ten past midnight: $name', ({ loaded, usable, online, path }) => {
  const facts = { isOnline: online, catalogUsable: usable, readinessCompletedAt: loaded };
  expect(decideBootPath({ ...facts, now: at('2026-03-10T00:10:00') })).toBe(path);
});
