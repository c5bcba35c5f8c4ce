import { roundTo } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import type { OwnRow } from '../../rules/ownRow';

export type ComboProduct = { id: string; codigo: string | null; nome: string };

export type Combo = OwnRow<'combos'>;

export type ComboItem = OwnRow<'combos_itens'> & {
  preco_unitario: number;
  /** Absent in what devices kept of combos before they kept the products' names. */
  produto?: (ComboProduct & { preco_base: number | null; unidade: string | null }) | null;
  unidade?: { id: string; codigo: string; descricao: string | null } | null;
};

/** Before the backend's numbers have been settled. */
export type StoredComboItem = Omit<ComboItem, 'preco_unitario'> & { preco_unitario: number | null };

export type ComboWithItens = Combo & { itens: ComboItem[] };

/** Price of the whole kit before its discount; not rounded. */
export const comboTotal = (items: readonly { quantidade: number; preco_unitario: number }[]) =>
  items.reduce((sum, item) => sum + item.quantidade * item.preco_unitario, 0);

/** Whole percents for a badge, halves up. */
export const wholePercent = (percent: number | null | undefined) => Math.round(toNumber(percent));

/** Without a price of its own a product costs what the order's price table says. */
export type GroupComboProduct = OwnRow<'combos_grupo_produtos'> & { produtos?: ComboProduct | null };
export type GroupCombo = OwnRow<'combos_grupo'> & { combos_grupo_produtos?: GroupComboProduct[] };

type SoldLine = { produtoId: string; quantidade: number };

const soldOf = (lines: readonly SoldLine[], productIds: readonly string[]) => {
  const eligible = new Set(productIds);
  const sold = lines.reduce((sum, line) => (eligible.has(line.produtoId) ? sum + line.quantidade : sum), 0);
  // Without the last binary digits: 0.1, 8.2 and 1.7 kg reach a tier of ten.
  return roundTo(sold, 6);
};

export type BonusItem = {
  id?: string;
  produto_id: string;
  preco_unitario: number;
  produto?: ComboProduct | null;
};
export type BonusTier = {
  id: string;
  qtd_venda_minima: number;
  qtd_bonus_maxima: number;
  itens: BonusItem[];
};

export type MixBonusCombo = OwnRow<'combos_mix_bonus'> & {
  elegiveis: { id: string; produto_id: string; produto?: ComboProduct | null }[];
  faixas: BonusTier[];
};

type StoredMixBonus = OwnRow<'combos_mix_bonus'> & {
  combos_mix_bonus_elegiveis?: MixBonusCombo['elegiveis'];
  combos_mix_bonus_faixas?: (Omit<BonusTier, 'itens'> & {
    combos_mix_bonus_faixa_itens?: (Omit<BonusItem, 'preco_unitario'> & { preco_unitario: number | null })[];
  })[];
};

export function normalizeComboMixBonus(row: StoredMixBonus): MixBonusCombo {
  const faixas = (row.combos_mix_bonus_faixas ?? []).map((tier) => ({
    id: tier.id,
    qtd_venda_minima: toNumber(tier.qtd_venda_minima),
    qtd_bonus_maxima: toNumber(tier.qtd_bonus_maxima),
    itens: (tier.combos_mix_bonus_faixa_itens ?? []).map((item) => ({
      ...item,
      preco_unitario: toNumber(item.preco_unitario),
    })),
  }));
  return {
    ...row,
    elegiveis: row.combos_mix_bonus_elegiveis ?? [],
    faixas: faixas.sort((a, b) => a.qtd_venda_minima - b.qtd_venda_minima),
  };
}

/** The highest tier that the sold quantity earns, and the one after it. */
export function bonusTierFor(combo: Pick<MixBonusCombo, 'elegiveis' | 'faixas'>, lines: readonly SoldLine[]) {
  const bought = soldOf(
    lines,
    combo.elegiveis.map((product) => product.produto_id),
  );
  const tiers = [...combo.faixas].sort((a, b) => a.qtd_venda_minima - b.qtd_venda_minima);
  return {
    bought,
    reached: tiers.findLast((tier) => tier.qtd_venda_minima <= bought) ?? null,
    next: tiers.find((tier) => tier.qtd_venda_minima > bought) ?? null,
  };
}
