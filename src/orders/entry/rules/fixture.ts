/*
 * Builds catalog rows, a market and a running order form for tests. The row builders fill in plain
 * defaults and spread the caller's fields last, so a test states only what it varies. These rows
 * feed the market, which indexes them into maps, and the form passes that market and later events
 * through the reducer. The current draft and the notices gathered so far live on the form object
 * and change with each event sent.
 */
import { campanhaComercialDefaults } from '@/catalog/campaigns/rules/campaign';
import { asVendedorId } from '@/shared/ids';
import { newDraft, type OrderDraft } from './draft';
import type { DraftEvent, DraftNotice } from './events';
import { type Market, type OrderCustomer, type OrderProduct, type ProductUnit, unreadMarket } from './market';
import type { OrderFormItem } from './orderLine';
import { step } from './reduce';

/** A small catalog for tests: what a test is about is written in the test, the dull rest stands here. */

export const product = (id: string, fields: Partial<OrderProduct> = {}): OrderProduct => ({
  id,
  codigo: id.toUpperCase(),
  nome: `Produto ${id}`,
  preco_base: 10,
  unidade: 'UN',
  estoque_disponivel: 1000,
  desconto_maximo: null,
  grupo_id: null,
  margem: null,
  peso_bruto: null,
  peso_liquido: null,
  ...fields,
});

/**
 * The defaults t1, p0 and f1 are the ids of the one table, condition and method in the default
 * market. Change them in both places, or this customer points at rows that the market does not
 * have.
 */
export const customer = (id: string, fields: Partial<OrderCustomer> = {}): OrderCustomer => ({
  id,
  codigo: id,
  razao_social: `Cliente ${id}`,
  nome_fantasia: null,
  cidade: null,
  uf: 'SP',
  tabela_preco_id: 't1',
  condicao_pagamento_id: 'p0',
  forma_pagamento_id: 'f1',
  tipo_cliente_id: null,
  calcula_st: 'S',
  vendedor_id: asVendedorId('v1'),
  ...fields,
});

/**
 * The row and its unit have separate ids: unit('cx', 12) gives the row pu-cx for the unit cx with
 * code CX, a factor of 12 and a null price.
 */
export const unit = (id: string, fator_conversao: number, preco: number | null = null): ProductUnit => ({
  id: `pu-${id}`,
  unidade_id: id,
  fator_conversao,
  preco,
  unidade: { id, codigo: id.toUpperCase(), descricao: null },
});

/**
 * By default 10 of code A earn 1 of code X. Code A is that of product('a'), since codes are
 * upper-cased ids; the default market has no product with code X.
 */
export const campaign = (fields: Partial<NonNullable<Market['campaigns']>[number]>) => ({
  ...campanhaComercialDefaults,
  id: 1,
  cd_produto_compra: 'A',
  qt_produto_compra: 10,
  cd_produto_ganha: 'X',
  qt_produto_ganha: 1,
  id_opcao_qtd: 2,
  ...fields,
});

/**
 * A null price still makes a row, which differs from a product left out: that one has no entry in
 * the map at all.
 */
export const pricesOf = (tableId: string, prices: Record<string, number | null>): Market['prices'] => ({
  tableId,
  byProduct: new Map(
    Object.entries(prices).map(([produto_id, preco]) => [produto_id, { produto_id, preco, margem: null }]),
  ),
});

/**
 * Markets hold this very object unless a test passes its own, so changing it in place would leak
 * into other tests. Pass a copy with the changed fields instead.
 */
export const company: NonNullable<Market['company']> = {
  prazo_minimo_entrega: 1,
  restringir_tabela_preco_cliente: false,
  condicao_pag_vinculada_tabela: false,
  tabela_preco_bonificacao_id: null,
  operacao_bonificacao_codigo: null,
  bloquear_digitacao_pedidos: false,
  valor_minimo_pedido: 0,
  validar_valor_minimo_parcela: false,
  limite_flexibilidade_preco: 10,
  permitir_envio_aprovacao: true,
  controle_bonificacao_ativo: false,
  valor_maximo_bonificacao_sem_aprovacao: 0,
  aprovacao_pedido_com_observacao: false,
  exibir_estoque_pesquisa: false,
};

/**
 * Customers and products come as lists, and the market builds its maps from them. Without the
 * Omit, each would have to be a map and a list at once.
 */
type Fields = Omit<Partial<Market>, 'customers' | 'products'> & {
  customers?: readonly OrderCustomer[];
  products?: readonly OrderProduct[];
};

/**
 * The caller's fields replace whole entries and are not merged into them: passing own with one
 * flag drops the other three.
 */
export function market({ customers, products, ...fields }: Fields = {}): Market {
  // Only a missing list falls back to a and b; an empty one gives a market without products. Both
  // product maps are built from this list, so they agree.
  const goods = products ?? [product('a'), product('b')];
  return {
    ...unreadMarket,
    isReady: true,
    customers: new Map((customers ?? [customer('c1')]).map((each) => [each.id, each])),
    products: new Map(goods.map((each) => [each.id, each])),
    productsByCode: new Map(goods.map((each) => [each.codigo, each])),
    tables: [{ id: 't1', codigo: '1', nome: 'Varejo', percentual_ajuste: 0 }],
    conditions: [{ id: 'p0', codigo: '0', descricao: 'À vista', parcelas: 1, valor_minimo_parcela: null }],
    methods: [{ id: 'f1', codigo: '1', descricao: 'Boleto' }],
    branches: [{ id: 'b1', codigo: '1', nome: 'Matriz' }],
    operations: [{ id: 'o1', codigo: '1', descricao: 'VENDA' }],
    conditionMethods: [],
    prices: pricesOf('t1', {}),
    tableTerms: { tableCode: '1', rows: [] },
    policies: [],
    campaigns: [],
    sellerCeilings: { customerId: 'c1', byProduct: {} },
    stateBands: [],
    company,
    own: {
      bloquear_cliente_inadimplente: false,
      permitir_venda_sem_estoque: true,
      exigir_geolocalizacao_pedido: false,
      reservar_estoque_pedido: true,
    },
    ...fields,
  };
}

/** A form in use: it takes events as the screen sends them and remembers what it told the user. */
export function openForm(at: Market = market(), customerId = 'c1', newId?: () => string) {
  // Counted per form, so generated ids start at id1 in each test, unless the test brings its own
  // newId.
  let ids = 0;
  // The methods reach the state through this object. Read form.draft anew after an event, since a
  // draft taken out earlier is not updated.
  const form = {
    draft: newDraft(),
    notices: [] as DraftNotice[],
    // Each event is applied to the draft that the one before it left, so their order matters.
    // Without events the current draft comes back.
    send(...events: DraftEvent[]): OrderDraft {
      for (const event of events) {
        // The clock stands at 9:00 local time on Monday, 21 December 2026 (months count from 0),
        // so results do not depend on the day of the run.
        const result = step(form.draft, event, {
          newId: newId ?? (() => `id${++ids}`),
          now: new Date(2026, 11, 21, 9),
        });
        form.draft = result.draft;
        form.notices.push(...result.notices);
      }
      return form.draft;
    },
    // Lays the given fields over the market of the current draft and sends the whole as a new
    // reading.
    read: (fields: Partial<Market>) =>
      form.send({ type: 'marketRead', market: { ...form.draft.market, ...fields } }),
    // The product must be in the draft's market: the exclamation mark quiets the compiler but
    // checks nothing.
    add: (productId: string, quantity = 1, units: ProductUnit[] = []) =>
      form.send({
        type: 'productAdded',
        product: form.draft.market.products.get(productId)!,
        units,
        quantity,
      }),
    // Finds the first line if the product stands on several, and throws on none, so a test stops
    // here and not at a later undefined.
    line: (productId: string): OrderFormItem => {
      const found = form.draft.items.find((line) => line.productId === productId);
      if (!found) throw new Error(`no line of ${productId}`);
      return found;
    },
    texts: () => form.notices.map(({ text }) => text),
  };
  // These two events pass through send as well, so notices they cause are already in the list when
  // the test begins.
  form.send({ type: 'marketRead', market: at });
  if (customerId) form.send({ type: 'customerChosen', clientId: customerId });
  return form;
}
