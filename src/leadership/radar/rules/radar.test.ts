/*
 * Pins down the limits of both radars and the order and sums of their results. Small builders make
 * a seller or customer with whom nothing is wrong, and each case changes only the figures it is
 * about. The rules are pure and receive the day as an argument, so no clock or backend has to be
 * replaced.
 */
import { expect, test } from 'vitest';
import { addDays } from '@/shared/dates';
import { asVendedorId } from '@/shared/ids';
import { generalRadar, type LateCustomer, type RadarSeller } from './generalRadar';
import { type LackingCustomer, type MixSeller, mixRadar } from './mixRadar';

/**
 * Thirty days of this month are over, well past the seven that a sales drop needs.
 */
const hoje = '2025-03-31';
const ana = { id: asVendedorId('ana'), nome: 'Ana', codigo: '1' };
/**
 * Every default keeps a rule silent: no earlier sales, no lines below the table, and an order
 * today.
 */
const seller = (figures: Partial<RadarSeller>): RadarSeller => ({
  ...ana,
  atual: 0,
  anterior: 0,
  desvio: 0,
  itens: 0,
  vendido: 0,
  ultimoPedido: hoje,
  ...figures,
});
/**
 * A cadastro other than hoje makes a customer who was never visited; days is then ignored.
 */
const late = (days: number, media: number | null = null, cadastro = hoje): LateCustomer => [
  'bar',
  '7',
  'Bar',
  ana.id,
  cadastro === hoje ? addDays(hoje, -days) : null,
  7,
  media,
  cadastro,
];
/**
 * Keeps severity and impact, which is enough to tell which limit was passed and how the money was
 * worked out.
 */
const found = (vendedores: RadarSeller[], clientes: LateCustomer[] = [], day = hoje) =>
  generalRadar({ vendedores, clientes, hoje: day }).excecoes.map(({ severidade, impactoFinanceiro }) => [
    severidade,
    impactoFinanceiro,
  ]);

// A limit must be exceeded, not just reached: a drop of 30 gives nothing and one of 50 is still
// alerta. Deviations of -40 over 2 lines are 20 per cent on average, and 20 per cent of 1000 sold
// gives the 200.
test.each([
  ['a drop of 30 %', seller({ anterior: 1000, atual: 700 }), []],
  ['a drop of 50 %', seller({ anterior: 1000, atual: 500 }), [['alerta', 500]]],
  ['no sale any more', seller({ anterior: 1000 }), [['critico', 1000]]],
  ['10 % below the table', seller({ desvio: -20, itens: 2, vendido: 1000 }), []],
  ['20 % below the table', seller({ desvio: -40, itens: 2, vendido: 1000 }), [['alerta', 200]]],
  ['3 days without an order', seller({ ultimoPedido: addDays(hoje, -3) }), []],
  ['5 days without an order', seller({ ultimoPedido: addDays(hoje, -5) }), [['atencao', 0]]],
  ['7 days without an order', seller({ ultimoPedido: addDays(hoje, -7) }), [['alerta', 0]]],
])('%s', (_, person, exceptions) => expect(found([person])).toEqual(exceptions));

// The limits are multiples of the 7 days: 10/7 is below 1.5 and 11/7 above it, 21/7 is exactly 3
// and 22/7 more. The impact is 500 for each whole interval, so 21 and 22 days both cost 1500.
test.each([
  [10, []],
  [11, [['alerta', 500]]],
  [21, [['alerta', 1500]]],
  [22, [['critico', 1500]]],
])('%s days after the last visit of a weekly customer', (days, exceptions) =>
  expect(found([seller({})], [late(days)])).toEqual(exceptions),
);

test('who was never visited waits since the day he was registered', () => {
  // The same result as 22 days after a visit, as the registration takes the place of the missing
  // date.
  expect(found([seller({})], [late(0, null, addDays(hoje, -22))])).toEqual([['critico', 1500]]);
  expect(found([seller({})], [late(0, null, addDays(hoje, -3))])).toEqual([]);
});

test('a month that has just begun is no drop yet', () => {
  const drop = [seller({ anterior: 1000, ultimoPedido: '2025-04-01' })];
  // On the 7th only six days are over. Six days without an order do give an alerta, but its impact
  // is 0 and the filter drops it.
  expect(found(drop, [], '2025-04-07').filter(([, impact]) => impact)).toEqual([]);
  // Seven days are over now. The seller also has his exception for missing orders, hence the check
  // for containing.
  expect(found(drop, [], '2025-04-08')).toContainEqual(['critico', 1000]);
});

test('the worst come first, then the dearest, and all of them are counted', () => {
  const { excecoes, resumo } = generalRadar({
    vendedores: [seller({ anterior: 1000, atual: 600, ultimoPedido: '2025-03-01' })],
    clientes: [late(22, 10), late(22, 900)],
    hoje,
  });
  // Three critical ones by impact, 3 × 900, 3 × 10 and 0 for thirty days without an order; the
  // drop of 40 per cent is only alerta and comes last despite its 400.
  expect(excecoes.map(({ impactoFinanceiro }) => impactoFinanceiro)).toEqual([2700, 30, 0, 400]);
  expect(resumo).toEqual({ criticos: 3, alertas: 1, atencao: 0, impactoTotal: 3130 });
  // The customer row holds only the seller's id; the person is looked up and carries none of the
  // figures.
  expect(excecoes[0]!.vendedor).toEqual(ana);
});

const mixSeller = (figures: Partial<MixSeller>): MixSeller => ({
  ...ana,
  pedidos: 0,
  soma: 0,
  vermelhos: 0,
  carteira: 0,
  vendidos: [],
  ...figures,
});
const mixOf = (
  vendedor: MixSeller,
  clientes: LackingCustomer[] = [],
  estrategicos: [string, string][] = [],
) => mixRadar({ vendedores: [vendedor], clientes, estrategicos, linhas: { bar: ['Bebidas', 'Limpeza'] } });

// The averages are 50, 50, 49 and 29; the first two differ only in the share of red orders.
test.each([
  [{ pedidos: 2, soma: 100, vermelhos: 2 }, ['atencao']],
  [{ pedidos: 2, soma: 100, vermelhos: 1 }, []],
  [{ pedidos: 2, soma: 98, vermelhos: 0 }, ['alerta']],
  [{ pedidos: 2, soma: 58, vermelhos: 0 }, ['critico']],
])('mix scores %o', (figures, severities) =>
  expect(mixOf(mixSeller(figures)).excecoes.map(({ severidade }) => severidade)).toEqual(severities),
);

test('without scores the customers who lack basic lines tell how the mix is sold', () => {
  const lacking = (id: string, places: number[]): LackingCustomer => [id, '1', id, ana.id, 'bar', places];
  const { excecoes, resumo } = mixOf(mixSeller({ carteira: 3 }), [lacking('a', [1]), lacking('b', [0, 1])]);
  // The two alertas show the order within one severity: customers before the estimate.
  expect(excecoes.map(({ severidade, descricao }) => [severidade, descricao])).toEqual([
    ['critico', 'Não comprou 2 linha(s) BASE nos últimos 30 dias: Bebidas, Limpeza'],
    ['alerta', 'Não comprou 1 linha(s) BASE nos últimos 30 dias: Limpeza'],
    ['alerta', 'Aderência estimada de mix: 33% (2/3 clientes com falha BASE)'],
  ]);
  // The seller counts because of the estimate alone.
  expect(resumo).toMatchObject({ vendedoresProblema: 1, clientesProblema: 2 });
});

test('three of the strategic products that nobody sold are named', () => {
  // The sold place 1 is B, so A, C, D, E and F are missing.
  const products = ['A', 'B', 'C', 'D', 'E', 'F'].map((name): [string, string] => [name, name]);
  const [exception] = mixOf(mixSeller({ vendidos: [1] }), [], products).excecoes;
  expect(exception).toMatchObject({ severidade: 'alerta', detalhes: { produtoNome: 'A, C, D (+2)' } });
});
