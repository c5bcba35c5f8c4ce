/*
 * Pins how many menu entries each role gets, so a new or newly restricted entry needs new counts.
 */
import { expect, test } from 'vitest';
import { moduleLinks } from '@/shell/rules/moduleMenu';
import { crmMenuEntries } from './crmMenu';

test.each([
  [null, 14],
  ['attendant', 14],
  ['supervisor', 16],
  ['owner', 18],
])('the role %s sees %i entries of the menu', (role, count) =>
  expect(moduleLinks(crmMenuEntries, role, '/crm')).toHaveLength(count),
);
