import type { Campaign } from '@/catalog/campaigns/rules/campaign';
import type { ComboWithItens, GroupCombo, MixBonusCombo } from '@/catalog/combos/rules/combo';
import type { CeilingsByProduct, StateValueBand } from '@/catalog/discounts/rules/ceilings';
import type { DiscountPolicy } from '@/catalog/discounts/rules/volumePolicy';
import type { SaleUnit } from '@/catalog/prices/rules/saleUnits';
import type { VendedorId } from '@/shared/ids';
import type { FlexRuleSettings } from './flex/itemFlex';
import type { ProductTax } from './formulas/taxes';

/**
 * What an order is written against: catalog, prices and rules, as far as they have been read. Whatever belongs to
 * one table or customer says to which, because it arrives after the choice was made. `null` is "not read yet".
 */
export type Market = {
  /** Customers, products, tables, conditions and methods are there; until then no rule judges the order. */
  isReady: boolean;
  customers: ReadonlyMap<string, OrderCustomer>;
  products: ReadonlyMap<string, OrderProduct>;
  productsByCode: ReadonlyMap<string, OrderProduct>;
  tables: readonly OrderTable[];
  /** That of the stored order, when the office has switched it off since. */
  retiredTable: OrderTable | null;
  conditions: readonly OrderCondition[];
  methods: readonly Labelled[];
  branches: readonly { id: string; codigo: string; nome: string }[];
  /** From which branch each customer was last sold to, and the newest order of all. */
  lastBranches: { byCustomer: Readonly<Record<string, string>>; latest: string | null } | null;
  operations: readonly Labelled[];
  conditionMethods: readonly ConditionMethod[] | null;
  /** The chosen table's prices by product. */
  prices: { tableId: string; byProduct: ReadonlyMap<string, TableRow> } | null;
  /** Payment conditions linked to the chosen table. */
  tableTerms: { tableCode: string; rows: readonly TableTerm[] } | null;
  bonusPrices: ReadonlyMap<string, TableRow>;
  policies: readonly DiscountPolicy[] | null;
  campaigns: readonly (Campaign & { id: number })[] | null;
  /** Read for an order that holds one. */
  fixedCombos: readonly Pick<ComboWithItens, 'codigo' | 'itens' | 'desconto_percentual'>[] | null;
  groupCombos: readonly GroupCombo[];
  mixBonusCombos: readonly MixBonusCombo[];
  /** For whom both were read; `null` while they are on their way. */
  combosFor: string | null;
  /** Highest discounts for the customer's salesperson. A failed read gives none: the backend checks again. */
  sellerCeilings: { customerId: string; byProduct: CeilingsByProduct } | null;
  stateBands: readonly StateValueBand[] | null;
  taxes: ReadonlyMap<string, ProductTax>;
  /** Reads that were refused, of rules that change what the order costs. */
  unreadPriceRules: readonly string[];
  /** What a customer owes. */
  receivables: { customerId: string; vencidos: number; aVencer: number; valorTotal: number } | null;
  company: CompanyRules | null;
  /** The user's own order rules. */
  own: UserRules | null;
  flex: {
    settings: FlexRuleSettings | null;
    /** `null` when it could not be read. */
    balance: number | null;
    /** For the order that is changed, by months that carried nothing over: it pays for that order and no other. */
    paidEarlier?: number;
    /** Of a month that ended in debt: it pays only for what the order costs beyond this. */
    paidEarlierBeyond?: number;
    isLoading: boolean;
  };
  isAdmin: boolean;
  /** The user as a salesperson, and whom he serves. */
  ownSeller: { id: VendedorId; customers: ReadonlySet<string> } | null;
  /** Codes of the salespeople the user may see, for campaigns that only some of them sell. */
  sellerCodes: ReadonlyMap<string, string>;
};

export type Labelled = { id: string; codigo: string; descricao: string };

export type OrderCustomer = {
  id: string;
  codigo: string;
  razao_social: string | null;
  nome_fantasia: string | null;
  cidade: string | null;
  uf: string | null;
  status?: string | null;
  tabela_preco_id: string | null;
  condicao_pagamento_id: string | null;
  forma_pagamento_id: string | null;
  tipo_cliente_id: string | null;
  calcula_st: string | null;
  vendedor_id: VendedorId | null;
  restringir_tabela_preco?: boolean | null;
};

export type OrderProduct = {
  id: string;
  codigo: string;
  nome: string;
  preco_base: number | null;
  unidade: string | null;
  estoque_disponivel: number | null;
  desconto_maximo: number | null;
  grupo_id: string | null;
  linha_produto_id?: string | null;
  margem?: number | null;
  peso_bruto?: number | null;
  peso_liquido?: number | null;
  ativo?: boolean | null;
};

export type OrderTable = { id: string; codigo: string; nome: string; percentual_ajuste: number | null };
export type OrderCondition = Labelled & { parcelas: number | null; valor_minimo_parcela: number | null };
export type ConditionMethod = {
  condicao_pagamento_id: string;
  forma_pagamento_id: string;
  ordem: number | null;
};
export type TableRow = { produto_id: string; preco: number | null; margem: number | null };
export type TableTerm = {
  condicao_pagamento_codigo: string;
  pr_acrescimo: number | null;
  vl_faixa_min: number | null;
};

/** A unit in which one product is sold, with its name. */
export type ProductUnit = SaleUnit & {
  id: string;
  produto_id?: string;
  unidade_padrao?: boolean | null;
  unidade: { id: string; codigo: string; descricao: string | null } | null;
};

export type CompanyRules = {
  prazo_minimo_entrega: number | null;
  restringir_tabela_preco_cliente: boolean | null;
  condicao_pag_vinculada_tabela: boolean | null;
  tabela_preco_bonificacao_id: string | null;
  operacao_bonificacao_codigo: string | null;
  bloquear_digitacao_pedidos: boolean | null;
  valor_minimo_pedido: number | null;
  validar_valor_minimo_parcela: boolean | null;
  limite_flexibilidade_preco: number | null;
  permitir_envio_aprovacao: boolean | null;
  controle_bonificacao_ativo: boolean | null;
  valor_maximo_bonificacao_sem_aprovacao: number | null;
  aprovacao_pedido_com_observacao: boolean | null;
  exibir_estoque_pesquisa: boolean | null;
};

export type UserRules = {
  bloquear_cliente_inadimplente: boolean;
  permitir_venda_sem_estoque: boolean;
  exigir_geolocalizacao_pedido: boolean;
  reservar_estoque_pedido: boolean;
};

export const unreadMarket: Market = {
  isReady: false,
  customers: new Map(),
  products: new Map(),
  productsByCode: new Map(),
  tables: [],
  retiredTable: null,
  conditions: [],
  methods: [],
  branches: [],
  lastBranches: null,
  operations: [],
  conditionMethods: null,
  prices: null,
  tableTerms: null,
  bonusPrices: new Map(),
  policies: null,
  campaigns: null,
  fixedCombos: null,
  groupCombos: [],
  mixBonusCombos: [],
  combosFor: null,
  sellerCeilings: null,
  stateBands: null,
  taxes: new Map(),
  unreadPriceRules: [],
  receivables: null,
  company: null,
  own: null,
  flex: { settings: null, balance: 0, isLoading: false },
  isAdmin: false,
  ownSeller: null,
  sellerCodes: new Map(),
};
