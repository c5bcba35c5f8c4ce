/*
 * Checks the rules for price sheets without any file or database: which cells count as prices,
 * which lines become problems, what is left to write, and how the template is named. Records go in
 * as plain objects, in the form in which `readSheetFile` delivers them.
 */
import { expect, test } from 'vitest';
import { pricesToWrite, readPriceSheet, templateFileName } from './priceSheet';

const products = [
  { id: 'a', codigo: '001', nome: 'Água', preco_base: 2 },
  { id: 's', codigo: 'SUC', nome: 'Suco', preco_base: 9 },
];

// A case with neither price nor problem is a line passed over in silence. The number 0 is one,
// while "0" as text is reported. "1.234,56" loses its point, the comma becomes the decimal mark,
// and 1234.56 is read.
test.each([
  { name: 'a number', cell: 12.5, price: 12.5 },
  { name: 'a decimal comma', cell: '12,50', price: 12.5 },
  { name: 'thousands and cents', cell: '1.234,56', price: 1234.56 },
  { name: 'a decimal point as text', cell: '12.5', price: 12.5 },
  { name: 'the number 0 is not filled', cell: 0 },
  { name: 'an empty cell', cell: '' },
  { name: '0 as text', cell: '0', problem: 'Código 001: preço inválido' },
  { name: 'a word', cell: 'grátis', problem: 'Código 001: preço inválido' },
  { name: 'a negative price', cell: -3, problem: 'Código 001: preço inválido' },
])('price cell: $name', ({ cell, price, problem }) => {
  // The spaces around the code are part of the test: without trimming, 001 would not be found.
  const read = readPriceSheet([{ codigo: ' 001 ', preco_tabela: cell }], products);
  expect(read.prices.map(({ preco }) => preco)).toEqual(price === undefined ? [] : [price]);
  expect(read.problems.map(({ message }) => message)).toEqual(problem ? [problem] : []);
});

// SUC comes twice, with 8 and then 7.5, and only 7.5 is kept. In lower case it matches no product
// and becomes a problem, without stopping the other lines.
test('the later line of a code decides, unknown codes are named, letter case counts', () => {
  const read = readPriceSheet(
    [
      { codigo: 'SUC', preco_tabela: 8 },
      { codigo: 'suc', preco_tabela: 1 },
      { codigo: 'SUC', preco_tabela: 7.5 },
    ],
    products,
  );
  expect(read.prices).toEqual([{ produto_id: 's', codigo: 'SUC', preco: 7.5 }]);
  expect(read.problems).toEqual([{ codigo: 'suc', message: 'Código suc: produto não encontrado' }]);
});

test('only new and changed prices are written', () => {
  const asked = [
    { produto_id: 'a', codigo: '001', preco: 2 },
    { produto_id: 's', codigo: 'SUC', preco: 7.5 },
  ];
  // Product a already costs 2 in the table and drops out; s has no stored row, so its 7.5 is
  // written.
  expect(pricesToWrite(asked, [{ produto_id: 'a', preco: 2 }])).toEqual([asked[1]]);
});

test('file name of the template', () => {
  // Two spaces in a row become a single underscore.
  expect(templateFileName('Tabela  Atacado Sul')).toBe('template_precos_Tabela_Atacado_Sul.xlsx');
  expect(templateFileName(null)).toBe('template_precos_tabela.xlsx');
});
