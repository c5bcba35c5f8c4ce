import { newId } from '@/shared/ids';
import { saleUnitPrice } from '../../prices/rules/saleUnits';
import type { ComboWithItens } from './combo';

/** One line of a fixed combo while it is edited; an emptied number counts as 0. */
export type ComboLine = {
  id: string;
  produto_id: string;
  codigo: string;
  nome: string;
  quantidade: number | null;
  preco_unitario: number | null;
  /** Unit prices are derived from it. */
  preco_base: number;
  unidade_id: string | null;
  operacao_codigo: string | null;
};

export const comboLines = (combo: ComboWithItens): ComboLine[] =>
  combo.itens.map((item) => ({
    id: item.id,
    produto_id: item.produto_id,
    codigo: item.produto?.codigo ?? '',
    nome: item.produto?.nome ?? '',
    quantidade: item.quantidade,
    preco_unitario: item.preco_unitario,
    preco_base: item.produto?.preco_base || item.preco_unitario,
    unidade_id: item.unidade_id,
    operacao_codigo: item.operacao_codigo,
  }));

type NewProduct = { id: string; codigo: string; nome: string; preco_base: number | null };

/** A product comes in once, under the operation of the line above it. */
export function addComboLine(lines: readonly ComboLine[], product: NewProduct, id: string): ComboLine[] {
  if (lines.some((line) => line.produto_id === product.id)) return [...lines];
  const price = product.preco_base ?? 0;
  return [
    ...lines,
    {
      id,
      produto_id: product.id,
      codigo: product.codigo,
      nome: product.nome,
      quantidade: 1,
      preco_unitario: price,
      preco_base: price,
      unidade_id: null,
      operacao_codigo: lines.at(-1)?.operacao_codigo ?? null,
    },
  ];
}

type Unit = { unidade_id: string; fator_conversao: number | null; preco: number | null };

/** A sale unit of the product sets the price; any other unit of measure only names the line's unit. */
export function unitChange(
  line: ComboLine,
  unidade_id: string | null,
  units: readonly Unit[],
): Partial<ComboLine> {
  const unit = units.find((one) => one.unidade_id === unidade_id);
  return unit ? { unidade_id, preco_unitario: saleUnitPrice(line.preco_base, unit) } : { unidade_id };
}

export const comboItems = (lines: readonly ComboLine[]) =>
  lines.map(({ produto_id, quantidade, preco_unitario, unidade_id, operacao_codigo }) => ({
    produto_id,
    quantidade: quantidade ?? 0,
    preco_unitario: preco_unitario ?? 0,
    unidade_id,
    operacao_codigo,
  }));

/** A product of a group combo while it is edited. */
export type GroupEntry = { produto_id: string; operacao: string | null; preco_unitario: number | null };

/** Products ticked in a row share the operation of the one before. */
export const toggleGroupEntry = (entries: readonly GroupEntry[], produto_id: string): GroupEntry[] =>
  entries.some((entry) => entry.produto_id === produto_id)
    ? entries.filter((entry) => entry.produto_id !== produto_id)
    : [...entries, { produto_id, operacao: entries.at(-1)?.operacao ?? null, preco_unitario: null }];

export type TierDraft = {
  id: string;
  qtd_venda_minima: number | null;
  qtd_bonus_maxima: number | null;
  itens: { produto_id: string; preco_unitario: number }[];
};

/** A further tier begins with the bonus products of the first. */
export const defaultBonusTier = (itens: TierDraft['itens'] = [], id = newId()): TierDraft => ({
  id,
  qtd_venda_minima: null,
  qtd_bonus_maxima: 1,
  itens,
});

type MixBonusDraft = {
  codigo: string;
  nome: string;
  produtos_elegiveis_ids: readonly string[];
  faixas: readonly Omit<TierDraft, 'id'>[];
};

/** The first thing that keeps a mix-bonus combo from being saved, in the words for the user. */
export function mixBonusFault({
  codigo,
  nome,
  produtos_elegiveis_ids,
  faixas,
}: MixBonusDraft): string | null {
  if (!codigo.trim() || !nome.trim()) return 'Código e nome são obrigatórios';
  if (produtos_elegiveis_ids.length === 0) return 'Selecione ao menos 1 produto elegível';
  if (faixas.some((tier) => !tier.qtd_venda_minima || tier.qtd_venda_minima <= 0)) {
    return 'Toda faixa precisa de quantidade mínima > 0';
  }
  if (faixas.some((tier) => !tier.qtd_bonus_maxima || tier.qtd_bonus_maxima <= 0)) {
    return 'Toda faixa precisa de quantidade bonificada máxima > 0';
  }
  if (new Set(faixas.map((tier) => tier.qtd_venda_minima)).size < faixas.length) {
    return 'Faixas com quantidades vendidas repetidas';
  }
  for (const { itens } of faixas) {
    if (itens.length === 0) return 'Cada faixa precisa de pelo menos 1 produto bonificável';
    if (itens.some((item) => item.preco_unitario < 0)) return 'Preço unitário inválido';
  }
  return null;
}
