import { roundAsErp } from '@/orders/entry/rules/formulas/roundAsErp';

/** An order that can go to the ERP, as the page lists it. */
export type ExportableOrder = {
  id: string;
  numero: string;
  data_pedido: string;
  data_entrega: string | null;
  status: string;
  envio_erp_desde?: string | null;
  valor_total: number;
  valor_bonificacao?: number | null;
  origem: string | null;
  observacoes: string | null;
  ordem_compra: string | null;
  cliente_codigo: string | null;
  cliente_nome: string | null;
  cliente_uf: string | null;
  vendedor_codigo: string | null;
  condicao_codigo: string | null;
  forma_codigo: string | null;
  tabela_codigo: string | null;
  operacao_codigo: string | null;
};

export type ErpExportLine = {
  id: string;
  pedido_id: string;
  produto_codigo: string;
  quantidade: number;
  unidade_codigo: string;
  preco_unitario: number;
  /** Base units in one unit of sale. */
  fator_conversao: number;
  campanha_operacao: string | null;
  percentual_desconto: number;
  /** What the customer pays for the line; 0 where an import left it out. */
  valor_total: number;
  /** Of one base unit; null without a price table or a row in it. */
  preco_tabela: number | null;
  margem_percent: number | null;
  combo_codigo: string | null;
  is_combo: boolean;
  is_bonificado: boolean;
};

export type ErpExportOrder = {
  id: string;
  pedido_numero: string;
  data_pedido: string;
  cliente_codigo: string;
  cliente_uf: string | null;
  vendedor_codigo: string;
  condicao_pagamento_codigo: string;
  forma_pagamento_codigo: string;
  tabela_preco_codigo: string;
  operacao_codigo: string;
  observacoes: string | null;
  data_entrega: string | null;
  ordem_compra: string | null;
  origem: string | null;
  valor_total: number;
  itens: readonly ErpExportLine[];
};

export const toErpExportOrder = (
  order: ExportableOrder,
  itens: readonly ErpExportLine[],
): ErpExportOrder => ({
  id: order.id,
  pedido_numero: order.numero,
  data_pedido: order.data_pedido,
  cliente_codigo: order.cliente_codigo ?? '',
  cliente_uf: order.cliente_uf,
  vendedor_codigo: order.vendedor_codigo ?? '',
  condicao_pagamento_codigo: order.condicao_codigo ?? '',
  forma_pagamento_codigo: order.forma_codigo ?? '',
  tabela_preco_codigo: order.tabela_codigo ?? '',
  operacao_codigo: order.operacao_codigo ?? '',
  observacoes: order.observacoes,
  data_entrega: order.data_entrega,
  ordem_compra: order.ordem_compra,
  origem: order.origem,
  valor_total: order.valor_total,
  itens,
});

/**
 * The unit of goods that have no sale units. Imports bring it as free text ("cx ", "Und", "Caixa"): only what looks like
 * a code reaches the ERP, and every way to write a single one is "UN".
 */
export const productUnitCode = (typed: string | null | undefined) =>
  /^(?!UN)[A-Z]{1,3}\d{0,3}$/.exec(typed?.trim().toUpperCase() ?? '')?.[0] ?? 'UN';

/** Surcharge in percent by payment condition and price table. */
export type SurchargeMap = ReadonlyMap<string, number>;
export const surchargeKey = (condition: string, table: string) => JSON.stringify([condition, table]);

export type ErpApiPayload = {
  endpoint: 'pedido' | 'pedido_item';
  method: 'POST';
  body: Record<string, string | number>;
};
export type ErpOptions = Record<string, unknown> & { prAcrescimoByPair?: SurchargeMap };

/** What each ERP that a company may use has to offer. */
export type ErpGenerator = {
  name: string;
  fileExtension: string;
  mimeType: string;
  generate: (orders: readonly ErpExportOrder[], options?: ErpOptions) => string;
  buildApiPayloads?: (orders: readonly ErpExportOrder[], options?: ErpOptions) => ErpApiPayload[];
};

export const round2 = roundAsErp;
