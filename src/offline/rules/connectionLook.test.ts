/*
 * Pins the label for combinations of override, signal quality and effective state, above all which
 * wins when several apply: manual offline beats a weak signal, which beats manual online.
 */
import { expect, test } from 'vitest';
import { connectionLook } from './connectionLook';

test.each([
  ['offline', 'good', false, 'Offline (manual)'],
  ['offline', 'poor', false, 'Offline (manual)'],
  [null, 'poor', true, 'Sinal fraco'],
  ['online', 'poor', true, 'Sinal fraco'],
  ['online', 'good', true, 'Online (manual)'],
  [null, 'good', true, 'Conectado'],
  [null, 'offline', false, 'Offline'],
] as const)(
  'override %s, quality %s, online %s: "%s"',
  (manualOverride, quality, isEffectivelyOnline, label) =>
    expect(connectionLook({ hasNetwork: true, manualOverride, quality, isEffectivelyOnline }).label).toBe(
      label,
    ),
);
