import type { PortalOffers } from '@/catalog/discounts/rules/portalDiscounts';
import type { VendedorId } from '@/shared/ids';
import type { OrderProduct, ProductUnit } from '../market';
import type { OrderFormItem } from '../orderLine';

/** A line of a stored order as editing and copying read it. */
export type StoredLine = {
  id: string;
  produto_id: string | null;
  produto_nome: string;
  produto_codigo: string;
  quantidade: number;
  preco_unitario: number;
  percentual_desconto: number;
  valor_total: number;
  unidade_id: string | null;
  unidade_codigo: string | null;
  fator_conversao: number;
  preco_referencia: number | null;
  percentual_flexibilidade: number | null;
  combo_id: string | null;
  combo_codigo: string | null;
  combo_nome: string | null;
  combo_quantidade: number | null;
  combo_grupo_id: string | null;
  combo_grupo_aplicado: boolean;
  combo_mix_bonus_id: string | null;
  is_bonificado: boolean;
  campanha_id: number | null;
  campanha_operacao: string | null;
  valor_st?: number | null;
  valor_ipi?: number | null;
};

/** The header of a stored order, with what is known of its customer. */
export type StoredOrder = {
  id: string;
  numero: string;
  status: string;
  cliente_id: string | null;
  cliente_codigo: string | null;
  cliente_nome: string | null;
  cliente_uf: string | null;
  cliente_calcula_st: string | null;
  condicao_pagamento_id: string | null;
  forma_pagamento_id: string | null;
  tabela_preco_id: string | null;
  filial_id: string | null;
  operacao_id: string | null;
  vendedor_id: VendedorId | null;
  ordem_compra: string | null;
  observacoes: string | null;
  data_entrega: string | null;
  latitude: number | null;
  longitude: number | null;
  updated_at?: string | null;
};

/** The stored order that is being changed. */
export type EditedOrder = {
  id: string;
  /** When the backend last changed what the form began with. */
  changedAt?: string | null;
  numero: string;
  status: string;
  clientId: string;
  clientCode: string | null;
  clientName: string | null;
  clientUf: string | null;
  clientCalculaST: string | null;
  priceTableId: string;
  paymentConditionId: string;
  /** Missing in what an earlier version has kept on the device. */
  operacaoId?: string;
  sellerId?: VendedorId | null;
  latitude: number | null;
  longitude: number | null;
  observations: string;
  /** As they were sent; none of a draft. */
  agreedLines: readonly OrderFormItem[];
  portalOffers?: PortalOffers;
};

/** The order being copied, until its lines can be priced. */
export type CopiedOrder = {
  priceTableId: string;
  isTableSettled: boolean;
  lines: readonly StoredLine[];
  units: ReadonlyMap<string, readonly ProductUnit[]>;
  /** Products of those lines that are not on the form's list. */
  otherProducts: ReadonlyMap<string, OrderProduct>;
};

export type DiscardReason =
  'combo' | 'campanha' | 'bonificado' | 'produto-inativo' | 'produto-nao-encontrado' | 'sem-preco';

/** A line that a copy leaves out. */
export type DiscardedLine = {
  motivo: DiscardReason;
  descricao: string;
  produtoId: string | null;
  produtoCodigo: string | null;
  quantidade: number;
};
