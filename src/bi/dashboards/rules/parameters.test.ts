/*
 * Tests how a viewer's values get into a widget's SQL and which values parameters start with. The
 * table compares finished statements, covering ranges, lists, numbers, quotes and missing values.
 * A further test hands the filled statements to a PostgreSQL parser and compares their structure,
 * since a comparison of texts would not show whether a value had turned into SQL.
 */
import { loadModule, parseSync } from 'libpg-query';
import { beforeAll, expect, test } from 'vitest';
import { type BiParameterValues, substituteBiParameters, withDefaults } from './parameters';
import { placeholdersOf } from './records';

// parseSync works only once the parser's module has been loaded.
beforeAll(() => loadModule());

/**
 * 03:00 UTC is midnight at UTC-3, so the expected day holds there and in zones east of it. The
 * range has no end, which makes its end placeholder NULL.
 */
const may = { periodo: { start: '2024-05-01T03:00:00.000Z' } };
const twoDays = { periodo: { start: '2024-05-01', end: '2024-05-02' } };
const groups = { categoria: ['bebidas', "copo d'água", ''] };
test.each<[sql: string, values: BiParameterValues, expected: string | null]>([
  ["{{periodo}} '{{periodo_start}}' {{periodo_end}}", may, "'2024-05-01' '2024-05-01' NULL"],
  [placeholdersOf('periodo', 'daterange').join(), twoDays, "'2024-05-01','2024-05-02'"],
  [
    'in ({{categoria}}) or not {{categoria__has_values}}',
    groups,
    "in ('bebidas','copo d''água') or not true",
  ],
  ["'{{categoria}}' {{categoria__has_values}}", { categoria: [] }, 'NULL false'],
  ['{{status__has_values}}', { status: 'ativo' }, 'false'],
  ["{{busca}} '%{{busca}}%'", { busca: "d'água" }, "'d''água' '%d''água%'"],
  ["{{n}} '{{n}}'", { n: '10' }, "'10' '10'"],
  ["{{n}} '{{n}}'", { n: 10 }, '10 10'],
  ["'{{data_inicio}}'", {}, null],
  ["'{{data_inicio}}' {{data_fim}}", { data_inicio: undefined }, 'NULL NULL'],
  ["'{{regiao}}' {{regiao}} {{região}}", {}, 'NULL NULL {{região}}'],
  ['{{texto}}', { texto: "$& $' $1" }, "'$& $'' $1'"],
])('%s with %o', (sql, values, expected) => expect(substituteBiParameters(sql, values)).toBe(expected));

// The time is built in the local zone, and month 4 is May. At UTC-3 the ISO text already reads
// 2024-06-01T01:30, yet the day must remain 31 May.
test('a moment of the evening is the day where the viewer is', () => {
  expect(substituteBiParameters('{{d}}', { d: new Date(2024, 4, 31, 22, 30).toISOString() })).toBe(
    "'2024-05-31'",
  );
});

test('whatever a viewer types stays a value, wherever the author put it', () => {
  // Each text tries to end a different surrounding: a quote, a line comment, a block comment, a
  // dollar text or a quoted name. 'x {{b}}' would be filled in again if values were searched for
  // placeholders.
  const attacks = [
    "' or 1=1 --",
    'x {{b}}',
    "\\' or 1=1 --",
    '\n or 1=1 --',
    '*/ or 1=1 /*',
    '$$ or 1=1 $$',
    '" or 1=1 --',
    "'; drop table clientes; --",
  ];
  // The placeholders stand bare, in plain texts, and in comments, escape texts, dollar texts and
  // quoted names. In the latter four they are left as the author wrote them.
  const templates = [
    'select 1 where a = {{a}} and b = {{b}}',
    "select 1 where a = '{{a}}' and b = '%{{b}}%'",
    "select 1 where a like '%{{a}} {{b}}' -- {{a}}",
    'select 1 /* {{a}} */ where b = {{b}}',
    'select 1 where a = e\'{{a}}\' and b = $$ {{b}} $$ and c = "{{a}}"',
    "select 1 where a = E'it\\'s {{a}}' and b = {{b}}",
  ];
  /** What the database would do, whatever the texts in it say. */
  const shapeOf = (sql: string) =>
    JSON.stringify(parseSync(sql), (key, value) => (/^(sval|location|stmt_len)$/.test(key) ? null : value));
  // Every pair of texts must parse to the same tree as the plain values x and y. shapeOf blanks
  // the string contents, positions and lengths, because those differ with any value.
  for (const template of templates)
    for (const a of attacks)
      for (const b of attacks)
        expect(shapeOf(substituteBiParameters(template, { a, b })!)).toBe(
          shapeOf(substituteBiParameters(template, { a: 'x', b: 'y' })!),
        );
});

test('parameters without a value get their first one, and keep what was chosen', () => {
  const parameter = (name: string, type: string, default_value: string | null = null) => ({
    name,
    type,
    default_value,
  });
  // Late evening local time checks that the defaults use the viewer's day, not the UTC one.
  const now = new Date(2024, 4, 20, 22, 0);
  const values = withDefaults(
    [
      parameter('data_inicio', 'date'),
      parameter('data_fim', 'date'),
      parameter('periodo', 'daterange'),
      parameter('status', 'select', 'ativo'),
      parameter('busca', 'text'),
      parameter('dia', 'date'),
    ],
    { dia: undefined },
    now,
  );
  // dia was present with undefined, so it gets no default: a cleared value counts as chosen. busca
  // is a text without a stored default and is left out. data_inicio starts on the first of the
  // month because of its name, data_fim today.
  expect(values).toEqual({
    dia: undefined,
    data_inicio: '2024-05-01',
    data_fim: '2024-05-20',
    periodo: { start: '2024-05-01', end: '2024-05-20' },
    status: 'ativo',
  });
});
