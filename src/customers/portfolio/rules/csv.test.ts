/*
 * Checks the text of both customer exports: that separators and quotes inside values stay within
 * their cell, and that chosen columns keep the order of choice. One customer with awkward values
 * serves both tests, and the cast lets it leave out all other columns.
 */
import { expect, test } from 'vitest';
import { customClientesCsv, fullClientesCsv } from './csv';
import type { Cliente } from './customer';

const customer = {
  codigo: '7',
  razao_social: 'Bar "Zé"',
  complemento: 'fundos; 2º andar',
  telefone: '111;222',
  limite_credito: 1500.5,
} as Cliente;

test('no value of a customer can shift the columns of the file', () => {
  const [head, line, ...more] = fullClientesCsv([customer]).split('\n');
  expect(head).toMatch(/^\uFEFFcodigo;razao_social;.*;updated_at$/);
  // The added semicolon gives the first cell a separator in front like all the others. Each match
  // is then either a quoted cell, in which doubled quotes may occur, or everything up to the next
  // semicolon.
  const cells = [...`;${line}`.matchAll(/;("(?:[^"]|"")*"|[^;]*)/g)].map(([, cell]) => cell);
  // The first character is the byte order mark and not part of the column's name.
  const names = head!.slice(1).split(';');
  expect(cells).toHaveLength(names.length);
  const shown = ['codigo', 'razao_social', 'complemento', 'telefone', 'limite_credito'];
  expect(shown.map((name) => cells[names.indexOf(name)])).toEqual([
    '7',
    '"Bar ""Zé"""',
    '"fundos; 2º andar"',
    '"111;222"',
    '1500.5',
  ]);
  // A line break at the end would show up here as an extra empty line.
  expect(more).toEqual([]);
});

test('chosen columns keep their order, and only quote what needs it', () => {
  expect(customClientesCsv([customer], ['limite_credito', 'complemento', 'codigo'])).toBe(
    '\uFEFFLimite de Crédito;Complemento;Código\n1500.5;"fundos; 2º andar";7',
  );
  expect(customClientesCsv([], ['codigo'])).toBe('\uFEFFCódigo');
});
