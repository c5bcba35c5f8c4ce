import { expect, test } from 'vitest';
import { hasLeadershipBottomBar, isCurrentLeadershipLink, leadershipLinks } from './navigation';

test.each([
  ['/lideranca', '/lideranca', true],
  ['/lideranca', '/lideranca/equipe', false],
  ['/lideranca/despesas', '/lideranca/despesas/1/editar', true],
  ['/lideranca/despesas', '/lideranca/despesas-antigas', false],
])('link %s on %s: %s', (path, pathname, lit) => expect(isCurrentLeadershipLink(path, pathname)).toBe(lit));

test('pages with buttons at the bottom have no bar there', () => {
  expect(
    ['/lideranca/agenda', '/lideranca/agenda/2025-03-01', '/lideranca/despesas/nova'].map(
      hasLeadershipBottomBar,
    ),
  ).toEqual([true, false, false]);
});

test('settings are for administrators, wide tables for a desk', () => {
  const titles = (isAdmin: boolean, isDesk: boolean) =>
    leadershipLinks(isAdmin, isDesk).map(({ title }) => title);
  expect(titles(false, true)).not.toContain('Configurações');
  expect(titles(true, false)).toContain('Configurações');
  expect(titles(true, false)).not.toContain('Pedido Inteligente');
});
