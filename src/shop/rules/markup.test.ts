/*
 * Checks how a shop's price comes from a base and a markup rule: the rounding, which rule covers
 * which good, and what happens without a rule or a base. The fixtures give an own good and an
 * external one the same base of 10 and the same typed price of 12, so a result shows which of the
 * two numbers was used. The last test runs the repricing of the owner's goods twice to show that
 * it settles.
 */
import { expect, test } from 'vitest';
import { repricedExternalGoods, repricedOffers } from '../owner/rules/goods';
import { findMarkupRule, type MarkupRule, markupPrice, type PricedGood, shopPrice } from './markup';

/**
 * Starts as a 30 % rule for everything; a case overrides just the fields it is about.
 */
const rule = (changes: Partial<MarkupRule> & { nome?: string }) => ({
  tipo_filtro: 'geral',
  categoria_nome: null,
  categoria_id: null,
  grupo_id: null,
  preco_min: null,
  preco_max: null,
  markup_percentual: 30,
  ...changes,
});
/**
 * With no preco_base_distribuidor the base falls through to preco_base, 10, and not to the selling
 * price of 12.
 */
const own: PricedGood = {
  tipo: 'interno',
  preco_venda: 12,
  preco_base_distribuidor: null,
  preco_base: 10,
  categoria: 'Bebidas',
  grupo_id: 'g1',
};
const other: PricedGood = { tipo: 'externo', preco_venda: 12, preco_custo: 10, categoria_id: 'c1' };

test.each([
  [1, 0.5, 1],
  [1.15, 30, 1.49],
  [10, 30, 13],
  [12.5, 40, 17.5],
  [7.35, 0, 7.35],
])('%d and %d %% are %d', (base, markup_percentual, price) => {
  expect(markupPrice(base, { markup_percentual })).toBe(price);
});

// The two booleans are for the own good and the external one. Bands compare the base, both ends
// included: a maximum of 10 takes in a base of 10, while a minimum of 11 fails although the price
// is 12.
test.each([
  ['its category', rule({ tipo_filtro: 'categoria', categoria_nome: 'Bebidas' }), true, false],
  ['its category in the shop', rule({ tipo_filtro: 'categoria', categoria_id: 'c1' }), false, true],
  ['another spelling', rule({ tipo_filtro: 'categoria', categoria_nome: 'bebidas' }), false, false],
  ['its group', rule({ tipo_filtro: 'grupo', grupo_id: 'g1' }), true, false],
  ['a band that ends at its base', rule({ tipo_filtro: 'faixa_preco', preco_max: 10 }), true, true],
  ['a band that only holds its price', rule({ tipo_filtro: 'faixa_preco', preco_min: 11 }), false, false],
])('a rule for %s', (_, one, coversOwn, coversOther) => {
  expect([findMarkupRule([one], own), findMarkupRule([one], other)].map(Boolean)).toEqual([
    coversOwn,
    coversOther,
  ]);
});

// A base of 0 counts as none, so even a rule for everything finds nothing to mark up and the null
// price comes back.
test('without a rule or a base the typed price stays', () => {
  expect(shopPrice([], own)).toBe(12);
  expect(shopPrice([rule({})], { ...own, preco_base: 0, preco_venda: null })).toBeNull();
});

// The first pass stores the old price of 10 as the base beside the new 13. The second reckons from
// that 10 and finds nothing to change; starting from 13 it would reach 16.90. The external good
// has no cost to start from, and is expected to stay as it is.
test('applying the rules again changes nothing, also for what has no cost', () => {
  const offer = {
    id: 'o1',
    vitrine_id: 'v',
    produto_id: 'p1',
    preco_venda: 10,
    preco_base_distribuidor: null as number | null,
    estoque_vitrine: 1,
    ativo: true,
    destaque: false,
  };
  const product = {
    ...{ id: 'p1', codigo: null, nome: 'Cola', unidade: null, categoria: null, grupo_id: null },
    ...{ preco_base: null, estoque_disponivel: null, imagem_url: null },
  };
  const good = {
    ...{ id: 'e1', vitrine_id: 'v', tenant_id: 't', nome: 'Mel', descricao: null, codigo_barras: null },
    ...{ preco_custo: null, preco_venda: 10, estoque: 1, unidade: 'UN', fornecedor_nome: null },
    ...{ categoria_id: null, imagem_url: null, ativo: true, vitrine_categorias: null },
  };
  const products = new Map([['p1', product]]);
  const [change] = repricedOffers([rule({})], [offer], products);
  expect(change).toEqual({ id: 'o1', preco_venda: 13, preco_base_distribuidor: 10 });
  expect(repricedOffers([rule({})], [{ ...offer, ...change }], products)).toEqual([]);
  expect(repricedExternalGoods([rule({})], [good])).toEqual([]);
});
