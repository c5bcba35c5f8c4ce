/*
 * Runs the keypad's entry functions as one chain: an opening entry, one key press for each typed
 * character, then the text on show and the number answered. A last test checks the limits alone.
 */
import { expect, test } from 'vitest';
import {
  entryValue,
  type KeypadKey,
  type KeypadMode,
  openingEntry,
  pressKey,
  shownEntry,
} from './keypadEntry';

const money: KeypadMode = { currency: true };
const decimal = (decimalPlaces: number): KeypadMode => ({
  currency: false,
  allowDecimals: true,
  decimalPlaces,
});
/**
 * '<' presses backspace and 'C' clear, so '3<<' types a 3 and erases twice.
 */
const keys = (text: string) =>
  [...text].map((key) => (key === '<' ? 'backspace' : key === 'C' ? 'clear' : key) as KeypadKey);

// Money grows from the right: 0.5 opens as '50', a 3 makes it '503', shown as 5,03. With '3<<'
// only '5' is left, which is five cents.
test.each([
  { mode: money, value: 0.5, typed: '', shown: '0,50', answer: 0.5 },
  { mode: money, value: 0.5, typed: '3', shown: '5,03', answer: 5.03 },
  { mode: money, value: 0.5, typed: '3<<', shown: '0,05', answer: 0.05 },
  { mode: money, value: -2, typed: '', shown: '0,00', answer: 0 },
  { mode: money, value: 12.5, typed: 'C', shown: '0,00', answer: 0 },
  { mode: money, value: 0, typed: '1234567890123', shown: '123456789,01', answer: 123_456_789.01 },
  { mode: decimal(3), value: 9, typed: '1.2345', shown: '1.234', answer: 1.234 },
  { mode: decimal(0), value: 0, typed: '5.78', shown: '5.7', answer: 5.7 },
  { mode: decimal(3), value: 0, typed: '.', shown: '0.', answer: 0 },
  { mode: decimal(3), value: 0, typed: '07', shown: '7', answer: 7 },
  { mode: decimal(3), value: 0, typed: '5<', shown: '0', answer: 0 },
])('the keypad opened with $value and typed $typed shows $shown', ({ mode, value, typed, shown, answer }) => {
  const entry = keys(typed).reduce((text, key) => pressKey(text, key, mode), openingEntry(value, mode));
  expect(shownEntry(entry, mode)).toBe(shown);
  expect(entryValue(entry, mode, 0)).toBe(answer);
});

// An empty entry counts as 0 and is raised to 0.001; 20 is lowered to 15.
test('a confirmed value keeps within its limits', () => {
  expect(entryValue('', decimal(3), 0.001)).toBe(0.001);
  expect(entryValue('20', decimal(2), 0, 15)).toBe(15);
});
