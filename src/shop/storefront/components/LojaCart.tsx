import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { deviceText } from '@/shared/textStorage';
import { addToCart, type LojaCartItem, type LojaProduct, lineKey, readCart } from '../rules/cart';

const KEY = 'loja-cart';

function useLojaCart() {
  const [items, setItems] = useState<LojaCartItem[]>(() => readCart(deviceText.read(KEY)));
  useEffect(() => {
    deviceText.write(KEY, JSON.stringify(items));
  }, [items]);
  return {
    items,
    addItem: (produto: LojaProduct, quantidade = 1) =>
      setItems((cart) => addToCart(cart, produto, quantidade)),
    removeItem: (key: string) => setItems((cart) => cart.filter(({ produto }) => lineKey(produto) !== key)),
    updateQuantidade: (key: string, quantidade: number) =>
      setItems((cart) =>
        cart.map((line) =>
          lineKey(line.produto) === key ? { ...line, quantidade: Math.max(1, Math.floor(quantidade)) } : line,
        ),
      ),
    /** Another shop's goods stay for a visit there. */
    clearCart: (storeId: string) =>
      setItems((cart) => {
        const rest = cart.filter(({ produto }) => produto.vitrine_id !== storeId);
        // The page that follows reads it before this one has drawn again.
        deviceText.write(KEY, JSON.stringify(rest));
        return rest;
      }),
  };
}

const CartContext = createContext<ReturnType<typeof useLojaCart> | null>(null);

export const LojaCartProvider = ({ children }: { children: ReactNode }) => (
  <CartContext value={useLojaCart()}>{children}</CartContext>
);

export function useLojaCartContext() {
  const cart = use(CartContext);
  if (!cart) throw new Error('useLojaCartContext must be used within LojaCartProvider');
  return cart;
}
