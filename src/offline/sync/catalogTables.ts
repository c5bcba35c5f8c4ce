import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { emptyClienteForm } from '@/customers/rules/clienteInput';
import { chunksOf, fetchInChunks } from '@/shared/chunks';
import { errorMessageOf } from '@/shared/errors';
import type { VendedorId } from '@/shared/ids';
import type { CatalogScope, CatalogStep } from '../rules/catalogLoad';
import { type CatalogMarks, changedSlices, conditionsFor, marksFor, sliceOf } from '../rules/catalogSlices';
import { isInCatalog, readCatalogReadiness } from '../store/catalogReadiness';
import { readMarkedRows } from '../store/catalogRows';
import { getOfflineScope } from '../store/offlineContext';

/** What the steps of one download hand on to later ones. An empty value makes them read their whole table. */
export type CatalogLoad = {
  scope: CatalogScope;
  userId: string;
  vendedorId: VendedorId | null;
  tenantId: string;
  /** Null while unknown, and for who sees every customer. */
  portfolioIds: string[] | null;
  isPortfolioLoaded: boolean;
  customers: Row[];
  priceTableIds: string[];
  /** Why the table for bonus lines isn't among them, though there may be one. */
  priceTablesError?: unknown;
  priceTableCodes: string[];
  policyIds: string[];
  productIds: string[];
  productCodes: string[];
  /** Of the tables that are compared with the backend. */
  marks: Map<CatalogStep, CatalogMarks>;
  /** Only these conditions' rows are asked for. */
  within?: readonly string[];
};

type Row = Record<string, unknown>;

export const newCatalogLoad = (
  who: Pick<CatalogLoad, 'scope' | 'userId' | 'vendedorId' | 'tenantId'>,
): CatalogLoad => ({
  ...who,
  portfolioIds: null,
  isPortfolioLoaded: false,
  customers: [],
  priceTableIds: [],
  priceTableCodes: [],
  policyIds: [],
  productIds: [],
  productCodes: [],
  marks: new Map(),
});

/** All that the form shows, so that no field of it is blank without a network, and what the lists need besides. */
const CUSTOMER_COLUMNS = [
  'id',
  ...Object.keys(emptyClienteForm),
  'status',
  'calcula_st',
  'vendedor_id',
  'campos_custom',
  'created_at',
  'updated_at',
].join(', ');

// The tables are named by data here, so their typed rows cannot be followed.
// biome-ignore lint/suspicious/noExplicitAny: see above
type AnyRequest = any;

const tableRead = (table: string, columns = '*'): AnyRequest => supabase.from(table as never).select(columns);

type Narrowing = (request: AnyRequest) => AnyRequest;
const everyRow: Narrowing = (request) => request;
const onlyActive: Narrowing = (request) => request.eq('ativo', true);
const inside =
  ({ within }: CatalogLoad, narrow: Narrowing = everyRow): Narrowing =>
  (request) =>
    within ? narrow(request).or(within.join(',')) : narrow(request);

type PageOptions = { columns?: string; order?: readonly string[]; parallel?: boolean };

/** The order ends in a unique column, or pages would skip some rows and repeat others. */
const readPages = (
  table: string,
  narrow: Narrowing,
  { columns = '*', order = ['id'], parallel = true }: PageOptions = {},
) =>
  fetchAllPages<Row>(
    (from, to) =>
      order
        .reduce((request, column) => request.order(column), narrow(tableRead(table, columns)))
        .range(from, to),
    { parallel },
  );

const readOnce = async (request: PromiseLike<{ data: unknown; error: { message: string } | null }>) =>
  (dataOrThrow(await request) ?? []) as Row[];

/** A joined read must not leave the table it was joined with in the stored row. */
const without = (field: string, rows: Row[]) => rows.map(({ [field]: _joined, ...row }) => row);

const distinct = (values: unknown[]) => [
  ...new Set(values.filter((value) => value !== null && value !== undefined && value !== '').map(String)),
];

export async function bonusPriceTableId(tenantId: string): Promise<string | null> {
  const row = dataOrThrow(
    await supabase
      .from('empresa_configuracoes')
      .select('tabela_preco_bonificacao_id')
      .eq('tenant_id', tenantId)
      .limit(1)
      .maybeSingle(),
  );
  return (row as { tabela_preco_bonificacao_id: string | null } | null)?.tabela_preco_bonificacao_id ?? null;
}

const wholeTable = (table: CatalogStep) => () => readPages(table, everyRow);
const activeRows = (table: CatalogStep, columns?: string) => () => readPages(table, onlyActive, { columns });

const readers: Record<CatalogStep, (load: CatalogLoad) => Promise<Row[]>> = {
  clientes_vendedores: readPortfolio,
  clientes: readCustomers,
  tabelas_preco: activeRows('tabelas_preco', 'id, codigo, nome, percentual_ajuste, ativo, tenant_id'),
  condicoes_pagamento: activeRows('condicoes_pagamento'),
  formas_pagamento: activeRows('formas_pagamento'),
  filiais: activeRows('filiais'),
  operacoes: activeRows('operacoes'),
  tipos_cliente: wholeTable('tipos_cliente'),
  grupos_produtos: wholeTable('grupos_produtos'),
  unidades_medida: wholeTable('unidades_medida'),
  empresa_configuracoes: readCompanySettings,
  // The column named after the salesperson holds the login's id.
  configuracoes: ({ userId }) => readOnce(tableRead('configuracoes').eq('vendedor_id', userId)),
  flex_settings: ({ tenantId }) => readOnce(tableRead('flex_settings').eq('tenant_id', tenantId)),
  flex_account: async ({ vendedorId }) =>
    vendedorId ? readOnce(tableRead('flex_account').eq('vendedor_id', vendedorId)) : [],
  flex_transaction: readFlexOfThisMonth,
  // Rows for everybody hold, too: an order taken without them would be refused when it arrives.
  desconto_maximo_vendedor: ({ vendedorId }) =>
    readPages('desconto_maximo_vendedor', (request) =>
      vendedorId ? request.or(`vendedor_id.eq.${vendedorId},vendedor_id.is.null`) : request,
    ),
  desconto_maximo_uf_valor: activeRows('desconto_maximo_uf_valor'),
  politicas_desconto: activeRows('politicas_desconto', '*, faixas_desconto(*)'),
  combos: activeRows(
    'combos',
    '*, combos_itens(*, produto:produtos(id, codigo, nome, preco_base, unidade, estoque_disponivel), unidade:unidades_medida(id, codigo, descricao))',
  ),
  combos_grupo: activeRows(
    'combos_grupo',
    '*, combos_grupo_produtos(id, combo_grupo_id, produto_id, operacao, preco_unitario, produtos:produto_id (id, codigo, nome))',
  ),
  combos_mix_bonus: activeRows(
    'combos_mix_bonus',
    '*, combos_mix_bonus_elegiveis(id, produto_id, produto:produtos(id, codigo, nome)), combos_mix_bonus_faixas(id, qtd_venda_minima, qtd_bonus_maxima, combos_mix_bonus_faixa_itens(id, produto_id, preco_unitario, produto:produtos(id, codigo, nome)))',
  ),
  combo_visibilidade: () =>
    readPages('combo_visibilidade', everyRow, { columns: 'id, combo_id, tipo, valor, modo, escopo' }),
  campanhas_comerciais: activeRows('campanhas_comerciais'),
  boletos: readReceivables,
  precos_produto: readPrices,
  produtos: readProducts,
  faixas_desconto: ({ policyIds }) =>
    policyIds.length > 0
      ? readByIds('faixas_desconto', 'politica_id', policyIds)
      : readPages('faixas_desconto', everyRow),
  condicao_pag_tabela: ({ priceTableCodes }) =>
    priceTableCodes.length > 0
      ? readByIds('condicao_pag_tabela', 'tabela_preco_codigo', priceTableCodes)
      : readPages('condicao_pag_tabela', everyRow),
  condicao_forma: wholeTable('condicao_forma'),
  produtos_unidades: (load) => readOfProducts('produtos_unidades', 'produto_id', load.productIds, load),
  impostos_produto: (load) => readOfProducts('impostos_produto', 'produto_codigo', load.productCodes, load),
};

/** What later steps need to know of the rows of this one. */
const noteFor: Partial<Record<CatalogStep, (rows: Row[], load: CatalogLoad) => void>> = {
  clientes_vendedores: (links, load) => {
    if (load.scope === 'carteira') load.portfolioIds = links.map((link) => String(link.cliente_id));
    load.isPortfolioLoaded = true;
  },
  clientes: (customers, load) => {
    load.customers = customers;
  },
  tabelas_preco: (tables, load) => {
    const { priceTableIds } = load;
    const used = tables.filter(
      (table) => priceTableIds.length === 0 || priceTableIds.includes(String(table.id)),
    );
    load.priceTableCodes = distinct(used.map((table) => table.codigo));
  },
  politicas_desconto: (policies, load) => {
    load.policyIds = distinct(policies.map((policy) => policy.id));
  },
  precos_produto: (prices, load) => {
    load.productIds = distinct(prices.map((price) => price.produto_id)).sort();
  },
  produtos: (products, load) => {
    // Taxes are kept by number: a single code with letters would fail the whole read.
    load.productCodes = distinct(products.map((product) => product.codigo))
      .filter((code) => /^\d+$/.test(code))
      .sort();
  },
};

/** Large tables, of which only what has changed is read: by which column they are sliced, and what chose their rows. */
const sliced: Partial<Record<CatalogStep, { column: string; chosenBy?: (load: CatalogLoad) => unknown }>> = {
  clientes_vendedores: { column: 'cliente_id' },
  clientes: { column: 'id', chosenBy: () => CUSTOMER_COLUMNS },
  boletos: { column: 'id' },
  precos_produto: { column: 'produto_id' },
  produtos: { column: 'id' },
  produtos_unidades: { column: 'produto_id', chosenBy: ({ productIds }) => productIds },
  impostos_produto: { column: 'id', chosenBy: ({ productCodes }) => productCodes },
};

/** Beyond, the whole table is quicker. */
const MOST_CHANGED_SLICES = 400;
const CONDITIONS_PER_REQUEST = 30;

export const fetchCatalogStep = (step: CatalogStep, load: CatalogLoad) =>
  fetchChanges(step, load, readers[step]);

/** `isOnDevice`: these are the live rows, and nothing is to be written. */
async function fetchChanges(
  step: CatalogStep,
  load: CatalogLoad,
  read: (load: CatalogLoad) => Promise<Row[]>,
): Promise<{ rows: Row[]; isOnDevice: boolean }> {
  const marks = await presentMarks(step, load);
  const saved = marks && (await readMarkedRows<Row>(step, marks.scope));
  const changed = saved && changedSlices(saved.marks.slices, marks.slices as number[]);
  let rows: Row[];
  if (changed && changed.length <= MOST_CHANGED_SLICES) {
    const isChanged = new Set(changed);
    rows = saved.rows.filter((row) => !isChanged.has(sliceOf(row[marks.column])));
    for (const within of chunksOf(conditionsFor(marks.column, changed), CONDITIONS_PER_REQUEST)) {
      for (const row of await read({ ...load, within })) rows.push(row);
    }
  } else rows = await read(load);
  noteFor[step]?.(rows, load);
  if (marks) load.marks.set(step, marksFor(rows, marks));
  return { rows, isOnDevice: changed?.length === 0 };
}

/**
 * The company's active customers as they stand now, of which only the changed ones are asked for; null on a device that
 * has not downloaded them all.
 */
export async function fetchCustomersOnDevice<Customer>(): Promise<Customer[] | null> {
  const { userId, tenantId } = getOfflineScope();
  if (!userId || !tenantId || !isInCatalog('clientes') || readCatalogReadiness()?.scope !== 'todos')
    return null;
  const load = newCatalogLoad({ scope: 'todos', userId, tenantId, vendedorId: null });
  return (await fetchChanges('clientes', load, readCustomers)).rows as Customer[];
}

/** Asked before the rows: what changes in between is then read once more, and never missed. */
async function presentMarks(step: CatalogStep, load: CatalogLoad): Promise<CatalogMarks | null> {
  const how = sliced[step];
  if (!how) return null;
  const { userId, tenantId, scope, vendedorId, priceTableIds } = load;
  const seller = scope === 'carteira' ? vendedorId : null;
  const priceTables = priceTableIds.length > 0 ? [...priceTableIds].sort() : null;
  const { data, error } = await supabase.rpc('resumo_do_catalogo', {
    p_tabela: step,
    ...(seller && { p_vendedor_id: seller }),
    ...(priceTables && { p_tabelas_preco: priceTables }),
  });
  if (error) {
    console.warn(`[orderCatalogSync] Sem resumo de ${step}, lendo a tabela inteira:`, error.message);
    return null;
  }
  const isByPrice = step === 'precos_produto' || step === 'produtos';
  const chosen = [userId, tenantId, seller, isByPrice ? priceTables : null, how.chosenBy?.(load)];
  return { scope: JSON.stringify(chosen), column: how.column, slices: data };
}

type PartOptions = { narrow?: Narrowing; columns?: string; workers?: number };

/** By pages within each part, too: two hundred products have more than a thousand tax rates. */
const readByIds = (
  table: CatalogStep,
  column: string,
  ids: readonly string[],
  { narrow = everyRow, columns, workers }: PartOptions = {},
) =>
  fetchInChunks(
    ids,
    (part) => readPages(table, (request) => narrow(request).in(column, part), { columns, parallel: false }),
    workers,
  );

async function readPortfolio(load: CatalogLoad): Promise<Row[]> {
  const { scope, vendedorId } = load;
  const isPortfolio = scope === 'carteira';
  if (isPortfolio && !vendedorId) throw new Error('Vendedor não identificado — carga de carteira abortada');
  return readPages(
    'clientes_vendedores',
    inside(load, (request) =>
      isPortfolio ? onlyActive(request).eq('vendedor_id', vendedorId) : onlyActive(request),
    ),
    { columns: 'id, cliente_id, vendedor_id, ativo' },
  );
}

function readCustomers(load: CatalogLoad): Promise<Row[]> {
  if (load.scope === 'carteira') return readOwnCustomers(load);
  return readPages('clientes', inside(load, isActiveCustomer), { columns: CUSTOMER_COLUMNS });
}

const isActiveCustomer: Narrowing = (request) => request.eq('status', 'ativo');

async function readOwnCustomers(load: CatalogLoad): Promise<Row[]> {
  const { isPortfolioLoaded, portfolioIds, vendedorId, within } = load;
  if (!isPortfolioLoaded || !portfolioIds) {
    throw new Error('Carteira indisponível (clientes_vendedores falhou) — carga de clientes abortada');
  }
  if (portfolioIds.length === 0) return [];
  try {
    const joined = await readPages(
      'clientes',
      inside(load, (request) =>
        isActiveCustomer(request)
          .eq('clientes_vendedores.vendedor_id', vendedorId)
          .eq('clientes_vendedores.ativo', true),
      ),
      { columns: `${CUSTOMER_COLUMNS}, clientes_vendedores!inner(vendedor_id, ativo)` },
    );
    if (joined.length > 0 || within) return without('clientes_vendedores', joined);
  } catch (error) {
    console.warn(
      '[orderCatalogSync] Join de carteira indisponível, usando recorte por id:',
      errorMessageOf(error),
    );
  }
  return readByIds('clientes', 'id', distinct(portfolioIds), {
    narrow: inside(load, isActiveCustomer),
    columns: CUSTOMER_COLUMNS,
  });
}

async function readCompanySettings({ tenantId }: CatalogLoad): Promise<Row[]> {
  const own = await readOnce(tableRead('empresa_configuracoes').eq('tenant_id', tenantId));
  if (own.length > 0) return own;
  const shared = dataOrThrow(await supabase.rpc('get_empresa_config_public')) as Row[] | Row | null;
  const rows = Array.isArray(shared) ? shared : shared ? [shared] : [];
  if (rows.length > 0) {
    console.warn(
      '[orderCatalogSync] empresa_configuracoes sem linha para o tenant — usando a configuração pública (mesma do online)',
    );
  }
  return rows;
}

async function readFlexOfThisMonth({ vendedorId }: CatalogLoad): Promise<Row[]> {
  if (!vendedorId) return [];
  // What the last month left over is booked when somebody first asks for the new balance.
  dataOrThrow(await supabase.rpc('flex_saldo_mes', { p_vendedor_id: vendedorId }));
  const today = new Date();
  const month = `${today.getFullYear()}-${String(today.getMonth() + 1).padStart(2, '0')}`;
  return readOnce(
    tableRead(
      'flex_transaction',
      'id, vendedor_id, pedido_id, reference_month, transaction_type, amount, balance_before, balance_after, created_at',
    )
      .eq('vendedor_id', vendedorId)
      // Once the office has closed this month, the next one counts.
      .gte('reference_month', month)
      .order('created_at', { ascending: false })
      .limit(500),
  );
}

async function readReceivables(load: CatalogLoad): Promise<Row[]> {
  const isOpen = inside(load, (request) => request.in('status', ['aberto', 'vencido']));
  if (!load.portfolioIds) return readPages('boletos', isOpen);
  return readOf('boletos', 'cliente_id', distinct(load.portfolioIds), load, isOpen);
}

async function readPrices(load: CatalogLoad): Promise<Row[]> {
  // Without its prices bonus lines would look as if they had none: the last complete load stays instead.
  if (load.priceTablesError) throw load.priceTablesError;
  const read = (narrow: Narrowing) =>
    readPages('precos_produto', inside(load, narrow), {
      columns: 'produto_id, tabela_preco_id, preco, margem, tolerancia_abaixo, tolerancia_acima',
      order: ['tabela_preco_id', 'produto_id'],
    });
  const { priceTableIds } = load;
  return priceTableIds.length > 0
    ? fetchInChunks(priceTableIds, (ids) => read((request) => request.in('tabela_preco_id', ids)), 3)
    : read(everyRow);
}

async function readProducts(load: CatalogLoad): Promise<Row[]> {
  const { priceTableIds, within } = load;
  const priced = priceTableIds.length > 0 ? await readPricedProducts(load) : [];
  if (priced.length > 0 || (within && priceTableIds.length > 0)) return priced;
  if (priceTableIds.length > 0) {
    console.warn('[orderCatalogSync] Recorte de produtos vazio — baixando catálogo completo');
  }
  return readPages('produtos', inside(load, onlyActive));
}

async function readPricedProducts(load: CatalogLoad): Promise<Row[]> {
  const { priceTableIds, productIds } = load;
  try {
    const joined = await readPages(
      'produtos',
      inside(load, (request) => onlyActive(request).in('precos_produto.tabela_preco_id', priceTableIds)),
      { columns: '*, precos_produto!inner(tabela_preco_id)' },
    );
    return without('precos_produto', joined);
  } catch (error) {
    console.warn('[orderCatalogSync] Join embutido falhou, usando recorte por id:', errorMessageOf(error));
    return readByIds('produtos', 'id', productIds, { narrow: inside(load, onlyActive), workers: 4 });
  }
}

const readOfProducts = (table: CatalogStep, column: string, ids: readonly string[], load: CatalogLoad) =>
  ids.length > 0 ? readOf(table, column, ids, load) : readPages(table, inside(load));

const IDS_PER_REQUEST = 200;
const ROWS_PER_PAGE = 1_000;

async function isReadSoonerWhole(table: string, ids: readonly string[], narrow: Narrowing): Promise<boolean> {
  const requests = ids.length / IDS_PER_REQUEST;
  if (requests <= 2) return false;
  const request = supabase.from(table as never).select('*', { count: 'exact', head: true });
  const { count, error } = await narrow(request);
  return !error && count / ROWS_PER_PAGE < requests;
}

/**
 * Of a few slices, or of a small table, all rows come, and the others are left out here: thousands of ids would take
 * more requests.
 */
async function readOf(
  table: CatalogStep,
  column: string,
  ids: readonly string[],
  load: CatalogLoad,
  narrow = inside(load),
): Promise<Row[]> {
  if (!load.within && !(await isReadSoonerWhole(table, ids, narrow)))
    return readByIds(table, column, ids, { narrow, workers: 4 });
  const wanted = new Set(ids);
  return (await readPages(table, narrow)).filter((row) => wanted.has(String(row[column])));
}
