/*
 * Prices a cart for one customer and prepares what an order carries besides its lines. `priceCart`
 * sets each item against today's product, adds up what can still be sold and takes combo and
 * volume discounts off that sum. The discounts lower the total but leave the lines untouched,
 * which is why `orderNotes` writes them out as text. The cart page shows the same `PricedCart`
 * that is later sent.
 */
import {
  type AppliedCombo,
  calculateB2BComboDiscount,
  calculateB2BVolumeDiscount,
  lineValue,
  type PortalOffers,
} from '@/catalog/discounts/rules/portalDiscounts';
import { missingPortalTerms } from '@/customers/rules/portalTerms';
import { addDays, todayKey } from '@/shared/dates';
import { formatMoney, roundToCents } from '@/shared/money';
import { countOf } from '@/shared/text';
import type { B2BCartItem } from './cart';
import type { PortalProduct } from './product';

/**
 * `sendB2BOrder` copies the price table and both payment ids into the order as they stand here,
 * null included.
 */
export type B2BCliente = {
  id: string;
  razao_social: string;
  nome_fantasia: string | null;
  codigo: string | null;
  tabela_preco_id: string | null;
  condicao_pagamento_id: string | null;
  forma_pagamento_id: string | null;
};

/** All that the cart is priced with, as it holds today. */
export type CartMarket = PortalOffers & {
  cliente: B2BCliente | null;
  products: ReadonlyMap<string, PortalProduct>;
};

export type CartLine = B2BCartItem & {
  /**
   * Price times quantity before discounts, and 0 for a line that is gone.
   */
  valor: number;
  /** No longer sold in the portal. */
  isGone: boolean;
  /** What it cost when it was put in, where that has changed. */
  precoAnterior: number | null;
};

export type AppliedPolicy = { itemName: string; politicaNome: string; discount: number; percentual: number };

/**
 * `lines` keeps the gone items too, in the cart's order, while the sums and the discounts leave
 * them out.
 */
export type PricedCart = {
  lines: CartLine[];
  subtotal: number;
  discount: number;
  total: number;
  appliedCombos: AppliedCombo[];
  appliedPolicies: AppliedPolicy[];
};

function pricedLine(item: B2BCartItem, product: PortalProduct | undefined): CartLine {
  // The line stays, with the name and price it was stored with, so that the customer can see what
  // is missing. A price of 0 is still a price; only null counts as gone.
  if (!product || product.preco === null) return { ...item, valor: 0, isGone: true, precoAnterior: null };
  // An item put in at 10 that costs 12 today is charged at 12 and carries 10 as `precoAnterior`.
  const precoUnitario = product.preco;
  return {
    ...item,
    produtoNome: product.nome,
    produtoCodigo: product.codigo,
    imagemUrl: product.imagemUrl,
    unidade: product.unidade,
    precoUnitario,
    valor: lineValue({ precoUnitario, quantidade: item.quantidade }),
    isGone: false,
    precoAnterior: item.precoUnitario === precoUnitario ? null : item.precoUnitario,
  };
}

/** `private.portal_total` in the backend asks the same. */
export function priceCart(items: readonly B2BCartItem[], market: CartMarket): PricedCart {
  const { cliente, products, combos, policies } = market;
  const lines = items.map((item) => pricedLine(item, products.get(item.produtoId)));
  // Gone lines must not reach the discounts: their units would count although nobody can buy them.
  const sold = lines.filter(({ isGone }) => !isGone);
  const subtotal = roundToCents(sold.reduce((sum, { valor }) => sum + valor, 0));
  const { totalDiscount, appliedCombos } = calculateB2BComboDiscount(sold, combos);
  const appliedPolicies = sold.flatMap((line): AppliedPolicy[] => {
    const { produtoId, quantidade, precoUnitario, produtoNome } = line;
    const grupoId = products.get(produtoId)?.grupoId ?? null;
    // Reckoned on the full price, not on what a combo has left of it, so both kinds of discount
    // can fall on one line.
    const { discount, politicaNome, percentual } = calculateB2BVolumeDiscount(
      produtoId,
      grupoId,
      cliente?.id ?? null,
      quantidade,
      precoUnitario,
      policies,
    );
    return discount > 0 && politicaNome !== null
      ? [{ itemName: produtoNome, politicaNome, discount, percentual }]
      : [];
  });
  // The sum starts from the combo discount: 3.50 for combos and policies of 2.50 and 1.00 make
  // 7.00.
  const discount = roundToCents(
    appliedPolicies.reduce((sum, policy) => sum + policy.discount, totalDiscount),
  );
  // Discounts larger than the subtotal end at 0: 10 less 12 is no negative total, though
  // `discount` still says 12.
  const total = roundToCents(Math.max(0, subtotal - discount));
  return { lines, subtotal, discount, total, appliedCombos, appliedPolicies };
}

/** What the customer typed, with the discounts that the order's lines don't show. */
export function orderNotes(
  typed: string,
  { appliedCombos, appliedPolicies }: Pick<PricedCart, 'appliedCombos' | 'appliedPolicies'>,
): string {
  const combos = appliedCombos.map(({ comboNome, discount }) => `${comboNome} (-${formatMoney(discount)})`);
  const policies = appliedPolicies.map(
    ({ itemName, politicaNome, percentual, discount }) =>
      `${itemName} - ${politicaNome} ${percentual}% (-${formatMoney(discount)})`,
  );
  const block = [
    combos.length > 0 && `Combos: ${combos.join(', ')}`,
    policies.length > 0 && `Descontos por volume: ${policies.join(', ')}`,
  ].filter(Boolean);
  // Without discounts the text is returned unchanged, and an empty one is then sent as null. With
  // discounts and nothing typed, it begins with the two line breaks.
  return block.length > 0 ? `${typed}\n\nDescontos aplicados:\n${block.join('\n')}` : typed;
}

/** Without a lead time of the company's own it is the next day. */
export const deliveryDay = (leadDays: number | null | undefined, today = todayKey()) =>
  addDays(today, leadDays || 1);

/**
 * A customer who is null counts as not registered, the same as one whose terms are incomplete.
 */
export const isRegistered = (cliente: B2BCliente | null) =>
  cliente !== null && missingPortalTerms(cliente).length === 0;

export const cartSubtitle = (units: number) =>
  units === 0 ? 'Nenhum item' : `${countOf(units, 'item', 'items')} no carrinho`;
