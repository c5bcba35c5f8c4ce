/*
 * Pins down how the menu check and the address check differ: a missing key falls back to the
 * default in the first and counts as shut in the second.
 */
import { expect, test } from 'vitest';
import { defaultModulosPermitidos, isModuloOffered, isModuloOpen } from './modulos';

test('a stored map that lacks a module keeps it in the menu by default, but its address stays shut', () => {
  expect(isModuloOffered({ crm: true }, 'estoque')).toBe(true);
  expect(isModuloOpen({ crm: true }, 'estoque')).toBe(false);
  expect(isModuloOffered({ estoque: false }, 'estoque')).toBe(false);
  expect(isModuloOpen(defaultModulosPermitidos, 'estoque')).toBe(true);
  expect(isModuloOpen(defaultModulosPermitidos, 'crm')).toBe(false);
});
