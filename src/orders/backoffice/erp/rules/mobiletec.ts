import { isGiftOperation, parseCodeInt } from '@/orders/entry/rules/formulas/giftOperation';
import { storedPortalDiscount } from '@/orders/entry/rules/formulas/storedPortalDiscount';
import {
  type ErpApiPayload,
  type ErpExportLine,
  type ErpExportOrder,
  type ErpGenerator,
  type ErpOptions,
  round2,
  surchargeKey,
} from './erpOrder';

/** The ERP books the same sale under another operation in two states. */
const saleOperations: Readonly<Record<number, { RS: number; PR: number; other: number }>> = {
  1: { RS: 436, PR: 481, other: 341 },
  341: { RS: 436, PR: 481, other: 341 },
  376: { RS: 426, PR: 483, other: 376 },
  426: { RS: 426, PR: 483, other: 426 },
  365: { RS: 428, PR: 480, other: 365 },
  428: { RS: 428, PR: 480, other: 428 },
  351: { RS: 426, PR: 486, other: 351 },
  359: { RS: 425, PR: 482, other: 359 },
};

const companyOf = (uf: string | null) => (uf === 'RS' ? '012' : '010');

function saleOperationOf(operation: number, uf: string | null): number {
  const codes = saleOperations[operation];
  if (!codes) return operation;
  return uf === 'RS' || uf === 'PR' ? codes[uf] : codes.other;
}

/** "PED-000123" is 123. */
export const trailingNumber = (text: string) => Number(/\d+$/.exec(text)?.[0] ?? 0);

const SALE_OPERATIONS = new Set([0, 1, 341, 436, 481]);
const GIFT_OPERATION = 2;

/** A gift goes out under an operation for gifts, whatever the company left empty: the ERP would bill it. */
function lineOperation(line: ErpExportLine, orderOperation: number): number {
  const operation = line.campanha_operacao ? parseCodeInt(line.campanha_operacao) : orderOperation;
  const isSale =
    SALE_OPERATIONS.has(operation) || (operation === orderOperation && !isGiftOperation(operation));
  return line.is_bonificado && isSale ? GIFT_OPERATION : operation;
}

const isGiven = (line: ErpExportLine, operation: number) => line.is_bonificado || isGiftOperation(operation);

/** Such an order would reach the ERP without the fields that it is found by. */
function requireIdentity({ id, pedido_numero, data_entrega }: ErpExportOrder) {
  if (!pedido_numero) throw new Error(`O pedido ${id} não tem número.`);
  if (!data_entrega) throw new Error(`O pedido ${pedido_numero} não tem data de entrega.`);
  return { numero: trailingNumber(pedido_numero), entrega: data_entrega.slice(0, 10) };
}

/** The backend runs in another time zone than the company. */
type Clock = { now?: Date; timeZone?: string };

function localTimeOf(timestamp: string, timeZone?: string): string {
  const date = new Date(timestamp);
  if (Number.isNaN(date.getTime())) return `${timestamp.slice(0, 10)} 00:00:00`;
  // Sweden writes dates as the ERP reads them.
  return date.toLocaleString('sv-SE', { dateStyle: 'short', timeStyle: 'medium', timeZone });
}

/** Of one unit, after its discount: what the customer was promised, whatever the table says by now. */
const priceSold = ({ valor_total, quantidade, preco_unitario, percentual_desconto }: ErpExportLine) =>
  round2(valor_total > 0 ? valor_total / quantidade : preco_unitario * (1 - percentual_desconto / 100));

/**
 * The portal takes its discounts off the total, and the ERP bills lines: each line that is sold gets its share. Prices
 * have whole cents, so what their rounding leaves goes on to the lines of fewer units, which can take it more exactly.
 */
function billedLines(order: ErpExportOrder): readonly ErpExportLine[] {
  const discount = storedPortalDiscount(order, order.itens);
  if (discount === 0) return order.itens;
  const operation = parseCodeInt(order.operacao_codigo);
  const sold = order.itens
    .filter((line) => line.valor_total > 0 && !isGiven(line, lineOperation(line, operation)))
    .sort((a, b) => b.quantidade - a.quantidade);
  let worth = sold.reduce((sum, line) => sum + line.valor_total, 0);
  let promised = worth - discount;
  const billed = new Map<ErpExportLine, ErpExportLine>();
  for (const line of sold) {
    const share = Math.min(1, Math.max(0, promised / worth));
    const price = round2((line.valor_total * share) / line.quantidade);
    worth -= line.valor_total;
    promised -= round2(price * line.quantidade);
    billed.set(line, {
      ...line,
      preco_unitario: price,
      percentual_desconto: 0,
      valor_total: price * line.quantidade,
      preco_tabela: line.preco_tabela ?? line.preco_unitario / line.fator_conversao,
    });
  }
  return order.itens.map((line) => billed.get(line) ?? line);
}

type Prices = { preco: number; precobase: number; precomin: number };

/** Price sold, price of the table, and the lowest one that its margin allows. */
function pricesOf(line: ErpExportLine, isBonus: boolean, surcharge: number): Prices {
  const { preco_unitario, preco_tabela, margem_percent } = line;
  const asked = round2(preco_unitario);
  if (isBonus) return { preco: asked, precobase: asked, precomin: asked };
  if (line.is_combo) {
    // The ERP doesn't know the combo, so its discount is in the price.
    const preco = priceSold(line);
    return { preco, precobase: asked, precomin: preco };
  }
  // The table holds the price of one base unit, the line that of a whole box.
  const reference = preco_tabela === null ? preco_unitario : preco_tabela * line.fator_conversao;
  const preco = priceSold(line);
  // A table that was lowered or emptied since must not stand below what was agreed.
  const precobase = Math.max(round2(reference * (1 + surcharge / 100)), preco);
  const lowest = round2(precobase * (1 - (margem_percent ?? 0) / 100));
  return { preco, precobase, precomin: Math.min(lowest, preco) };
}

type Bodies = { pedido: ErpApiPayload['body']; itens: ErpApiPayload['body'][] };

/** One order as the ERP's API takes it: its header and a body for each line. */
export function buildMobiletecPayload(
  order: ErpExportOrder,
  options: ErpOptions = {},
  { now = new Date(), timeZone }: Clock = {},
): Bodies {
  const { numero, entrega } = requireIdentity(order);
  const operation = parseCodeInt(order.operacao_codigo);
  const empresa = companyOf(order.cliente_uf);
  const pair = surchargeKey(order.condicao_pagamento_codigo, order.tabela_preco_codigo);
  const surcharge = options.prAcrescimoByPair?.get(pair) ?? 0;
  let sold = 0;
  let givenAway = 0;

  const itens = billedLines(order).map((line, index) => {
    const operacao = lineOperation(line, operation);
    const isBonus = isGiven(line, operacao);
    const { preco, precobase, precomin } = pricesOf(line, isBonus, surcharge);
    const value = round2(line.quantidade * preco);
    if (isBonus) givenAway += value;
    else sold += value;
    return {
      id: line.id,
      pedido_id: order.id,
      empresa,
      pedidoandroid: numero,
      sequencia: index + 1,
      produto: line.produto_codigo,
      embalagem: line.unidade_codigo,
      preco,
      quantidade: line.quantidade,
      precobase,
      precomin,
      combo: 0,
      operacao,
      verba: 0,
      qtd_embalagem: 1,
    };
  });

  const pedido = {
    id: order.id,
    pedido_id: order.id,
    empresa,
    cliente: order.cliente_codigo,
    pedidoandroid: numero,
    datapedidolocal: localTimeOf(order.data_pedido, timeZone),
    dataaprovacao: now.toISOString().slice(0, 10),
    operacaovenda: saleOperationOf(operation, order.cliente_uf),
    condicaopagto: order.condicao_pagamento_codigo,
    tabela: order.tabela_preco_codigo,
    forma: order.forma_pagamento_codigo,
    vendedor: order.vendedor_codigo,
    prazoentrega: entrega,
    observacao: order.observacoes ?? '',
    totalpedido: round2(sold),
    totalbonificacaopedido: round2(givenAway),
    totalbase: round2(sold),
    totalverbapedido: 0,
    ordemfornecimento: order.ordem_compra ?? '',
    usuarioaprovacao: order.vendedor_codigo,
  };
  return { pedido, itens };
}

/** Whatever people typed stays inside its quotes. */
export const sqlQuote = (text: string | number | null | undefined) =>
  `'${String(text ?? '').replaceAll("'", "''")}'`;

/** A line break would end the comment, and what follows would run. */
const inComment = (text: string) => text.replace(/[\r\n\u0085\u2028\u2029]+/g, ' ');

const insertInto = (view: string, columns: Record<string, string | number | null>) =>
  `insert into mobilitec_vw.${view} (${Object.keys(columns).join(',')}) values (${Object.values(columns)
    .map(sqlQuote)
    .join(',')});`;

const storedValueOf = (line: ErpExportLine) => round2(line.quantidade * line.preco_unitario);

export const buildItemInserts = (order: ErpExportOrder): string[] =>
  billedLines(order).map((line, index) =>
    insertInto('itensped', {
      codproitp: line.produto_codigo,
      qtdadeitp: line.quantidade.toFixed(1),
      unidproitp: line.unidade_codigo,
      preuniitp: line.preco_unitario,
      totitemitp: storedValueOf(line),
      numeropeditp: trailingNumber(order.pedido_numero),
      itenitp: index + 1,
    }),
  );

export function buildHeaderInsert(order: ErpExportOrder): string {
  const { numero, entrega } = requireIdentity(order);
  const operation = parseCodeInt(order.operacao_codigo);
  const total = billedLines(order)
    .filter((line) => !isGiven(line, lineOperation(line, operation)))
    .reduce((sum, line) => sum + storedValueOf(line), 0);
  return insertInto('pedido', {
    empresaped: companyOf(order.cliente_uf),
    dataped: order.data_pedido.slice(0, 10),
    codcliped: order.cliente_codigo,
    codrepped: order.vendedor_codigo,
    condpgped: order.condicao_pagamento_codigo,
    formapgped: order.forma_pagamento_codigo,
    tabprcped: order.tabela_preco_codigo,
    observped: order.observacoes,
    dtentped: entrega,
    ordcomped: order.ordem_compra,
    pedidorepped: numero,
    totalped: total.toFixed(2),
    horaped: order.data_pedido.length > 10 ? order.data_pedido.slice(11, 16) : '00:00',
    controleerpped: '',
    tpnotaped: operation,
    freteped: '1',
  });
}

const buildScript = (order: ErpExportOrder) => [
  `-- Pedido ${inComment(order.pedido_numero)} | Cliente: ${inComment(order.cliente_codigo)}`,
  '',
  '-- Itens do pedido',
  ...buildItemInserts(order),
  '',
  '-- Cabeçalho do pedido',
  buildHeaderInsert(order),
  '',
  '',
];

export const MobiletecGenerator = {
  name: 'Mobiletec',
  fileExtension: 'sql',
  mimeType: 'text/sql',
  generate: (orders) => orders.flatMap(buildScript).join('\n'),
  buildApiPayloads: (orders, options) =>
    orders.flatMap((order): ErpApiPayload[] => {
      const { pedido, itens } = buildMobiletecPayload(order, options);
      return [
        { endpoint: 'pedido', method: 'POST', body: pedido },
        ...itens.map((body) => ({ endpoint: 'pedido_item', method: 'POST', body }) as const),
      ];
    }),
} as const satisfies ErpGenerator;

const generators: Readonly<Record<string, ErpGenerator>> = { mobilitec: MobiletecGenerator };

/** By the company's setting; an unknown one gets the only generator that there is. */
export const getErpGenerator = (type: string): ErpGenerator =>
  Object.hasOwn(generators, type) ? generators[type]! : MobiletecGenerator;
