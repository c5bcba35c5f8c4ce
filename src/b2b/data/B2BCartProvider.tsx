import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { parseJsonLeniently } from '@/shared/json';
import { deviceText } from '@/shared/textStorage';
import {
  type B2BCartItem,
  cartItemCount,
  cartTotal,
  type NewB2BCartItem,
  withItemAdded,
  withoutProduct,
  withQuantity,
} from '../rules/cart';

export type B2BCartContextValue = {
  items: B2BCartItem[];
  addItem: (item: NewB2BCartItem) => void;
  removeItem: (produtoId: string) => void;
  updateQuantity: (produtoId: string, quantidade: number) => void;
  clearCart: () => void;
  getTotal: () => number;
  getItemCount: () => number;
};

const CART_KEY = 'b2b-cart';

const B2BCartContext = createContext<B2BCartContextValue | null>(null);

function storedCart(): B2BCartItem[] {
  const stored = parseJsonLeniently<unknown>(deviceText.read(CART_KEY));
  return Array.isArray(stored) ? stored : [];
}

export function B2BCartProvider({ children }: { children: ReactNode }) {
  const [items, setItems] = useState(storedCart);

  useEffect(() => {
    deviceText.write(CART_KEY, JSON.stringify(items));
  }, [items]);

  const cart = useMemo<B2BCartContextValue>(
    () => ({
      items,
      addItem: (item) => setItems((lines) => withItemAdded(lines, item)),
      removeItem: (produtoId) => setItems((lines) => withoutProduct(lines, produtoId)),
      updateQuantity: (produtoId, quantidade) =>
        setItems((lines) => withQuantity(lines, produtoId, quantidade)),
      clearCart: () => setItems([]),
      getTotal: () => cartTotal(items),
      getItemCount: () => cartItemCount(items),
    }),
    [items],
  );

  return <B2BCartContext value={cart}>{children}</B2BCartContext>;
}

export function useB2BCart(): B2BCartContextValue {
  const cart = useContext(B2BCartContext);
  if (!cart) throw new Error('useB2BCart must be used within a B2BCartProvider');
  return cart;
}
