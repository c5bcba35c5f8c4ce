/** The prices of a shop. The office, the owner's screens and the storefront all take them from here. */

export const markupRuleKinds = {
  geral: 'Geral (todos os produtos)',
  categoria: 'Por Categoria',
  grupo: 'Por Grupo/Marca',
  faixa_preco: 'Por Faixa de Preço',
} as const;

export type MarkupRule = {
  tipo_filtro: string;
  categoria_nome: string | null;
  categoria_id: string | null;
  grupo_id: string | null;
  preco_min: number | null;
  preco_max: number | null;
  markup_percentual: number;
};

/** One thing that a shop sells, as far as its price depends on it: the company's own goods, or another supplier's. */
export type PricedGood =
  | {
      tipo: 'interno';
      preco_venda: number | null;
      preco_base_distribuidor: number | null;
      preco_base: number | null;
      categoria: string | null;
      grupo_id: string | null;
    }
  | { tipo: 'externo'; preco_venda: number | null; preco_custo: number | null; categoria_id: string | null };

/** To the nearest cent of the number as the machine holds it: 1.15 and 30 % are 1.49. */
export const shopCents = (value: number) => Number(value.toFixed(2));

/** "R$12.50", as the shop's short texts have it. */
export const priceTag = (value: number) => `R$${value.toFixed(2)}`;

/** What the price is reckoned from; null where there is nothing to start with. */
export const markupBasePrice = (good: PricedGood): number | null =>
  (good.tipo === 'interno'
    ? good.preco_base_distribuidor || good.preco_base || good.preco_venda
    : good.preco_custo || good.preco_venda) || null;

function covers(rule: MarkupRule, good: PricedGood, base: number): boolean {
  const isOwn = good.tipo === 'interno';
  switch (rule.tipo_filtro) {
    case 'geral':
      return true;
    case 'categoria':
      return isOwn
        ? !!rule.categoria_nome && rule.categoria_nome === good.categoria
        : !!rule.categoria_id && rule.categoria_id === good.categoria_id;
    case 'grupo':
      return isOwn && !!rule.grupo_id && rule.grupo_id === good.grupo_id;
    case 'faixa_preco':
      return base >= (rule.preco_min ?? 0) && base <= (rule.preco_max ?? Number.POSITIVE_INFINITY);
    default:
      return false;
  }
}

/** The rule that prices it. They come switched on and in their order, the weightiest first. */
export function findMarkupRule<Rule extends MarkupRule>(
  rules: readonly Rule[],
  good: PricedGood,
): Rule | null {
  const base = markupBasePrice(good);
  return base === null ? null : (rules.find((rule) => covers(rule, good, base)) ?? null);
}

export const markupPrice = (base: number, { markup_percentual }: Pick<MarkupRule, 'markup_percentual'>) =>
  shopCents(base * (1 + markup_percentual / 100));

/** What shoppers pay, campaigns aside; null for what has no price yet. */
export function shopPrice(rules: readonly MarkupRule[], good: PricedGood): number | null {
  const rule = findMarkupRule(rules, good);
  return rule ? markupPrice(markupBasePrice(good)!, rule) : good.preco_venda;
}

/** What a rule covers, in words. */
export function markupRuleScopeLabel(
  rule: MarkupRule,
  groups: readonly { id: string; nome: string }[] = [],
): string {
  switch (rule.tipo_filtro) {
    case 'geral':
      return 'Todos os produtos';
    case 'categoria':
      return rule.categoria_nome || 'Categoria externa';
    case 'grupo':
      return groups.find(({ id }) => id === rule.grupo_id)?.nome ?? 'Grupo';
    case 'faixa_preco':
      return `${rule.preco_min ? priceTag(rule.preco_min) : '0'} – ${rule.preco_max ? priceTag(rule.preco_max) : '∞'}`;
    default:
      return '';
  }
}

export const activeInOrder = <Rule extends { ativo: boolean; prioridade: number }>(rules: readonly Rule[]) =>
  rules.filter(({ ativo }) => ativo).sort((one, other) => other.prioridade - one.prioridade);
