/*
 * Shows the cart at today's prices and sends it as an order. `B2BCartPage` waits for the company's
 * settings and the market, then hands both to `FilledCart`, which prices the items and builds the
 * order input. That input travels back up through `onPlace` to the mutation, which lives in the
 * outer component and so outlasts the filled cart once the items are gone. Success leads on to the
 * list of orders.
 */
import { Button, Textarea } from '@mantine/core';
import { IconArrowLeft, IconShoppingCart } from '@tabler/icons-react';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { ActionBar } from '@/kit/page/ActionBar';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { formatMoney } from '@/shared/money';
import { CartLines } from '../components/CartLines';
import { CartSummary } from '../components/CartSummary';
import { PortalPage } from '../components/PortalPage';
import { useB2BCart } from '../data/B2BCartProvider';
import { useClienteId } from '../data/cliente';
import { useCartMarket } from '../data/market';
import { type B2BOrderInput, useCreateB2BOrder } from '../data/orders';
import { type CartMarket, cartSubtitle, deliveryDay, isRegistered, priceCart } from '../rules/order';
import styles from './B2BCartPage.module.css';

export function B2BCartPage() {
  const { items, getItemCount } = useB2BCart();
  // Asked for by the products in the cart, so a change of items can change the question and bring
  // placeholder data for a while.
  const market = useCartMarket(
    useClienteId(),
    items.map(({ produtoId }) => produtoId),
  );
  const company = useEmpresaConfig();
  const order = useCreateB2BOrder();
  const navigate = useNavigate();
  // Only the change of page hangs on this callback. Emptying the cart is part of the write itself
  // and doesn't depend on this page still being there.
  const place = (input: B2BOrderInput) =>
    order.mutate(input, { onSuccess: () => void navigate('/b2b/pedidos') });

  // The cart is empty before the page is left.
  if (items.length === 0 && (order.isPending || order.isSuccess)) return <PageSpinner fullScreen />;
  // An empty cart needs neither settings nor market, so its message comes before both queries.
  // Otherwise the settings are waited for first, since the delivery day depends on them.
  return (
    <PortalPage back="/b2b" title="Carrinho de Compras" subtitle={cartSubtitle(getItemCount())}>
      {items.length === 0 ? (
        <MessageCard
          icon={IconShoppingCart}
          title="Seu carrinho está vazio"
          text="Adicione produtos para continuar"
          actions={
            <Button component={Link} to="/b2b">
              Explorar Produtos
            </Button>
          }
        />
      ) : (
        <QueryState query={company}>
          {(settings) => (
            <QueryState query={market}>
              {(found) => (
                <FilledCart
                  market={found}
                  isCurrent={!market.isPlaceholderData}
                  leadDays={settings?.prazo_minimo_entrega}
                  isSending={order.isPending}
                  onPlace={place}
                />
              )}
            </QueryState>
          )}
        </QueryState>
      )}
    </PortalPage>
  );
}

/**
 * `isCurrent` is false while the market is placeholder data. `leadDays` may be missing, in which
 * case `deliveryDay` takes the next day.
 */
type Props = {
  market: CartMarket;
  isCurrent: boolean;
  leadDays: number | null | undefined;
  isSending: boolean;
  onPlace: (input: B2BOrderInput) => void;
};

function FilledCart({ market, isCurrent, leadDays, isSending, onPlace }: Props) {
  const { items } = useB2BCart();
  // Kept only as long as this component is mounted: what was typed is lost when the page is left
  // or the cart runs empty.
  const [notes, setNotes] = useState('');
  const { cliente } = market;
  // Priced anew on each render from the items and the market. The result is both shown and sent,
  // so the order carries the total that the customer saw.
  const cart = priceCart(items, market);
  const isComplete = isRegistered(cliente);
  // Three things hold an order back: incomplete terms, prices that are still placeholders, and a
  // single line that is no longer sold. A gone line has to be removed first; it isn't left out
  // silently.
  const isOrderable = isComplete && isCurrent && cart.lines.every(({ isGone }) => !isGone);

  // While sending, the fieldset disables the form controls inside it, so the cart and notes can't
  // be edited there. The send button lies outside and has to check `isSending` itself, or a second
  // click could send again.
  return (
    <>
      <fieldset role="none" disabled={isSending} className={styles.columns}>
        <div className={styles.lines}>
          <CartLines lines={cart.lines} />
          <Button
            component={Link}
            to="/b2b"
            variant="subtle"
            leftSection={<IconArrowLeft size={18} aria-hidden />}
          >
            Continuar Comprando
          </Button>
        </div>
        <div className={styles.side}>
          <CartSummary cart={cart} deliveryDay={deliveryDay(leadDays)} isRegistered={isComplete} />
          <Textarea
            label="Observações"
            placeholder="Adicione observações ao pedido..."
            rows={3}
            value={notes}
            onChange={(event) => setNotes(event.currentTarget.value)}
          />
        </div>
      </fieldset>
      <ActionBar
        summary={
          <>
            <span className={parts.quiet}>Total</span>{' '}
            <b className={styles.total}>{formatMoney(cart.total)}</b>
          </>
        }
      >
        <Button
          disabled={!isOrderable || isSending}
          onClick={() => cliente && onPlace({ cliente, cart, observacoes: notes, prazoMinimo: leadDays })}
        >
          {isSending ? 'Processando...' : 'Finalizar Pedido'}
        </Button>
      </ActionBar>
    </>
  );
}
