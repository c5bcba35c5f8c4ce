/*
 * Defines the shapes a campaign takes and converts between them. A stored campaign becomes a draft
 * of texts through campaignDraft, and campaignOf turns the draft back into columns for saving. The
 * comparison, label and search helpers work on the same columns.
 */
import { matchesSearch } from '@/shared/text';
import type { OwnRow } from '../../rules/ownRow';

/** Column names are those of the ERP: dt_ date, cd_ code, qt_ quantity, vl_ value, sg_ state, nr_ count. */
export type StoredCampaign = OwnRow<'campanhas_comerciais'>;
export type CampaignFields = Omit<StoredCampaign, 'id'>;
export type Campaign = CampaignFields & { id?: number };

/**
 * Compares just the columns present in fields, so the stored id plays no part. Going through JSON
 * lets arrays match by content: two separate [150, 151] are equal, while [151, 150] differs, and
 * so does 0 from '0'.
 */
export const isSameCampaign = (stored: StoredCampaign, fields: CampaignFields) =>
  (Object.keys(fields) as (keyof CampaignFields)[]).every(
    (name) => JSON.stringify(stored[name]) === JSON.stringify(fields[name]),
  );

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

/**
 * Null and 0 count as option 1, so both read 'Proporcional'; a number without a label, such as 7,
 * is shown as '7'.
 */
export const quantityOptionLabel = (option: number | null) =>
  campanhaOpcaoQtdLabels[option || 1] ?? String(option);

/** "150, 151, abc" → 150 and 151; none gives no value. */
export function readCampaignIds(text: string): number[] | null {
  // Empty text splits into one empty part, which parses to NaN and is filtered out, leaving the
  // null case.
  const ids = text
    .split(',')
    .map((part) => Number.parseInt(part.trim(), 10))
    .filter((id) => Number.isInteger(id));
  return ids.length > 0 ? ids : null;
}

/** The campaign as its form holds it: lists and options as texts. */
export type CampaignDraft = Omit<Campaign, 'id' | 'id_opcao_qtd' | 'bloqueia_campanhas_ids'> & {
  opcao: string;
  bloqueia: string;
};

export const campaignDraft = ({ id: _, id_opcao_qtd, bloqueia_campanhas_ids, ...campaign }: Campaign) => ({
  ...campaign,
  opcao: String(id_opcao_qtd || 1),
  bloqueia: (bloqueia_campanhas_ids ?? []).join(','),
});

/**
 * Reverses campaignDraft except for the id, which the draft does not carry. An empty exclusive
 * group is written as null, and '150,151' becomes [150, 151].
 */
export const campaignOf = ({ opcao, bloqueia, ...draft }: CampaignDraft): CampaignFields => ({
  ...draft,
  grupo_exclusivo: draft.grupo_exclusivo || null,
  id_opcao_qtd: Number(opcao),
  bloqueia_campanhas_ids: readCampaignIds(bloqueia),
});

export const matchesCampaign = (campaign: StoredCampaign, search: string) =>
  matchesSearch([campaign.id, campaign.cd_produto_ganha, campaign.cd_produto_compra, campaign.sg_uf], search);
