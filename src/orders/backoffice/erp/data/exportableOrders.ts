/*
 * Finds the orders of a date range that may go to the ERP, then loads what their export needs:
 * lines, table prices and surcharges. The order list carries codes instead of joined rows. Lines
 * are loaded separately by order id, and their prices are looked up through the price table of
 * each order. Surcharges are asked for by pairs of codes, not by ids. Long lists of ids are split
 * into several requests, and results that may be long are read page by page.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { chunksOf, fetchInChunks, IDS_PER_REQUEST } from '@/shared/chunks';
import { addDays, type DayKey, dateOfDay } from '@/shared/dates';
import { toNumber } from '@/shared/toNumber';
import {
  type ErpExportLine,
  type ExportableOrder,
  productUnitCode,
  type SurchargeMap,
  surchargeKey,
} from '../rules/erpOrder';

const ORDERS_PER_READ = 20;

/**
 * Both lists are joined with commas inside an `and(...)`, so every condition in a list must hold,
 * while an order needs only one of the two lists. This one keeps an order whose sending has begun,
 * even if it no longer meets the conditions of `READY`.
 */
const BEGUN = [
  'envio_erp_desde.not.is.null',
  // What the ERP has invoiced takes no more lines.
  'or(situacao_codigo.is.null,situacao_codigo.not.in.(272,273))',
  'status.not.in.(cancelled,invoiced,Faturado,shipped,delivered,completed)',
].join();
const READY = [
  'status.in.(pending,approved)',
  // Prices that nobody has accepted yet must not be invoiced.
  'or(requer_aprovacao_preco.eq.false,aprovado_por.not.is.null)',
  // What came from the ERP is there already.
  'or(origem.is.null,origem.neq.afvm)',
  'or(numero_pedido_erp.is.null,numero_pedido_erp.eq."")',
  'or(situacao_codigo.is.null,situacao_codigo.eq.0)',
].join();

/** First or last moment of a local day. */
export function exportRangeBound(day: DayKey, end: 'first' | 'last'): string {
  // The last moment is the next day's midnight less one millisecond, which also fits days of 23 or
  // 25 hours. Three hours behind UTC, 10 March ends at 02:59:59.999Z on 11 March.
  const midnight = dateOfDay(end === 'first' ? day : addDays(day, 1)).getTime();
  return new Date(end === 'first' ? midnight : midnight - 1).toISOString();
}

/**
 * Both days are included, and orders that already have `enviado_erp_em` are left out. Many orders
 * can share a date, so `id` settles their order; without it a row could show up on two pages or on
 * none.
 */
export async function fetchExportableOrders(start: DayKey, end: DayKey): Promise<ExportableOrder[]> {
  const rows = await fetchAllPages((from, to) =>
    supabase
      .from('pedidos')
      .select(
        'id, numero, data_pedido, data_entrega, status, envio_erp_desde, valor_total, valor_bonificacao, origem, observacoes, ordem_compra, cliente:clientes!pedidos_cliente_id_fkey(codigo, razao_social, uf), vendedor:vendedores!pedidos_vendedor_id_fkey(codigo), condicao:condicoes_pagamento!pedidos_condicao_pagamento_id_fkey(codigo), forma:formas_pagamento!pedidos_forma_pagamento_id_fkey(codigo), tabela:tabelas_preco!pedidos_tabela_preco_id_fkey(codigo), operacao:operacoes!pedidos_operacao_id_fkey(codigo)',
      )
      .gte('data_pedido', exportRangeBound(start, 'first'))
      .lte('data_pedido', exportRangeBound(end, 'last'))
      .is('enviado_erp_em', null)
      .or(`and(${BEGUN}),and(${READY})`)
      .order('data_pedido', { ascending: false })
      .order('id')
      .range(from, to),
  );
  // The joined rows are flattened to their codes, and an empty code becomes null like a missing
  // one. Orders under table code "0" are dropped only here, after paging; those without any table
  // stay.
  return rows
    .map(({ cliente, vendedor, condicao, forma, tabela, operacao, ...order }) => ({
      ...order,
      // The ERP is given the day and hour of the universal time.
      data_pedido: new Date(order.data_pedido).toISOString(),
      valor_total: toNumber(order.valor_total),
      valor_bonificacao: order.valor_bonificacao,
      cliente_codigo: cliente?.codigo || null,
      cliente_nome: cliente?.razao_social || null,
      cliente_uf: cliente?.uf || null,
      vendedor_codigo: vendedor?.codigo || null,
      condicao_codigo: condicao?.codigo || null,
      forma_codigo: forma?.codigo || null,
      tabela_codigo: tabela?.codigo || null,
      operacao_codigo: operacao?.codigo || null,
    }))
    .filter(({ tabela_codigo }) => tabela_codigo !== '0');
}

export const useExportableOrders = (startDate: DayKey | null, endDate: DayKey | null) =>
  useQuery({
    queryKey: ['exportable-orders', startDate, endDate],
    reads: [
      'clientes',
      'condicoes_pagamento',
      'formas_pagamento',
      'operacoes',
      'pedidos',
      'tabelas_preco',
      'vendedores',
    ],
    enabled: Boolean(startDate && endDate),
    // `enabled` holds the query back until both days are chosen, which is what the two `!` rely
    // on.
    queryFn: () => fetchExportableOrders(startDate!, endDate!),
  });

/**
 * An order without a price table maps to null. `loadExportLines` treats that like an order that
 * was not found: its lines go out without a table price.
 */
async function readTableIds(orderIds: readonly string[]): Promise<Map<string, string | null>> {
  const orders = await fetchInChunks(orderIds, async (ids) =>
    dataOrThrow(await supabase.from('pedidos').select('id, tabela_preco_id').in('id', ids).order('id')),
  );
  return new Map(orders.map(({ id, tabela_preco_id }) => [id, tabela_preco_id]));
}

/**
 * Lines with a quantity of zero or less are left out, so later divisions by the quantity hold. The
 * sort decides the position of a line within its order, and the ERP rules number the lines by
 * position. `id` keeps that stable for lines created at the same moment.
 */
const readLines = (orderIds: readonly string[]) =>
  fetchAllPages((from, to) =>
    supabase
      .from('itens_pedido')
      .select(
        'id, pedido_id, produto_id, quantidade, preco_unitario, fator_conversao, percentual_desconto, valor_total, campanha_operacao, is_bonificado, combo_id, combo_codigo, produto:produtos!itens_pedido_produto_id_fkey(codigo, unidade, produtos_unidades(id)), unidade:unidades_medida!itens_pedido_unidade_id_fkey(codigo)',
      )
      .in('pedido_id', [...orderIds])
      .gt('quantidade', 0)
      .order('created_at')
      .order('id')
      .range(from, to),
  );

type TablePrice = { preco: number; margem: number | null };
const priceKey = (table: string, product: string) => `${table}:${product}`;

/**
 * The same product can cost something else in each table, so every table is asked only for the
 * products sold under it, in parts of `IDS_PER_REQUEST`. A product without a row in the table gets
 * no entry.
 */
async function readTablePrices(productsByTable: ReadonlyMap<string, ReadonlySet<string>>) {
  const prices = new Map<string, TablePrice>();
  for (const [table, products] of productsByTable) {
    for (const ids of chunksOf([...products], IDS_PER_REQUEST)) {
      const rows = dataOrThrow(
        await supabase
          .from('precos_produto')
          .select('produto_id, preco, margem')
          .eq('tabela_preco_id', table)
          .in('produto_id', ids)
          .order('produto_id'),
      );
      for (const { produto_id, preco, margem } of rows) {
        prices.set(priceKey(table, produto_id), {
          preco: toNumber(preco),
          margem: margem === null ? null : toNumber(margem),
        });
      }
    }
  }
  return prices;
}

/** The lines of the orders, each with its price in the order's table. */
export async function loadExportLines(orderIds: readonly string[]): Promise<Map<string, ErpExportLine[]>> {
  // The table belongs to the order and not to the line, so it must be known before the prices can
  // be asked for.
  const tables = await readTableIds(orderIds);
  const lines: Awaited<ReturnType<typeof readLines>> = [];
  // One batch after the other, each paged on its own, as 20 orders may hold more lines than fit
  // one page.
  for (const ids of chunksOf(orderIds, ORDERS_PER_READ)) lines.push(...(await readLines(ids)));

  const productsByTable = new Map<string, Set<string>>();
  for (const { pedido_id, produto_id } of lines) {
    const table = tables.get(pedido_id);
    // Such a line has no price to look up, but it isn't lost: the loop below still exports it,
    // with `preco_tabela` and `margem_percent` null.
    if (!table || !produto_id) continue;
    const products = productsByTable.get(table) ?? new Set();
    productsByTable.set(table, products.add(produto_id));
  }
  const prices = await readTablePrices(productsByTable);

  const byOrder = new Map<string, ErpExportLine[]>();
  for (const line of lines) {
    const price = prices.get(priceKey(tables.get(line.pedido_id) ?? '', line.produto_id ?? ''));
    // The array is stored before it is filled; the later push reaches the same array. An order
    // without lines never gets an entry, so callers must expect `get` to return undefined.
    const ofOrder = byOrder.get(line.pedido_id) ?? [];
    byOrder.set(line.pedido_id, ofOrder);
    const { produto } = line;
    // Where there are sale units, a line without one holds single pieces.
    const ownUnit = produto?.produtos_unidades.length === 0 ? produto.unidade : null;
    // The unit of the line itself comes first. Without one, a product that has no sale units gives
    // its own, so " cx " becomes "CX", and a product that has some gives "UN". A conversion factor
    // of 0 becomes 1, because the price rules multiply and divide by it.
    ofOrder.push({
      id: line.id,
      pedido_id: line.pedido_id,
      produto_codigo: produto?.codigo ?? '',
      quantidade: toNumber(line.quantidade),
      unidade_codigo: line.unidade?.codigo || productUnitCode(ownUnit),
      preco_unitario: toNumber(line.preco_unitario),
      fator_conversao: toNumber(line.fator_conversao) || 1,
      campanha_operacao: line.campanha_operacao,
      percentual_desconto: toNumber(line.percentual_desconto),
      valor_total: toNumber(line.valor_total),
      preco_tabela: price?.preco ?? null,
      margem_percent: price?.margem ?? null,
      combo_codigo: line.combo_codigo,
      is_combo: line.combo_id !== null,
      is_bonificado: line.is_bonificado,
    });
  }
  return byOrder;
}

export type CodePair = { condition: string; table: string };

/**
 * Pairs lacking a code are skipped, and a pair without a row is absent from the map, which the
 * payload builder reads as a surcharge of 0.
 */
export async function loadConditionSurcharges(pairs: readonly CodePair[]): Promise<SurchargeMap> {
  const asked = pairs.filter(({ condition, table }) => condition && table);
  if (asked.length === 0) return new Map();
  // The query below matches any asked condition with any asked table. For the pairs 28/4 and 30/5
  // it may also return 28/5 and 30/4, which these keys sort out at the end.
  const keys = new Set(asked.map(({ condition, table }) => surchargeKey(condition, table)));
  const tables = [...new Set(asked.map(({ table }) => table))];
  const conditions = [...new Set(asked.map(({ condition }) => condition))];
  const rows = await fetchInChunks(conditions, (part) =>
    fetchAllPages((from, to) =>
      supabase
        .from('condicao_pag_tabela')
        .select('condicao_pagamento_codigo, tabela_preco_codigo, pr_acrescimo')
        .in('condicao_pagamento_codigo', part)
        .in('tabela_preco_codigo', tables)
        .order('id')
        .range(from, to),
    ),
  );
  // `surchargeKey` writes its parts as JSON, where the number 28 and the text "28" differ.
  // `String` makes the keys match those of the orders.
  return new Map(
    rows
      .map(
        (row) =>
          [
            surchargeKey(String(row.condicao_pagamento_codigo), String(row.tabela_preco_codigo)),
            toNumber(row.pr_acrescimo),
          ] as const,
      )
      .filter(([key]) => keys.has(key)),
  );
}
