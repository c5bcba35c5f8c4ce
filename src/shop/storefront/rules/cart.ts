import type { Campaign } from '../../rules/promotions';
import { type CartLine, type Kit, priceLine } from '../../rules/storeOrder';

export type LojaProduct = {
  id: string;
  vitrine_id: string;
  tipo: string;
  nome: string;
  descricao: string;
  preco: number;
  estoque: number;
  imagem_url: string | null;
  categoria: string | null;
  destaque: boolean;
  /** The kit that it was put into the cart with. */
  combo_id?: string | null;
};
export type LojaCartItem = { produto: LojaProduct; quantidade: number };
type Cart = readonly LojaCartItem[];

/** Units of a kit stand in a line of their own: they have another price than the same product alone. */
export const lineKey = ({ id, combo_id }: Pick<LojaProduct, 'id' | 'combo_id'>) => `${id} ${combo_id ?? ''}`;

/** What lies on the device may come from anywhere. */
export function readCart(stored: string | null): LojaCartItem[] {
  try {
    const cart: unknown = JSON.parse(stored ?? '[]');
    if (!Array.isArray(cart)) return [];
    return cart.filter(
      (line) =>
        typeof line?.produto?.id === 'string' && Number.isInteger(line.quantidade) && line.quantidade > 0,
    );
  } catch {
    return [];
  }
}

export function addToCart(cart: Cart, produto: LojaProduct, quantidade: number): LojaCartItem[] {
  const key = lineKey(produto);
  // Stock may be half a kilo more; only whole units are sold.
  const capped = (units: number) => ({ produto, quantidade: Math.min(units, Math.floor(produto.estoque)) });
  return cart.some((line) => lineKey(line.produto) === key)
    ? cart.map((line) => (lineKey(line.produto) === key ? capped(line.quantidade + quantidade) : line))
    : [...cart, capped(quantidade)];
}

export type Ordered = readonly { id: string; quantidade: number }[];

/** What is left after an order that held so much of each product, in a kit or alone. */
export function withoutOrdered(cart: Cart, ordered: Ordered): LojaCartItem[] {
  const left = new Map(ordered.map(({ id, quantidade }) => [id, quantidade]));
  return cart.flatMap(({ produto, quantidade }) => {
    const taken = Math.min(quantidade, left.get(produto.id) ?? 0);
    left.set(produto.id, (left.get(produto.id) ?? 0) - taken);
    return quantidade > taken ? [{ produto, quantidade: quantidade - taken }] : [];
  });
}

/** The cart at today's prices. What the shop has no longer, or not as much of, is in it with what there is. */
export function priceCart(
  cart: Cart,
  goods: readonly LojaProduct[],
  kits: readonly Kit[],
  campaigns: readonly Campaign[],
) {
  const byId = new Map(goods.map((good) => [good.id, good]));
  const left = new Map(goods.map((good) => [good.id, Math.floor(good.estoque)]));
  const held = cart.map(({ produto, quantidade }) => {
    const available = left.get(produto.id) ?? 0;
    const units = Math.min(quantidade, available);
    left.set(produto.id, available - units);
    return { produto: { ...produto, ...byId.get(produto.id) }, wanted: quantidade, quantidade: units };
  });
  const lines: CartLine[] = held
    .filter(({ quantidade }) => quantidade > 0)
    .map(({ produto, quantidade }) => ({ id: produto.id, combo_id: produto.combo_id ?? null, quantidade }));
  const priced = held.map((line) => {
    const own = { id: line.produto.id, combo_id: line.produto.combo_id ?? null, quantidade: line.quantidade };
    return { ...line, parts: priceLine(own, line.produto, lines, kits, campaigns) };
  });
  return { priced, lines };
}
