/*
 * Checks which document type and which forbidden terms `readReceipt` derives from a picture's name
 * and size.
 */
import { expect, test } from 'vitest';
import { readReceipt } from './readReceipt';

test.each([
  { file_name: 'cupom almoço.jpg', size_bytes: 9, type: 'nfce', found: [] },
  { file_name: 'IMG_5132.jpg', size_bytes: 1, type: 'nfce', found: [] },
  { file_name: 'nota cerveja.jpg', size_bytes: 1, type: 'nfce', found: ['cerveja'] },
  { file_name: 'IMG_1.jpg', size_bytes: 9, type: 'nfce', found: ['cerveja'] },
  { file_name: 'foto borrada escura.jpg', size_bytes: 7, type: 'nao_fiscal', found: [] },
])('the receipt check reads $file_name as $type with $found', ({ type, found, ...picture }) => {
  // The term "51" guards the matching of whole words: it must not be found in "IMG_5132.jpg".
  const receipt = { amount: 10, expense_date: '2026-01-02', category: 'ALIM', terms: ['cerveja', '51'] };
  expect(readReceipt({ ...receipt, ...picture })).toMatchObject({ document_type: type, found });
});
