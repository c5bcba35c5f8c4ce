/*
 * Checks that a typed hour passes through activityColumns and back through localMoment unchanged,
 * and that a missing date becomes an empty text.
 */
import { expect, test } from 'vitest';
import { activityColumns } from '../../../core/rules/activityColumns';
import { activityDefaults, localMoment } from './activities';

test('an hour that was typed is shown and edited as the same hour', () => {
  const { due_date } = activityColumns({ ...activityDefaults, due_date: '2026-03-10T09:00' });
  expect(localMoment(due_date)).toBe('2026-03-10T09:00');
  expect(localMoment(null)).toBe('');
});
