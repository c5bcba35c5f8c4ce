import { type Campaign, discountedPrice, lojaCampaignDiscount } from './promotions';

/** What a cart costs, as the server reckons it too before it takes the order. */

type Good = { id: string; preco: number; categoria: string | null };
export type Kit = {
  id: string;
  itens: readonly { id: string; quantidade: number; preco: number }[];
};
export type CartLine = { id: string; combo_id: string | null; quantidade: number };

/** Shares of a kit are no whole cents; their sum is. */
const exactCents = (value: number) => Math.round(Number((value * 100).toFixed(6))) / 100;

const holdsWhole = (kit: Kit, lines: readonly CartLine[]) => {
  const times = kit.itens.map(
    ({ id, quantidade }) =>
      (lines.find((line) => line.combo_id === kit.id && line.id === id)?.quantidade ?? 0) / quantidade,
  );
  return times[0]! > 0 && Number.isInteger(times[0]) && times.every((each) => each === times[0]);
};

/** Units of a kit have its price while the whole kit is in the cart, and their own price otherwise. */
export function priceLine(
  line: CartLine,
  good: Good,
  lines: readonly CartLine[],
  kits: readonly Kit[],
  campaigns: readonly Campaign[],
) {
  const kit = line.combo_id ? kits.find(({ id }) => id === line.combo_id) : undefined;
  const share = kit && holdsWhole(kit, lines) ? kit.itens.find(({ id }) => id === line.id) : undefined;
  const desconto = lojaCampaignDiscount(campaigns, line.id, share ? null : good.categoria);
  const precoOriginal = (share ?? good).preco;
  return { desconto, precoOriginal, preco: discountedPrice(precoOriginal, desconto), isInKit: !!share };
}

type Coupon = { tipo_desconto: string; valor_desconto: number };

export function orderAmounts(
  lines: readonly { preco: number; quantidade: number }[],
  fee: number,
  coupon: Coupon | null,
) {
  const subtotal = exactCents(lines.reduce((sum, { preco, quantidade }) => sum + preco * quantidade, 0));
  const isFreeDelivery = coupon?.tipo_desconto === 'frete_gratis';
  const discount = isFreeDelivery ? fee : couponDiscount(coupon, subtotal);
  const charged = isFreeDelivery ? 0 : fee;
  return {
    subtotal,
    discount,
    fee: charged,
    total: exactCents(subtotal + charged - (isFreeDelivery ? 0 : discount)),
  };
}

function couponDiscount(coupon: Coupon | null, subtotal: number) {
  if (coupon?.tipo_desconto === 'percentual') return exactCents((subtotal * coupon.valor_desconto) / 100);
  return coupon?.tipo_desconto === 'valor_fixo' ? Math.min(coupon.valor_desconto, subtotal) : 0;
}
