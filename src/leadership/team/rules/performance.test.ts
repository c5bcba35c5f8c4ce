/*
 * Checks the projection of the month and the sales rates with made-up sellers, mostly in March
 * 2025.
 */
import { expect, test } from 'vitest';
import { asVendedorId } from '@/shared/ids';
import { monthAround } from '../../frame/rules/month';
import { leadershipStats, performanceOf, type SellerMonth } from './performance';
import { monthCloseProjection } from './projection';

/**
 * All figures start at zero, so a bare seller is one who sold nothing and has no goal.
 */
const seller = (id: string, figures: Partial<SellerMonth> = {}): SellerMonth => ({
  id: asVendedorId(id),
  nome: id,
  codigo: id,
  ativo: true,
  vendas: 0,
  pedidos: 0,
  clientes: 0,
  faturado: 0,
  pedidosFaturados: 0,
  faturadoAnterior: 0,
  carteira: 0,
  programadas: 0,
  realizadas: 0,
  comVenda: 0,
  meta: 0,
  ...figures,
});
/**
 * The one billed order matters: it marks the seller as having sold, which the list of the
 * projection depends on.
 */
const billed = (id: string, faturado: number, meta: number) =>
  seller(id, { faturado, meta, pedidosFaturados: 1 });
const march = monthAround('2025-03-10');
/**
 * The month stays March whatever the day, so a later day tests a month that is over.
 */
const projectionOn = (day: string, team: SellerMonth[]) => monthCloseProjection(team, march, day);

// The result is rounded: 3 days give 2.14 and so 2, while 4 days give 2.86 and so 3.
test('working days are five sevenths of the days of the calendar', () => {
  const passed = Array.from(
    { length: 7 },
    (_, index) => projectionOn(`2025-03-0${index + 1}`, []).resumo.diasUteisPassados,
  );
  expect(passed).toEqual([1, 1, 2, 3, 4, 4, 5]);
});

// March has 31 × 5 / 7 = 22 working days. On the first, 100 in one day becomes 100 × 22 = 2200.
test('the first day is projected to the whole month, a past month stands as it is', () => {
  const team = [billed('Ana', 100, 1000)];
  expect(projectionOn('2025-03-01', team).resumo).toMatchObject({
    diasUteisTotais: 22,
    diasUteisRestantes: 21,
    projecaoFechamento: 2200,
  });
  expect(projectionOn('2025-05-20', team).resumo).toMatchObject({
    diasUteisRestantes: 0,
    projecaoFechamento: 100,
    mediaDiariaProjetada: 0,
  });
});

// No working days remain on the 31st, so the projection equals what was sold and each row tests a
// share of the goal directly.
test.each([
  [1100, 'alta', 'acima'],
  [1050, 'media', 'acima'],
  [950, 'media', 'ritmo'],
  [900, 'baixa', 'ritmo'],
  [800, 'baixa', 'abaixo'],
  [700, 'critica', 'abaixo'],
  [699, 'critica', 'critico'],
])('%d of 1000 at the end of the month: %s, %s', (sold, probability, pace) => {
  const { resumo, porVendedor } = projectionOn('2025-03-31', [billed('Ana', sold, 1000)]);
  expect([resumo.probabilidadeMeta, porVendedor[0]!.status]).toEqual([probability, pace]);
});

// Bia and Caio are the two below and Ana is on pace. Davi has no goal and counts as above.
test('who sold nothing counts, but is not listed; the largest gap comes first', () => {
  const { resumo, porVendedor } = projectionOn('2025-03-31', [
    billed('Ana', 900, 1000),
    billed('Bia', 100, 1000),
    seller('Caio', { meta: 500 }),
    seller('Davi'),
  ]);
  expect(porVendedor.map(({ vendedorNome }) => vendedorNome)).toEqual(['Bia', 'Ana']);
  expect([resumo.vendedoresAbaixoRitmo, resumo.vendedoresNoRitmo, resumo.vendedoresAcimaRitmo]).toEqual([
    2, 1, 1,
  ]);
});

// Comparing with zero also catches a division of zero by zero, since NaN is not equal to 0.
test('rates without anything to divide by are zero', () => {
  expect(Object.values(performanceOf(seller('Ana'))).every((figure) => figure === 0)).toBe(true);
  expect(leadershipStats([])).toMatchObject({ ticketMedio: 0, metaAtingida: 0, taxaConversao: 0 });
});
