/*
 * Prices cart lines and then adds up the order. priceLine splits a line into units that complete a
 * kit and units beyond it, and takes the campaign discount off each part's unit price.
 * orderAmounts takes priced parts, the delivery fee and a coupon, and rounds the sums rather than
 * the parts.
 */
import { type Campaign, discountedPrice, lojaCampaignDiscount } from './promotions';

/** What a cart costs, as the server reckons it too before it takes the order. */

type Good = { id: string; preco: number; categoria: string | null };
export type Kit = {
  id: string;
  itens: readonly { id: string; quantidade: number; preco: number }[];
};
/**
 * combo_id ties a line to a kit; with null its units are priced on their own.
 */
export type CartLine = { id: string; combo_id: string | null; quantidade: number };

/** Shares of a kit are no whole cents; their sum is. */
const exactCents = (value: number) => Math.round(Number((value * 100).toFixed(6))) / 100;

/**
 * The scarcest item decides. For a kit of 2 A and 1 B, a cart with 5 A and 1 B gives min(2, 1) = 1
 * kit, so 2 A get the kit price and 3 their own.
 */
const wholeKits = (kit: Kit, lines: readonly CartLine[]) =>
  Math.min(
    ...kit.itens.map(({ id, quantidade }) => {
      // Both ids must match, since the same product may also lie in the cart outside this kit.
      const line = lines.find((each) => each.combo_id === kit.id && each.id === id);
      return Math.floor((line?.quantidade ?? 0) / quantidade);
    }),
  );

/** The units that complete a kit have its price, those beyond it their own: a line may hold both. */
export function priceLine(
  line: CartLine,
  good: Good,
  lines: readonly CartLine[],
  kits: readonly Kit[],
  campaigns: readonly Campaign[],
) {
  const kit = kits.find(({ id }) => id === line.combo_id);
  const share = kit?.itens.find(({ id }) => id === line.id);
  const inKit = kit && share ? wholeKits(kit, lines) * share.quantidade : 0;
  // Kit units come in with a null category, so a category campaign cannot lower them, but one that
  // names the product still does.
  const priced = (quantidade: number, precoOriginal: number, categoria: string | null) => {
    const desconto = lojaCampaignDiscount(campaigns, line.id, categoria);
    return { quantidade, desconto, precoOriginal, preco: discountedPrice(precoOriginal, desconto) };
  };
  return [
    ...(share && inKit > 0 ? [{ ...priced(inKit, share.preco, null), isInKit: true }] : []),
    ...(line.quantidade > inKit
      ? [{ ...priced(line.quantidade - inKit, good.preco, good.categoria), isInKit: false }]
      : []),
  ];
}

type Coupon = { tipo_desconto: string; valor_desconto: number };

export function orderAmounts(
  lines: readonly { preco: number; quantidade: number }[],
  fee: number,
  coupon: Coupon | null,
) {
  // Unrounded shares meet here: three units at 3.333333 make 9.999999, which becomes 10.00.
  const subtotal = exactCents(lines.reduce((sum, { preco, quantidade }) => sum + preco * quantidade, 0));
  const isFreeDelivery = coupon?.tipo_desconto === 'frete_gratis';
  // Free delivery reports the fee as the discount but charges a fee of 0, so it must not be
  // subtracted again: goods of 50 and a fee of 8 give discount 8, fee 0, total 50.
  const discount = isFreeDelivery ? fee : couponDiscount(coupon, subtotal);
  const charged = isFreeDelivery ? 0 : fee;
  return {
    subtotal,
    discount,
    fee: charged,
    total: exactCents(subtotal + charged - (isFreeDelivery ? 0 : discount)),
  };
}

/**
 * A fixed coupon stops at the subtotal and so never eats into the fee: 60 off goods of 50 takes
 * 50. No coupon, or another kind, gives 0.
 */
function couponDiscount(coupon: Coupon | null, subtotal: number) {
  if (coupon?.tipo_desconto === 'percentual') return exactCents((subtotal * coupon.valor_desconto) / 100);
  return coupon?.tipo_desconto === 'valor_fixo' ? Math.min(coupon.valor_desconto, subtotal) : 0;
}
