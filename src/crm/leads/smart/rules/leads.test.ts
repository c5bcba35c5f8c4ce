/*
 * Checks two outputs as their receivers see them: the body of a generation request and a line of
 * the exported lead list. The request is tried once in a mode that ignores targets and once in the
 * mode that uses them, with the same targets both times.
 */
import { expect, test } from 'vitest';
import { generationDefaults, generationRequest, type Targets } from './generation';
import { leadsCsv } from './leads';

const products = [
  { id: 'a', grupo_id: 'g', categoria: 'Bebidas' },
  { id: 'b', grupo_id: 'g', categoria: 'Bebidas' },
  { id: 'c', grupo_id: null, categoria: 'Bebidas' },
];
const targets: Targets = { produtos: ['b'], grupos: ['g'], categorias: [], combos: ['k'], combosGrupo: [] };
/**
 * The trip through JSON drops keys whose value is undefined. Without it, not.toHaveProperty below
 * would still find the key of an empty combo list.
 */
const asked = (changes: Partial<typeof generationDefaults>, config = {}) =>
  JSON.parse(JSON.stringify(generationRequest({ ...generationDefaults, ...changes }, config, products)));

test('the generator is asked for what counts in the chosen mode, each product once, with the stored weights', () => {
  expect(asked({ targets })).toEqual({
    modo: 'inativos',
    periodo_dias: 90,
    filtros: {},
    regras_credito: { incluir_bloqueados: false, limite_alerta_percentual: 30 },
    limite_resultados: 100,
    config: { peso_recencia: 30, peso_frequencia: 20, peso_ticket: 20, peso_credito: 30 },
  });
  const targeted = asked(
    { targets, modo: 'itens_alvo' },
    { peso_recencia: 40, peso_frequencia: 30, peso_ticket: 30, peso_credito: 0 },
  );
  // Product b comes first because it was picked by itself; group g then adds a, and b is not
  // repeated. Product c has no group and stays out.
  expect(targeted).toMatchObject({
    itens_alvo: ['b', 'a'],
    combos_fixos_alvo: ['k'],
    config: { peso_recencia: 40, peso_credito: 0 },
  });
  expect(targeted).not.toHaveProperty('combos_variaveis_alvo');
});

test('a reason with signs of its own keeps its column in the exported list', () => {
  const lead = {
    cliente: { razao_social: 'Bar "Zé"', codigo: '7' },
    motivo: 'Sem compra; ligar',
    tipo: null,
    status: 'EM_CONTATO',
    score: 71,
    valor_sugerido: 1234.5,
    disponivel: null,
    ultima_compra: '2026-03-02T15:00:00Z',
  };
  // Index 1 skips the headings. The empty place after the reason is the null tipo, and the missing
  // credit is written as 0 without decimals, unlike 1234.50.
  expect(leadsCsv([lead]).split('\n')[1]).toBe(
    '"Bar ""Zé""";7;71;"Sem compra; ligar";;Em Contato;1234.50;0;02/03/2026',
  );
});
