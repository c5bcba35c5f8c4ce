import { newId } from '@/shared/ids';
import { parseJsonLeniently } from '@/shared/json';
import { createListeners } from '@/shared/listeners';
import { deviceText } from '@/shared/textStorage';
import { type B2BCartItem, cartOf, withoutOrdered } from '../rules/cart';

/** Each person has a cart of his own, which waits for him on this device. */
const cartKey = (userId: string) => `b2b-cart:${userId}`;
const orderKey = (userId: string) => `b2b-cart-order:${userId}`;

export type Cart = {
  items: readonly B2BCartItem[];
  /** An order that may hold these items already: it was sent, and no answer came. */
  unanswered: string | null;
};

const NO_CART: Cart = { items: [], unanswered: null };
/** Also where the device refuses to keep anything. */
const carts = new Map<string, Cart>();
const listeners = createListeners<void>();

export function readCart(userId: string | undefined): Cart {
  if (!userId) return NO_CART;
  const known = carts.get(userId);
  if (known) return known;
  const cart = {
    items: cartOf(parseJsonLeniently(deviceText.read(cartKey(userId)))),
    unanswered: deviceText.read(orderKey(userId)),
  };
  carts.set(userId, cart);
  return cart;
}

function replaceCart(userId: string, cart: Cart) {
  carts.set(userId, cart);
  listeners.notify();
}

export function changeCart(
  userId: string | undefined,
  change: (items: readonly B2BCartItem[]) => readonly B2BCartItem[],
) {
  if (!userId) return;
  const items = change(readCart(userId).items);
  deviceText.write(cartKey(userId), JSON.stringify(items));
  replaceCart(userId, { ...readCart(userId), items });
}

/** The order is there: its items leave the cart, and the next one is another. */
export function settleOrder(userId: string, ordered: Parameters<typeof withoutOrdered>[1]) {
  deviceText.remove(orderKey(userId));
  replaceCart(userId, { ...readCart(userId), unanswered: null });
  changeCart(userId, (items) => withoutOrdered(items, ordered));
}

/**
 * The id under which the cart is sent: the same until an order is known to be there, also where the cart changes
 * meanwhile, so that a lost answer never makes two.
 */
export function orderIdOfCart(userId: string): string {
  const id = deviceText.read(orderKey(userId)) ?? readCart(userId).unanswered ?? newId();
  deviceText.write(orderKey(userId), id);
  return id;
}

export const markUnanswered = (userId: string, orderId: string) =>
  replaceCart(userId, { ...readCart(userId), unanswered: orderId });

export function listenToCarts(listener: () => void) {
  const removeListener = listeners.add(listener);
  // Another window of the app has changed the cart.
  const reread = ({ key }: StorageEvent) => {
    if (key !== null && !key.startsWith(cartKey(''))) return;
    carts.clear();
    listener();
  };
  window.addEventListener('storage', reread);
  return () => {
    removeListener();
    window.removeEventListener('storage', reread);
  };
}
