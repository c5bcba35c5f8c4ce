/*
 * Checks that a price sheet gives the same prices whatever its file format. The same two products
 * are written as workbooks, as separated text and as a web page, then go through `readSheetFile`
 * and `readPriceSheet` together.
 */
import { utils, write } from '@e965/xlsx';
import { expect, test } from 'vitest';
import { readPriceSheet } from '../rules/priceSheet';
import { readSheetFile } from './priceSheetFile';

const HEADERS = ['codigo', 'nome', 'preco_base', 'preco_tabela'];
/**
 * Text as a Brazilian spreadsheet would write it: "1.234,56" has to arrive as 1234.56.
 */
const cells = [HEADERS, ['00148', 'Café', '9,90', '8,88'], ['2', 'Açúcar', '2.000,00', '1.234,56']];

function workbook(bookType: 'xlsx' | 'biff8') {
  const sheet = utils.aoa_to_sheet([HEADERS, [148, 'Café', 9.9, 8.88], [2, 'Açúcar', 2000, 1234.56]]);
  // The cell holds the number 148 and shows 00148; only the shown text matches the product's code.
  sheet.A2.z = '00000';
  return write({ SheetNames: ['Preços'], Sheets: { Preços: sheet } }, { type: 'array', bookType });
}

test.each([
  ['a workbook', workbook('xlsx')],
  ['an old workbook', workbook('biff8')],
  ['text with tabs', cells.map((row) => row.join('\t')).join('\r\n')],
  ['text with semicolons', cells.map((row) => row.join(';')).join('\n')],
  [
    'a web page',
    `<html><table>${cells.map((row) => `<tr>${row.map((cell) => `<td>${cell}</td>`).join('')}</tr>`).join('')}</table></html>`,
  ],
])('prices and the zeros of codes are read from %s', async (_name, content) => {
  // The id equals the code, so the expected rows tell which product was matched.
  const products = ['00148', '2'].map((codigo) => ({ id: codigo, codigo, nome: '', preco_base: null }));
  expect(readPriceSheet(await readSheetFile(new Blob([content])), products)).toEqual({
    prices: [
      { produto_id: '00148', codigo: '00148', preco: 8.88 },
      { produto_id: '2', codigo: '2', preco: 1234.56 },
    ],
    problems: [],
  });
});
