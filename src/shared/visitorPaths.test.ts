/*
 * Tests whole addresses against the pattern: `/loja/` needs something after it, and a longer word
 * beginning with `/demo` must not pass.
 */
import { expect, test } from 'vitest';
import { VISITOR_ADDRESS } from './visitorPaths';

test.each([
  ['/loja/mercado-sol', true],
  ['/loja/mercado-sol/pedido/1', true],
  ['/demo', true],
  ['/demo/', true],
  ['/loja', false],
  ['/demonstrativo', false],
  ['/b2b/loja/x', false],
  ['/', false],
])('%s belongs to visitors: %s', (address, expected) => expect(VISITOR_ADDRESS.test(address)).toBe(expected));
