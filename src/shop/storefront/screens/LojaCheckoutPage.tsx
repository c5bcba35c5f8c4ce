/*
 * Takes a shopper from a filled cart to a sent order. Without a customer of this store it shows
 * the account steps, otherwise the order form, which checks coupons with the shop and sends the
 * lines together with the total the shopper saw. The answer decides what follows: an order id
 * settles the cart and opens the order's page, while changed amounts reload the prices and leave
 * it to the shopper to send again.
 */
import { Anchor, Button, Radio, Stack, Textarea, TextInput } from '@mantine/core';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { Navigate, useNavigate } from 'react-router';
import { useWrite } from '@/backend/useWrite';
import { QueryState } from '@/kit/lists/QueryState';
import { formatMoney } from '@/shared/money';
import { notice, showTitledNotice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import { priceTag } from '../../rules/markup';
import { acceptedPayments } from '../../rules/orders';
import { orderAmounts } from '../../rules/storeOrder';
import { AccountSteps, CustomerData } from '../components/AccountSteps';
import { LojaCartProvider, useLojaCartContext } from '../components/LojaCart';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import styles from '../components/Storefront.module.css';
import { useKeptForm } from '../components/useKeptForm';
import { usePricedCart } from '../components/usePricedCart';
import { type LojaCliente, signOutLojaCliente, storedCustomer } from '../data/account';
import { callShop } from '../data/callShop';
import { type Coupon, type Sent, sendOrder, settleOrder } from '../data/sending';
import type { Store } from '../data/shopRows';

/**
 * A percentage of 10 reads "10% OFF". Every type other than free delivery and percentage is shown
 * as an amount of money.
 */
const couponBadge = ({ tipo_desconto, valor_desconto }: Coupon) =>
  tipo_desconto === 'frete_gratis'
    ? 'Frete Grátis'
    : tipo_desconto === 'percentual'
      ? `${valor_desconto}% OFF`
      : `${priceTag(valor_desconto)} OFF`;

function LojaCheckoutView({ store }: { store: Store }) {
  const [cliente, setCliente] = useState(storedCustomer);
  // Set once the shop has the order. Without it, clearing the cart would trigger the redirect
  // below and compete with the move to the order's page.
  const [isSent, setIsSent] = useState(false);
  const { own, totalItens } = usePricedCart(store);
  // Worked out while rendering, so a customer of another store never gets the order form, not even
  // in the render before the effect has signed them out.
  const isOfOtherStore = cliente !== null && cliente.vitrine_id !== store.id;
  // Clears both the stored customer and the state. The state change turns the flag false, so the
  // next run returns at once.
  useEffect(() => {
    if (!isOfOtherStore) return;
    signOutLojaCliente();
    setCliente(null);
  }, [isOfOtherStore]);

  // `replace` keeps this address out of the history; otherwise going back from the cart would lead
  // here and straight to the cart again.
  if (own.length === 0 && !isSent) return <Navigate to={`/loja/${store.slug}/carrinho`} replace />;
  return (
    <LojaLayout store={store} totalCarrinho={totalItens} narrow>
      {cliente && !isOfOtherStore ? (
        <OrderForm store={store} cliente={cliente} setCliente={setCliente} onSent={() => setIsSent(true)} />
      ) : (
        <AccountSteps storeId={store.id} onSignedIn={setCliente} />
      )}
    </LojaLayout>
  );
}

type FormProps = {
  store: Store;
  cliente: LojaCliente;
  setCliente: (cliente: LojaCliente | null) => void;
  onSent: () => void;
};

/**
 * Keeps the typed fields in `useKeptForm`, under a key with the customer's id so that two
 * customers do not share a draft. The applied coupon is separate state: it holds what the shop
 * granted, while `form.codigo` is only what was typed.
 */
function OrderForm({ store, cliente, setCliente, onSent }: FormProps) {
  // The store must accept at least one payment method, since the first one is used below without a
  // check.
  const payments = acceptedPayments(store);
  const { form, change, forget } = useKeptForm(`loja-pedido-${cliente.id}`, {
    endereco: cliente.endereco ?? '',
    forma_pagamento: payments[0]!.value as string,
    observacoes: '',
    codigo: '',
  });
  // A kept form may name a method that the store does not accept. It then falls back to the first
  // accepted one, and this value, not the form's, is both shown and sent.
  const pagamento = payments.find(({ value }) => value === form.forma_pagamento)?.value ?? payments[0]!.value;
  const [coupon, setCoupon] = useState<Coupon | null>(null);
  const [isEditing, setIsEditing] = useState(false);
  const { query } = usePricedCart(store);
  const { clearCart, removeOrdered } = useLojaCartContext();
  const navigate = useNavigate();
  const queryClient = useQueryClient();

  // Also used when the shop answers that the session is gone. The stored customer has to go along
  // with the state, or the next visit would start from it again.
  function signOut() {
    signOutLojaCliente();
    setCliente(null);
  }

  const apply = useWrite({
    // The subtotal comes in as an argument because it is known only further down, once the prices
    // have loaded.
    write: (subtotal: number) =>
      callShop<{ cupom?: Coupon; erro?: string }>('vitrine-orders', {
        action: 'coupon',
        vitrine_id: store.id,
        codigo: form.codigo,
        subtotal,
      }),
    // A refused coupon is a normal answer without `cupom`, so it arrives here and not as a
    // failure; its `erro` becomes the title when there is one.
    success: ({ cupom, erro }) =>
      cupom
        ? { title: 'Cupom aplicado!' }
        : { title: erro ?? 'Cupom não encontrado', variant: 'destructive' },
    failureTitle: 'Erro ao validar cupom',
    changes: [],
  });

  const send = useWrite({
    write: (pedido: object) => sendOrder(cliente.id, pedido),
    failureTitle: 'Erro ao enviar pedido',
    changes: [],
  });

  // Handles the shop's answer to a sent order. With `pedido_id` the order exists, even if it is an
  // earlier one, marked by `outro`; without it, the form stays and a notice tells why.
  async function onAnswer({ pedido_id, itens = [], outro, erro, sem_sessao, mudou }: Sent) {
    if (pedido_id) {
      forget();
      onSent();
      // The cart is touched only if `settleOrder` returns true. For an earlier order just its
      // `itens` are taken out: if it held 2 units and the cart now has 3, 1 stays for a later
      // order. Otherwise the cart of this store is cleared.
      if (settleOrder(cliente.id, pedido_id)) {
        if (outro) removeOrdered(itens);
        else clearCart(store.id);
      }
      if (outro) {
        notice.warning('Seu pedido anterior já tinha chegado à loja', {
          description: 'Ele vale como foi enviado. O que você acrescentou depois ficou no carrinho.',
        });
      } else notice.success('Pedido enviado com sucesso!');
      // Replaces the checkout in the history, so that going back does not return to a form already
      // sent.
      navigate(`/loja/${store.slug}/pedido/${pedido_id}`, { replace: true });
      return;
    }
    // Brings back the account steps. `forget` is not called on this path, so the draft is not
    // dropped by it.
    if (sem_sessao) signOut();
    // The shop may have changed what the coupon gives since it was applied.
    if (mudou) setCoupon(mudou.cupom);
    // Waits for the active queries to load again, so that the new total is on screen before the
    // notice asks the shopper to check it.
    if (mudou) await queryClient.invalidateQueries();
    showTitledNotice({
      title: mudou ? (mudou.cupom_recusado ?? 'Os valores mudaram') : 'Erro ao enviar pedido',
      description: mudou ? 'Nada foi enviado ainda. Confira o novo total e envie novamente.' : erro,
      variant: 'destructive',
    });
  }

  return (
    <Stack gap="md">
      <div className={styles.spread}>
        <span>
          Olá, <strong>{cliente.nome}</strong>!
        </span>
        <span className={styles.links}>
          <Anchor component="button" type="button" onClick={() => setIsEditing(true)}>
            Meus dados
          </Anchor>
          <Anchor component="button" type="button" onClick={signOut}>
            Sair
          </Anchor>
        </span>
      </div>
      {isEditing && (
        <CustomerData
          cliente={cliente}
          onClose={() => setIsEditing(false)}
          onSaved={(saved) => {
            setCliente(saved);
            // A saved address replaces the one typed for this order, but an empty one leaves it
            // alone.
            if (saved.endereco) change({ endereco: saved.endereco });
            setIsEditing(false);
          }}
        />
      )}
      <h1>Finalizar Pedido</h1>
      <TextInput
        label="Endereço de entrega"
        placeholder="Rua, número, bairro"
        autoComplete="street-address"
        value={form.endereco}
        onChange={(event) => change({ endereco: event.currentTarget.value })}
      />
      <Radio.Group
        label="Forma de pagamento *"
        value={pagamento}
        onChange={(forma_pagamento) => change({ forma_pagamento })}
      >
        <div className={styles.choices}>
          {payments.map(({ value, label }) => (
            <Radio key={value} className={styles.choice} value={value} label={label} />
          ))}
        </div>
      </Radio.Group>
      <Textarea
        label="Observações"
        placeholder="Alguma observação?"
        rows={3}
        value={form.observacoes}
        onChange={(event) => change({ observacoes: event.currentTarget.value })}
      />
      <QueryState query={query}>
        {({ priced, lines }) => {
          // Computed anew on each render, so applying or removing a coupon shows at once. The same
          // `total` goes out with the order, and an answer with `mudou` means the amounts no
          // longer hold.
          const { subtotal, discount, fee, total } = orderAmounts(
            priced.flatMap(({ parts }) => parts),
            store.taxa_entrega,
            coupon,
          );
          // Can be 0 although the cart has lines, when none of them is in stock; sending is then
          // disabled.
          const units = lines.reduce((sum, { quantidade }) => sum + quantidade, 0);
          // Only a store that charges for delivery shows the free delivery row: a fee of 8 appears
          // struck out, a fee of 0 gives no row.
          const isFree = coupon?.tipo_desconto === 'frete_gratis' && store.taxa_entrega > 0;
          return (
            <>
              {coupon ? (
                <div className={`${styles.box} ${styles.spread}`}>
                  <span>
                    Cupom <strong>{coupon.codigo}</strong> · {couponBadge(coupon)}
                  </span>
                  <Button
                    variant="subtle"
                    aria-label="Remover cupom"
                    onClick={() => {
                      setCoupon(null);
                      // Clears the typed code too, or the field would come back with the removed
                      // coupon in it.
                      change({ codigo: '' });
                    }}
                  >
                    Remover
                  </Button>
                </div>
              ) : (
                <form
                  className={styles.spread}
                  style={{ alignItems: 'end' }}
                  onSubmit={(event) => {
                    // Keeps the browser from submitting the form itself, which would reload the
                    // page.
                    event.preventDefault();
                    // Only a granted coupon is stored. The order takes its code from there, so a
                    // code typed but not applied is not sent.
                    apply.mutate(subtotal, { onSuccess: ({ cupom }) => cupom && setCoupon(cupom) });
                  }}
                >
                  <TextInput
                    style={{ flex: 1 }}
                    label="Cupom de desconto"
                    placeholder="Digite o código"
                    value={form.codigo}
                    onChange={(event) => change({ codigo: event.currentTarget.value.toUpperCase() })}
                  />
                  <Button
                    type="submit"
                    variant="default"
                    disabled={!form.codigo.trim()}
                    loading={apply.isPending}
                  >
                    Aplicar
                  </Button>
                </form>
              )}
              <div className={styles.box}>
                <div className={styles.spread}>
                  <span>Subtotal ({countOf(units, 'item', 'itens')})</span>
                  <span>{formatMoney(subtotal)}</span>
                </div>
                {discount > 0 && (
                  <div className={styles.spread}>
                    <span>Desconto (cupom)</span>
                    <span>-{formatMoney(discount)}</span>
                  </div>
                )}
                {fee > 0 && (
                  <div className={styles.spread}>
                    <span>Taxa de entrega</span>
                    <span>{formatMoney(fee)}</span>
                  </div>
                )}
                {isFree && (
                  <div className={styles.spread}>
                    <span>Frete grátis</span>
                    <s>{formatMoney(store.taxa_entrega)}</s>
                  </div>
                )}
                <div className={`${styles.spread} ${styles.total}`}>
                  <span>Total</span>
                  <span>{formatMoney(total)}</span>
                </div>
              </div>
              <Button
                size="lg"
                disabled={units === 0}
                loading={send.isPending}
                onClick={() =>
                  send.mutate(
                    {
                      itens: lines,
                      total,
                      cupom: coupon?.codigo ?? '',
                      endereco: form.endereco,
                      observacoes: form.observacoes,
                      forma_pagamento: pagamento,
                    },
                    { onSuccess: onAnswer },
                  )
                }
              >
                Enviar pedido
              </Button>
            </>
          );
        }}
      </QueryState>
    </Stack>
  );
}

/**
 * The key gives each store a fresh view, so a sent flag, customer or coupon does not carry over
 * when the address changes to another store.
 */
export const LojaCheckoutPage = () => (
  <LojaCartProvider>
    <StoreOfAddress>{(store) => <LojaCheckoutView key={store.id} store={store} />}</StoreOfAddress>
  </LojaCartProvider>
);
