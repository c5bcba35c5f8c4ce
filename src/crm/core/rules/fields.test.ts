/*
 * Pins down how typed phone numbers are stored and shown, and which typed addresses open as links.
 */
import { expect, test } from 'vitest';
import { formatCrmPhone, normalizeCrmPhone, webAddress } from './fields';

// "(55) 3222-1100" has ten digits, so its 55 is an area code and another 55 goes in front. "55 31
// 8765-4321" has twelve, so its 55 is the country, and the mobile number gains its 9.
test.each([
  ['(11) 98765-4321', '5511987654321'],
  ['+55 11 98765-4321', '5511987654321'],
  ['(55) 3222-1100', '555532221100'],
  ['(55) 99912-3456', '5555999123456'],
  ['55 55 99912-3456', '5555999123456'],
  ['55 31 8765-4321', '5531987654321'],
  ['(31) 3222-1100', '553132221100'],
  ['+1 415 555 0100', '+14155550100'],
  ['a combinar', ''],
  ['sem-telefone', 'sem-telefone'],
])('the phone %s is kept as "%s"', (typed, kept) => expect(normalizeCrmPhone(typed)).toBe(kept));

test.each([
  ['https://loja.example', 'https://loja.example'],
  ['javascript:alert(1)', null],
  ['www.loja.example', null],
])('%s opens as %s', (typed, address) => expect(webAddress(typed)).toBe(address));

test.each([
  ['5519932065127', '(19) 93206-5127'],
  ['(19) 3206-5127', '(19) 3206-5127'],
  ['+14155550100', '+14155550100'],
  ['sem-telefone', null],
])('the phone %s reads %s', (stored, shown) => expect(formatCrmPhone(stored)).toBe(shown));
