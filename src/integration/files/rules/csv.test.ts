/*
 * Checks the way of a CSV text from raw string to checked rows: cutting it into cells, matching
 * headers to fields, converting cells and setting incomplete rows aside. The first tests call one
 * step each. The helper `check` chains parsing, automatic mapping and checking, so the tests after
 * it also depend on those earlier steps.
 */
import { expect, test } from 'vitest';
import { checkCsv } from './checkCsv';
import { mapAutomatically } from './csvMapping';
import type { CsvTable } from './csvTables';
import { fieldPlaces, mapCsvRow } from './mapCsvRow';
import { parseCsvText } from './parseCsv';
import { skippedLines } from './skippedLines';

test.each([
  [
    'codigo;nome;preco\r\n1;Óleo, 900 ml;1,5\n\n  \n2; Sal ;2\n',
    [
      ['1', 'Óleo, 900 ml', '1,5'],
      ['2', 'Sal', '2'],
    ],
  ],
  [
    'a,b\n"1, 2", " say ""hi"" "\n"x;y"z,',
    [
      ['1, 2', 'say "hi"'],
      ['x;yz', ''],
    ],
  ],
  ['a,b', []],
])('reads %j', (text, rows) => expect(parseCsvText(text).rows).toEqual(rows));

test('a file without a line is refused', () =>
  expect(() => parseCsvText(' \n\r\n')).toThrow('Arquivo CSV vazio'));

// Points are dropped before the comma becomes the decimal sign, so 12.5 gives 125. Parsing stops
// at a trailing percent sign, but finds no number behind R$.
test.each([
  ['preco_base', '1.234,56', 1234.56],
  ['preco_base', '12.5', 125],
  ['preco_base', '12,5%', 12.5],
  ['preco_base', 'R$ 10,00', null],
  ['uf', 'sp', 'SP'],
  ['uf', 'São Paulo', 'SP'],
  ['uf', 'sao paulo', 'SP'],
  ['uf', 'Estado de São Paulo', 'Estado de São Paulo'],
  ['status', 'Ativo', 'ativo'],
  ['status', 'I', 'inativo'],
  ['status', 'Bloqueado', 'bloqueado'],
  ['calcula_st', 'Não', 'N'],
  ['frequencia_atendimento', '21 Dias', '21_dias'],
  ['ativo', 'Sim', true],
  ['ativo', 'inativo', false],
  ['ativo', ' ', null],
  ['data_vencimento', '05/03/2026', '05/03/2026'],
])('%s %j is read as %j', (targetField, cell, value) => {
  const fields = fieldPlaces(['x', 'x'], [{ csvColumn: 'x', targetField }]);
  expect(mapCsvRow('clientes', [cell, 'another column of the same name'], fields)).toEqual({
    [targetField]: value,
  });
});

test('finds the columns of a table by their names', () => {
  // Accents count when names are compared: Razão Social does not match razao_social, RAZAO_SOCIAL
  // does.
  const headers = ['', 'Codigo', 'Razão Social', 'RAZAO_SOCIAL', 'Nome'];
  const found = mapAutomatically('clientes', headers).filter(({ csvColumn }) => csvColumn);
  expect(found.map(({ targetField, csvColumn }) => `${targetField}: ${csvColumn}`)).toEqual([
    'codigo: Codigo',
    'razao_social: RAZAO_SOCIAL',
    'nome_fantasia: Nome',
  ]);
  const prices = ['produto_id', 'tabela_preco_id', 'preco'];
  expect(mapAutomatically('precos_produto', prices).map(({ csvColumn }) => csvColumn)).toEqual(prices);
});

const check = (text: string, table: CsvTable = 'produtos') => {
  const file = parseCsvText(text);
  return checkCsv(file, mapAutomatically(table, file.headers), table);
};

test('puts rows without a required field aside, and still counts their keys as present', () => {
  const { valid, invalid, keys, repeated } = check('codigo;nome\n1;Sal\n\n2;\n;Óleo\n1;Sal grosso');
  expect(valid).toEqual([{ line: 5, values: { codigo: '1', nome: 'Sal grosso' } }]);
  expect(repeated).toBe(1);
  expect(keys).toEqual(['1', '2']);
  expect(skippedLines(invalid, true)).toEqual(['Linhas ignoradas (campos obrigatórios vazios): 3, 4']);
  expect(skippedLines(invalid, false)).toEqual([
    'Linha 3: campos obrigatórios vazios: nome',
    'Linha 4: campos obrigatórios vazios: codigo',
  ]);
});

// Points pass only before groups of three digits, and a leading zero is no group: 0.500 is
// doubted, 1.234.567 is not.
test.each([
  ['1.234,56', []],
  ['1.234.567', []],
  ['12.5', ['point']],
  ['1,234.56', ['point']],
  ['0.500', ['point']],
  ['R$ 10', ['unread']],
])('tells that %j would not arrive as it was meant: %j', (cell, kinds) =>
  expect(check(`codigo;nome;preco_base\n1;Sal;${cell}`).doubts.map(({ kind }) => kind)).toEqual(kinds),
);
