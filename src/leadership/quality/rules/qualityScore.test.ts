/*
 * Pins down the scores of a single seller, the limits of the classes and the result when nobody
 * has an order.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { type QualitySums, qualityClassOf, qualityScore } from './qualityScore';

/**
 * The spread comes last, so a case names just the sums it is about. One order is the default
 * because a seller with none is left out of `porVendedor`.
 */
const seller = (figures: Partial<QualitySums>): QualitySums => ({
  id: asVendedorId('ana'),
  nome: 'Ana',
  codigo: '1',
  pedidos: 1,
  vendas: 0,
  itens: 0,
  premium: 0,
  margem: 0,
  comPreco: 0,
  desvio: 0,
  comTabela: 0,
  ...figures,
});

// 800 in one order gives 80, and 3000 stops at 100. One premium item in four gives 50. A negative
// margin stays negative, at -25, while the price score ends at 0.
test.each([
  [{ vendas: 800 }, { scoreTicket: 80, scorePreco: 50, scoreMix: 0 }],
  [{ vendas: 3000 }, { scoreTicket: 100 }],
  [{ desvio: -60, comTabela: 2 }, { scorePreco: 0 }],
  [{ margem: -20, comPreco: 2 }, { scoreMargem: -25 }],
  [{ itens: 4, premium: 1 }, { scoreMix: 50 }],
])('%o', (figures, scores) => expect(qualityScore([seller(figures)]).porVendedor[0]).toMatchObject(scores));

// 79.9 is still `bom`: scores are not rounded before they are classed.
test('a class begins with its lowest score', () => {
  expect([80, 79.9, 65, 50, 35, 34.9].map(qualityClassOf)).toEqual([
    'excelente',
    'bom',
    'bom',
    'regular',
    'atencao',
    'critico',
  ]);
});

test('whoever has no order has no score', () => {
  const { resumo, porVendedor } = qualityScore([seller({ pedidos: 0 })]);
  expect(porVendedor).toEqual([]);
  expect(resumo).toMatchObject({ scoreEquipe: 0, precoMedioEquipe: 100 });
});
