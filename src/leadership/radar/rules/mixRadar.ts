/*
 * Turns the sums of the last MIX_DAYS days into exceptions about the product mix: sellers with a
 * low score, customers who lack basic lines, and strategic products left unsold. mixRadar first
 * counts the lacking customers for each seller, then gathers what the helpers return, sorts it and
 * sums it up. Lines and products are referred to by their place in a list, so linhas and
 * estrategicos must keep the order by which the answer numbered them.
 */
import type { VendedorId } from '@/shared/ids';
import {
  bySeverity,
  countSeverities,
  type ExceptionPerson,
  type RadarException,
  type Severity,
} from './exceptions';

export const mixExceptionTypeConfig = {
  vendedor_mix_baixo: { label: 'Vendedor c/ Mix Baixo', tone: 'danger' },
  cliente_sem_base: { label: 'Sem Itens BASE', tone: 'orange' },
  sku_estrategico_ignorado: { label: 'SKU Estratégico', tone: 'purple' },
} as const;
export type MixExceptionType = keyof typeof mixExceptionTypeConfig;
/**
 * Leaves impactoFinanceiro optional, and no rule here sets it; within one severity bySeverity
 * therefore finds a tie.
 */
type Exception = RadarException<MixExceptionType>;

/**
 * Used for the start of the request as well as in the customers' texts, so the days named there
 * are the days that were read.
 */
export const MIX_DAYS = 30;
/** Per cent of the ideal mix below which somebody stands out. */
const LOW_MIX = { critico: 30, alerta: 50 };
/** Per cent of red orders above which even a fair average deserves a look. */
const MANY_RED = 50;
const NAMED_PRODUCTS = 3;

export type MixSeller = ExceptionPerson & {
  /** Scored orders, the sum of their scores and how many of them were red. */
  pedidos: number;
  soma: number;
  vermelhos: number;
  carteira: number;
  /** Places of the strategic products that were sold. */
  vendidos: number[];
};

/** Customers who lack some of the lines of their type; `faltantes` are places in `linhas`. */
export type LackingCustomer = [
  id: string,
  codigo: string | null,
  nome: string,
  vendedorId: VendedorId,
  tipoId: string,
  faltantes: number[],
];

export type MixSums = {
  vendedores: MixSeller[];
  /**
   * By the id of the customer's type.
   */
  linhas: Record<string, string[]>;
  clientes: LackingCustomer[];
  /**
   * The place of a pair in this list is what vendidos holds.
   */
  estrategicos: [codigo: string, nome: string][];
};

/**
 * Picks the three fields, so that the seller's figures do not travel along with each exception.
 */
const personOf = ({ id, nome, codigo }: ExceptionPerson): ExceptionPerson => ({ id, nome, codigo });
/**
 * Less is worse here, the reverse of severityAbove. The limits themselves belong to the milder
 * side: 29 is critico, 30 is alerta and 50 is nothing.
 */
const lowMix = (average: number): Severity | null =>
  average < LOW_MIX.critico ? 'critico' : average < LOW_MIX.alerta ? 'alerta' : null;

function lowScore(seller: MixSeller): Exception[] {
  const { pedidos, soma, vermelhos } = seller;
  // Without scored orders there is no average, and dividing would give NaN.
  if (pedidos === 0) return [];
  const average = soma / pedidos;
  // The average decides first, and the red orders matter only if it is fair: two orders with a sum
  // of 100, both red, average 50 and give atencao. One red of two is exactly 50 per cent and not
  // enough.
  const severidade = lowMix(average) ?? ((vermelhos / pedidos) * 100 > MANY_RED ? 'atencao' : null);
  if (!severidade) return [];
  // Rounded for the text only, after the severity was chosen: 49.6 is still an alerta though it
  // reads 50%.
  const percentualMedio = Math.round(average);
  return [
    {
      id: `vendedor-mix-baixo-${seller.id}`,
      tipo: 'vendedor_mix_baixo',
      severidade,
      vendedor: personOf(seller),
      detalhes: { percentualMedio, totalPedidos: pedidos, pedidosVermelhos: vermelhos },
      descricao: `Score médio de mix: ${percentualMedio}% (${vermelhos}/${pedidos} pedidos críticos)`,
      acao: 'Revisar conhecimento do mix ideal com o vendedor',
    },
  ];
}

/** Where no order was scored, the customers without their basic lines tell how well somebody sells the mix. */
function estimatedMix(seller: MixSeller, problems: number): Exception[] {
  if (seller.carteira === 0) return [];
  // With 3 customers of whom 2 lack lines, a third is left: 33.3, hence alerta.
  const share = ((seller.carteira - problems) / seller.carteira) * 100;
  const severidade = lowMix(share);
  if (!severidade) return [];
  const percentualMedio = Math.round(share);
  return [
    {
      id: `vendedor-mix-baixo-fallback-${seller.id}`,
      tipo: 'vendedor_mix_baixo',
      severidade,
      vendedor: personOf(seller),
      detalhes: { percentualMedio, totalPedidos: seller.carteira, pedidosVermelhos: problems },
      descricao: `Aderência estimada de mix: ${percentualMedio}% (${problems}/${seller.carteira} clientes com falha BASE)`,
      acao: 'Configurar mix ideal por tipo de cliente e revisar carteira do vendedor',
    },
  ];
}

/**
 * Gives exactly one exception per row and no empty result, since the list holds only customers who
 * lack something.
 */
function lackingLines(
  [id, codigo, nome, vendedorId, tipoId, faltantes]: LackingCustomer,
  sellers: ReadonlyMap<VendedorId, ExceptionPerson>,
  linhas: MixSums['linhas'],
): Exception {
  const linhasBase = linhas[tipoId] ?? [];
  // Place 1 in Bebidas, Limpeza is Limpeza. A place beyond the list would give undefined, which
  // the exclamation mark hides from the compiler.
  const linhasFaltantes = faltantes.map((place) => linhasBase[place]!);
  // Lacking all lines of the type is critico, lacking some of them is alerta.
  return {
    id: `cliente-sem-base-${id}`,
    tipo: 'cliente_sem_base',
    severidade: faltantes.length === linhasBase.length ? 'critico' : 'alerta',
    vendedor: sellers.get(vendedorId),
    cliente: { id, nome, codigo },
    detalhes: { linhasBase, linhasFaltantes, diasSemCompraBase: MIX_DAYS },
    descricao: `Não comprou ${faltantes.length} linha(s) BASE nos últimos ${MIX_DAYS} dias: ${linhasFaltantes.join(', ')}`,
    acao: 'Oferecer produtos das linhas faltantes na próxima visita',
  };
}

function unsoldStrategic(seller: MixSeller, products: MixSums['estrategicos']): Exception[] {
  const sold = new Set(seller.vendidos);
  // Also covers an empty list of products: nothing is missing then, and the seller gets no
  // exception.
  const missing = products.filter((_, place) => !sold.has(place));
  if (missing.length === 0) return [];
  const named = missing.slice(0, NAMED_PRODUCTS);
  // With five missing, three are named and the text ends in (+2).
  const more = missing.length - named.length;
  // A seller without a single strategic sale is critico; one sold product is enough for alerta.
  return [
    {
      id: `sku-estrategico-${seller.id}`,
      tipo: 'sku_estrategico_ignorado',
      severidade: sold.size === 0 ? 'critico' : 'alerta',
      vendedor: personOf(seller),
      detalhes: {
        produtoNome: named.map(([, nome]) => nome).join(', ') + (more > 0 ? ` (+${more})` : ''),
        produtoCodigo: named.map(([codigo]) => codigo).join(', '),
      },
      descricao: `${missing.length} produto(s) estratégico(s) sem venda no período`,
      acao: 'Incentivar oferta de produtos estratégicos',
    },
  ];
}

export function mixRadar({ vendedores, linhas, clientes, estrategicos }: MixSums) {
  const sellers = new Map(vendedores.map((seller) => [seller.id, personOf(seller)]));
  const problems = new Map<VendedorId, number>();
  // Counts rows, so a customer in two portfolios weighs on both sellers.
  for (const [, , , vendedorId] of clientes) problems.set(vendedorId, (problems.get(vendedorId) ?? 0) + 1);
  // Holds for the whole team: one scored order of one seller switches the estimate off for all,
  // and those without scores then get neither.
  const hasScores = vendedores.some(({ pedidos }) => pedidos > 0);
  // The sort is stable and nothing here has an impact, so exceptions of equal severity stay in the
  // order of these four groups.
  const excecoes = [
    ...vendedores.flatMap(lowScore),
    ...clientes.map((customer) => lackingLines(customer, sellers, linhas)),
    ...(hasScores ? [] : vendedores.flatMap((seller) => estimatedMix(seller, problems.get(seller.id) ?? 0))),
    ...vendedores.flatMap((seller) => unsoldStrategic(seller, estrategicos)),
  ].sort(bySeverity);
  // The severities count exceptions, the two other figures count people. A seller with several
  // exceptions counts once, and not at all for his customers' missing lines; a customer in two
  // portfolios counts once too.
  return {
    excecoes,
    resumo: {
      ...countSeverities(excecoes),
      vendedoresProblema: new Set(
        excecoes.flatMap(({ tipo, vendedor }) => (tipo === 'cliente_sem_base' ? [] : (vendedor?.id ?? []))),
      ).size,
      clientesProblema: new Set(clientes.map(([id]) => id)).size,
    },
  };
}
