import { priceTag, shopCents } from './markup';

/** Brazil's clock; promotions of a shop begin and end with the day there, wherever the device is. */
const OFFSET = '-03:00';
const OFFSET_MS = 3 * 3_600_000;

export const startOfDay = (day: string) => `${day}T00:00:00${OFFSET}`;
/** "Até 10/05" holds until the 10th is over. */
export const endOfDay = (day: string) => `${day}T23:59:59.999${OFFSET}`;
export const dayOf = (moment: string) =>
  new Date(Date.parse(moment) - OFFSET_MS).toISOString().slice(0, 'YYYY-MM-DD'.length);

type Running = { ativo: boolean; data_inicio: string | null; data_fim: string | null };

export const isOver = ({ data_fim }: Pick<Running, 'data_fim'>, now = new Date()) =>
  data_fim !== null && Date.parse(data_fim) < now.getTime();

const hasBegun = ({ data_inicio }: Pick<Running, 'data_inicio'>, now: Date) =>
  data_inicio !== null && Date.parse(data_inicio) <= now.getTime();

/** Switched on, begun and not over. */
export const isRunning = (promotion: Running, now = new Date()) =>
  promotion.ativo && hasBegun(promotion, now) && !isOver(promotion, now);

type Uses = { limite_uso: number | null; usos_realizados: number };

/** No limit and a limit of 0 are the same. */
export const isUsedUp = ({ limite_uso, usos_realizados }: Uses) =>
  !!limite_uso && usos_realizados >= limite_uso;

/** Why a coupon does not count for an order of this amount; null where it does. */
export function couponRefusal(
  coupon: (Running & Uses & { valor_minimo_pedido: number }) | null,
  subtotal: number,
  now = new Date(),
): string | null {
  if (!coupon?.ativo) return 'Cupom não encontrado';
  if (isOver(coupon, now)) return 'Cupom expirado';
  if (!hasBegun(coupon, now)) return 'Cupom ainda não está ativo';
  if (isUsedUp(coupon)) return 'Cupom esgotado';
  const least = coupon.valor_minimo_pedido;
  return subtotal < least ? `Pedido mínimo: ${priceTag(least)}` : null;
}

export type Campaign = {
  tipo: string;
  desconto_percentual: number;
  categoria_filtro: string | null;
  produto_ids: readonly string[] | null;
};

/** In percent, of the first running campaign that means this product; they come in the order of their display. */
export const lojaCampaignDiscount = (
  campaigns: readonly Campaign[],
  productId: string,
  category: string | null,
): number =>
  campaigns.find(
    ({ tipo, desconto_percentual, categoria_filtro, produto_ids }) =>
      desconto_percentual > 0 &&
      (tipo === 'desconto_categoria'
        ? !!categoria_filtro && categoria_filtro === category
        : tipo === 'desconto_produto' && !!produto_ids?.includes(productId)),
  )?.desconto_percentual ?? 0;

export const discountedPrice = (price: number, percent: number) =>
  percent > 0 ? Math.max(0, shopCents(price * (1 - percent / 100))) : price;

/** In whole percent; 0 where the kit is no bargain. */
export const comboSaving = ({
  preco_combo,
  preco_original,
}: {
  preco_combo: number;
  preco_original: number;
}) => (preco_original > preco_combo ? Math.round((1 - preco_combo / preco_original) * 100) : 0);
