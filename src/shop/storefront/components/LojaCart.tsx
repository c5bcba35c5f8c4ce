/*
 * Keeps the shopper's cart in state, in a ref and in device storage, and hands it to the screens
 * through a context. Each edit starts from the ref, is written to storage and then goes to the
 * state, so several edits in one event build on one another. A storage event brings in what
 * another tab has written. The provider also asks after an order whose answer was lost, and takes
 * its goods out of the cart if it did arrive.
 */
import { createContext, type ReactNode, use, useEffect, useRef, useState } from 'react';
import { notice } from '@/shared/notices';
import { deviceText } from '@/shared/textStorage';
import { storedCustomer } from '../data/account';
import { settleOrder, unansweredOrder, useArrivedOrder } from '../data/sending';
import {
  addToCart,
  type LojaCartItem,
  type LojaProduct,
  lineKey,
  type Ordered,
  readCart,
  withoutOrdered,
} from '../rules/cart';

const KEY = 'loja-cart';
const keep = (cart: readonly LojaCartItem[]) => deviceText.write(KEY, JSON.stringify(cart));

function useLojaCart() {
  const [items, setItems] = useState(() => readCart(deviceText.read(KEY)));
  const latest = useRef(items);

  useEffect(() => {
    keep(latest.current);
    // Another tab has changed it: an order sent there must not be sent here, too.
    const follow = ({ key, newValue }: StorageEvent) => {
      // A null key means that the whole storage was cleared. Browsers send this event to the other
      // tabs only, so taking it over does not set off a further write here.
      if (key !== null && key !== KEY) return;
      latest.current = readCart(newValue);
      setItems(latest.current);
    };
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, []);

  // Made once by the state initialiser, so the functions stay the same across renders; the effect
  // that depends on removeOrdered would otherwise run after each one.
  const [deeds] = useState(() => {
    // Kept at once: the page that follows reads it before this one has drawn again.
    const change = (edit: (cart: LojaCartItem[]) => LojaCartItem[]) => {
      latest.current = edit(latest.current);
      keep(latest.current);
      setItems(latest.current);
    };
    // Setting a quantity of 0 gives 1 and 2.7 gives 2, so taking a line out needs removeItem.
    return {
      addItem: (produto: LojaProduct, quantidade = 1) =>
        change((cart) => addToCart(cart, produto, quantidade)),
      removeItem: (key: string) => change((cart) => cart.filter(({ produto }) => lineKey(produto) !== key)),
      updateQuantidade: (key: string, quantidade: number) =>
        change((cart) =>
          cart.map((line) =>
            lineKey(line.produto) === key
              ? { ...line, quantidade: Math.max(1, Math.floor(quantidade)) }
              : line,
          ),
        ),
      /** Another shop's goods stay for a visit there. */
      clearCart: (storeId: string) =>
        change((cart) => cart.filter(({ produto }) => produto.vitrine_id !== storeId)),
      removeOrdered: (ordered: Ordered) => change((cart) => withoutOrdered(cart, ordered)),
    };
  });
  return { items, ...deeds };
}

/** An order whose answer was lost has left the cart as it was: the same goods must not be ordered twice. */
function useEmptiedByArrival({ removeOrdered }: Pick<ReturnType<typeof useLojaCart>, 'removeOrdered'>) {
  const [customerId] = useState(() => storedCustomer()?.id ?? '');
  const [orderId] = useState(() => unansweredOrder(customerId));
  const { data: ordered } = useArrivedOrder(orderId);
  useEffect(() => {
    // settleOrder clears the stored id and returns true only while it still matches, so a repeated
    // run neither takes goods out again nor repeats the notice.
    if (!orderId || !ordered || !settleOrder(customerId, orderId)) return;
    removeOrdered(ordered);
    notice.success('Seu último pedido já tinha chegado à loja', {
      description: 'O que estava nele saiu do carrinho. Acompanhe em Meus Pedidos.',
    });
  }, [customerId, orderId, ordered, removeOrdered]);
}

const CartContext = createContext<ReturnType<typeof useLojaCart> | null>(null);

export function LojaCartProvider({ children }: { children: ReactNode }) {
  const cart = useLojaCart();
  useEmptiedByArrival(cart);
  return <CartContext value={cart}>{children}</CartContext>;
}

export function useLojaCartContext() {
  const cart = use(CartContext);
  if (!cart) throw new Error('useLojaCartContext must be used within LojaCartProvider');
  return cart;
}
