/*
 * Gives the components below it the signed-in person's cart and the ways to change it. The items
 * live in the cart store, not in React state: an edit goes to the store, which notifies its
 * listeners, and the new cart comes back through the subscription.
 */
import { createContext, type ReactNode, useContext, useMemo, useSyncExternalStore } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import {
  type B2BCartItem,
  cartItemCount,
  cartTotal,
  type NewB2BCartItem,
  withItemAdded,
  withoutProduct,
  withQuantity,
} from '../rules/cart';
import { type Cart, changeCart, listenToCarts, readCart } from './cartStore';

export type B2BCartContextValue = Cart & {
  addItem: (item: NewB2BCartItem) => void;
  removeItem: (produtoId: string) => void;
  updateQuantity: (produtoId: string, quantidade: number) => void;
  clearCart: () => void;
  getTotal: () => number;
  getItemCount: () => number;
};

const B2BCartContext = createContext<B2BCartContextValue | null>(null);

export function B2BCartProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id;
  // The snapshot must be the same object until the cart changes, or React would render without
  // end; readCart ensures this by keeping each cart in memory.
  const cart = useSyncExternalStore(listenToCarts, () => readCart(userId));
  const value = useMemo<B2BCartContextValue>(() => {
    // An edit works on the items that the store holds at that moment, not on those of this render,
    // so two additions in a row both count. The two getters below, in contrast, answer for the
    // rendered cart.
    const change = (edit: (items: readonly B2BCartItem[]) => readonly B2BCartItem[]) =>
      changeCart(userId, edit);
    return {
      ...cart,
      addItem: (item) => change((items) => withItemAdded(items, item)),
      removeItem: (produtoId) => change((items) => withoutProduct(items, produtoId)),
      updateQuantity: (produtoId, quantidade) =>
        change((items) => withQuantity(items, produtoId, quantidade)),
      clearCart: () => change(() => []),
      getTotal: () => cartTotal(cart.items),
      getItemCount: () => cartItemCount(cart.items),
    };
  }, [userId, cart]);

  return <B2BCartContext value={value}>{children}</B2BCartContext>;
}

export function useB2BCart(): B2BCartContextValue {
  const cart = useContext(B2BCartContext);
  if (!cart) throw new Error('useB2BCart must be used within a B2BCartProvider');
  return cart;
}
