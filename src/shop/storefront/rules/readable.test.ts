/*
 * Tests the contrast limit from both sides: on white, `#767676` just passes and the slightly
 * lighter `#777777` fails.
 */
import { expect, test } from 'vitest';
import { isReadableOn } from './readable';

test.each([
  ['#222222', '#FFD400', true],
  ['#FFFFFF', '#FFD400', false],
  ['#FFFFFF', '#1B6E53', true],
  ['#767676', '#ffffff', true],
  ['#777777', '#ffffff', false],
  ['white', '#1B6E53', false],
])('%s on %s', (text, ground, expected) => expect(isReadableOn(text, ground)).toBe(expected));
