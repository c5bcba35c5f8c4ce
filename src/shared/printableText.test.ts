/*
 * Checks that split accents are joined, pictographs and zero-width signs vanish, and letters
 * without a plain form become "?".
 */
import { expect, test } from 'vitest';
import { printableText } from './printableText';

test.each([
  ['Ação • “gôndola” – R$ 5,00 ™', 'Ação • “gôndola” – R$ 5,00 ™'],
  ['Sa\u0303o Joa\u0303o', 'São João'],
  ['📷 Foto anexada', 'Foto anexada'],
  ['Nota\u202F≥\u202F8\u200B', 'Nota ? 8'],
  ['Łódź ş', '?ódz s'],
])('%j is printed as %j', (text, printed) => expect(printableText(text)).toBe(printed));
