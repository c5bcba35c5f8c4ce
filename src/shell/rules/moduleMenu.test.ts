/*
 * Checks which entries of a module's menu a role may see, and which of them is lit on a given
 * address.
 */
import { IconHome as icon } from '@tabler/icons-react';
import { expect, test } from 'vitest';
import { moduleLinks } from './moduleMenu';

/**
 * `/crm` must stay first: the first entry is the one lit only on its own page. Under the ordinary
 * rule it would also light up on `/crm/accounts/1/editar`.
 */
const entries = [
  { label: 'Início', path: '/crm', icon },
  { label: 'Contas', path: '/crm/accounts', icon },
  { label: 'Tags', path: '/crm/tags', icon, roles: ['owner', 'supervisor'] },
];

test.each([
  [null, ['Início', 'Contas']],
  ['attendant', ['Início', 'Contas']],
  ['supervisor', ['Início', 'Contas', 'Tags']],
])('with the role %s one sees %j', (role, labels) =>
  expect(moduleLinks(entries, role, '/').map(({ label }) => label)).toEqual(labels),
);

test.each([
  ['/crm', ['Início']],
  ['/crm/accounts/1/editar', ['Contas']],
  ['/crm/accounts-antigas', []],
])('on %s %j is lit', (pathname, lit) =>
  expect(
    moduleLinks(entries, null, pathname)
      .filter(({ isCurrent }) => isCurrent)
      .map(({ label }) => label),
  ).toEqual(lit),
);
