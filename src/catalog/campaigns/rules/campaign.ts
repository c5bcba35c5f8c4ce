/** Column names are those of the ERP: dt_ date, cd_ code, qt_ quantity, vl_ value, sg_ state, nr_ count. */
export type Campaign = {
  id?: number;
  dt_inicio: string | null;
  dt_fim: string | null;
  cd_produto_compra: string | null;
  qt_produto_compra: number | null;
  cd_produto_ganha: string | null;
  qt_produto_ganha: number | null;
  vl_produto_ganha: number | null;
  sg_uf: string | null;
  operacao: string | null;
  id_opcao_qtd: number | null;
  qt_minima: number | null;
  cd_produto_minimo: string | null;
  qt_produto_minimo: number | null;
  cd_vendedores: string | null;
  qt_limite: number | null;
  vl_minimo_pedido: number | null;
  nr_produtos_minimo: number | null;
  cd_produtos_minimos: string | null;
  ativo: boolean | null;
  qt_maxima: number | null;
  qt_max_item: number | null;
  prioridade: number | null;
  grupo_exclusivo: string | null;
  bloqueia_campanhas_ids: number[] | null;
  id_cliente_novo: boolean | null;
  unico_por_cliente: boolean | null;
};

export type StoredCampaign = Campaign & { id: number };

export const campanhaComercialDefaults: Campaign = {
  dt_inicio: null,
  dt_fim: null,
  cd_produto_compra: '',
  qt_produto_compra: 0,
  cd_produto_ganha: '',
  qt_produto_ganha: 0,
  vl_produto_ganha: 0,
  sg_uf: '',
  operacao: '',
  id_opcao_qtd: 1,
  qt_minima: 0,
  cd_produto_minimo: '0',
  qt_produto_minimo: 0,
  cd_vendedores: '0',
  qt_limite: 0,
  vl_minimo_pedido: 0,
  nr_produtos_minimo: 0,
  cd_produtos_minimos: '0',
  ativo: true,
  qt_maxima: null,
  qt_max_item: null,
  prioridade: 100,
  grupo_exclusivo: '',
  bloqueia_campanhas_ids: null,
  id_cliente_novo: false,
  unico_por_cliente: false,
};

export const campanhaOpcaoQtdLabels: Record<number, string> = {
  1: 'Proporcional',
  2: 'Múltiplo',
  3: 'Qtd Fixa',
};

export const quantityOptionLabel = (option: number | null) =>
  campanhaOpcaoQtdLabels[option || 1] ?? String(option);

/** "150, 151, abc" → 150 and 151; none gives no value. */
export function readCampaignIds(text: string): number[] | null {
  const ids = text
    .split(',')
    .map((part) => Number.parseInt(part.trim(), 10))
    .filter((id) => Number.isInteger(id));
  return ids.length > 0 ? ids : null;
}

export function matchesCampaign(campaign: StoredCampaign, search: string): boolean {
  const term = search.toLowerCase();
  return [String(campaign.id), campaign.cd_produto_ganha, campaign.cd_produto_compra, campaign.sg_uf].some(
    (value) => (value ?? '').toLowerCase().includes(term),
  );
}
