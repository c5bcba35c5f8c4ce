import { type DayKey, dateOfDay, daysBetween } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import {
  bySeverity,
  countSeverities,
  type ExceptionPerson,
  type Limits,
  type RadarException,
  severityAbove,
} from './exceptions';

export const exceptionTypeConfig = {
  queda_vendas: { label: 'Queda de Vendas', tone: 'danger' },
  cliente_sem_visita: { label: 'Sem Visita', tone: 'orange' },
  mix_baixo: { label: 'Mix Baixo', tone: 'warning' },
  preco_abaixo: { label: 'Preço Baixo', tone: 'purple' },
  sem_uso_app: { label: 'Sem Uso App', tone: 'info' },
} as const;
export type ExceptionType = keyof typeof exceptionTypeConfig;
type Exception = RadarException<ExceptionType> & { impactoFinanceiro: number };

/** Per cent that somebody sells less than before. */
const SALES_DROP: Limits = [
  ['critico', 50],
  ['alerta', 30],
];
/** Times the days that should lie between two visits. */
const LATE_VISIT: Limits = [
  ['critico', 3],
  ['alerta', 1.5],
];
/** Per cent below the price table, on average. */
const LOW_PRICE: Limits = [
  ['critico', 20],
  ['alerta', 10],
];
/** Days without an order. */
const NO_ORDER: Limits = [
  ['critico', 7],
  ['alerta', 5],
  ['atencao', 3],
];
/** A week holds each of its days once; fewer would hold a Sunday against a Monday. */
const FEWEST_COMPARED_DAYS = 7;
/** What a visit is worth to a customer of whom no order is known. */
const USUAL_ORDER = 500;

/** The backend answers only customers who are later than this. */
export const EARLIEST_LATE_VISIT = LATE_VISIT.at(-1)![1];
/** Days between two visits of a customer for whom nothing else was agreed. */
export const USUAL_FREQUENCY = 7;
/** Days of orders from which a customer's usual value is taken. */
export const USUAL_ORDER_DAYS = 90;

export type RadarSeller = ExceptionPerson & {
  atual: number;
  anterior: number;
  /** Sum of the deviations from the table, in per cent, over so many lines. */
  desvio: number;
  itens: number;
  vendido: number;
  /** Or the day on which he was registered. */
  ultimoPedido: DayKey;
};

/** In the order of the answer: thousands of them travel without names of columns. */
export type LateCustomer = [
  id: string,
  codigo: string | null,
  nome: string,
  vendedorId: VendedorId,
  ultimaVisita: DayKey | null,
  frequencia: number,
  mediaPedido: number | null,
  cadastro: DayKey,
];

export type GeneralSums = { vendedores: RadarSeller[]; clientes: LateCustomer[]; hoje: DayKey };

const personOf = ({ id, nome, codigo }: ExceptionPerson): ExceptionPerson => ({ id, nome, codigo });

function salesDrop(seller: RadarSeller, hoje: DayKey): Exception[] {
  const { atual, anterior } = seller;
  const daysOver = dateOfDay(hoje).getDate() - 1;
  if (anterior <= 0 || daysOver < FEWEST_COMPARED_DAYS) return [];
  const variacaoPercent = ((atual - anterior) / anterior) * 100;
  const severidade = severityAbove(SALES_DROP, -variacaoPercent);
  if (!severidade) return [];
  return [
    {
      id: `queda-${seller.id}`,
      tipo: 'queda_vendas',
      severidade,
      impactoFinanceiro: anterior - atual,
      vendedor: personOf(seller),
      detalhes: { valorAtual: atual, valorAnterior: anterior, variacaoPercent },
      descricao: `Queda de ${Math.round(-variacaoPercent)}% nas vendas sobre o mesmo período do mês passado`,
      acao: 'Agendar reunião para entender causas',
    },
  ];
}

function lateVisit(
  [id, codigo, nome, vendedorId, ultimaVisita, frequencia, mediaPedido, cadastro]: LateCustomer,
  sellers: ReadonlyMap<VendedorId, ExceptionPerson>,
  daysSince: (day: DayKey) => number,
): Exception[] {
  const dias = daysSince(ultimaVisita ?? cadastro);
  const severidade = severityAbove(LATE_VISIT, dias / frequencia);
  if (!severidade) return [];
  return [
    {
      id: `sem-visita-${id}`,
      tipo: 'cliente_sem_visita',
      severidade,
      impactoFinanceiro: (mediaPedido || USUAL_ORDER) * Math.floor(dias / frequencia),
      vendedor: sellers.get(vendedorId),
      cliente: { id, nome, codigo },
      detalhes: { diasSemVisita: dias, frequenciaEsperada: frequencia },
      descricao: ultimaVisita
        ? `${dias} dias sem visita (freq. esperada: ${frequencia}d)`
        : `Nunca visitado, cadastrado há ${dias} dias (freq. esperada: ${frequencia}d)`,
      acao: 'Agendar visita urgente',
    },
  ];
}

function lowPrice(seller: RadarSeller): Exception[] {
  const below = seller.itens > 0 ? -seller.desvio / seller.itens : 0;
  const severidade = severityAbove(LOW_PRICE, below);
  if (!severidade) return [];
  return [
    {
      id: `preco-baixo-${seller.id}`,
      tipo: 'preco_abaixo',
      severidade,
      impactoFinanceiro: (seller.vendido * below) / 100,
      vendedor: personOf(seller),
      detalhes: { precoMedio: 100 - below, precoTabela: 100 },
      descricao: `Preço médio ${Math.round(below)}% abaixo da tabela`,
      acao: 'Revisar política de descontos',
    },
  ];
}

function noOrder(seller: RadarSeller, hoje: DayKey): Exception[] {
  const dias = daysBetween(seller.ultimoPedido, hoje);
  const severidade = severityAbove(NO_ORDER, dias);
  if (!severidade) return [];
  return [
    {
      id: `sem-app-${seller.id}`,
      tipo: 'sem_uso_app',
      severidade,
      impactoFinanceiro: 0,
      vendedor: personOf(seller),
      detalhes: { diasSemPedido: dias },
      descricao: `${dias} dias sem digitar pedido`,
      acao: 'Verificar uso do aplicativo',
    },
  ];
}

/** Whoever is far from what is usual, the worst and dearest first. */
export function generalRadar({ vendedores, clientes, hoje }: GeneralSums) {
  const sellers = new Map(vendedores.map((seller) => [seller.id, personOf(seller)]));
  // Thousands of customers share a few days.
  const known = new Map<DayKey, number>();
  const daysSince = (day: DayKey) => {
    const days = known.get(day) ?? daysBetween(day, hoje);
    known.set(day, days);
    return days;
  };
  const excecoes = [
    ...vendedores.flatMap((seller) => salesDrop(seller, hoje)),
    ...clientes.flatMap((customer) => lateVisit(customer, sellers, daysSince)),
    ...vendedores.flatMap(lowPrice),
    ...vendedores.flatMap((seller) => noOrder(seller, hoje)),
  ].sort(bySeverity);
  return {
    excecoes,
    resumo: {
      ...countSeverities(excecoes),
      impactoTotal: excecoes.reduce((sum, { impactoFinanceiro }) => sum + impactoFinanceiro, 0),
    },
  };
}
