/*
 * Shows the shopper's cart for the store in the address, with prices, stock shortages, campaign
 * discounts and a way on to checkout. The cart lives in a context that the provider at the bottom
 * supplies; the priced lines come from `usePricedCart` and are drawn once its query has data.
 * Changes go back to the context by line key. Products of other stores are listed apart, without
 * prices, and can only be removed here.
 */
import { ActionIcon, Button, Stack } from '@mantine/core';
import { IconShoppingCart, IconTag, IconTrash } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QuantityField } from '@/kit/fields/QuantityField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import look from '@/kit/look/parts.module.css';
import { Picture } from '@/kit/marks/Picture';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { orderAmounts } from '../../rules/storeOrder';
import { LojaCartProvider, useLojaCartContext } from '../components/LojaCart';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import styles from '../components/Storefront.module.css';
import { usePricedCart } from '../components/usePricedCart';
import type { Store } from '../data/shopRows';
import { lineKey } from '../rules/cart';

/**
 * The button shows just an icon, so the product's name goes into its label for screen readers. The
 * caller binds the line key in `onRemove`, which lets priced lines and those of other stores share
 * it.
 */
const RemoveButton = ({ name, onRemove }: { name: string; onRemove: () => void }) => (
  <ActionIcon variant="subtle" size={44} aria-label={`Remover ${name}`} onClick={onRemove}>
    <IconTrash size={20} aria-hidden />
  </ActionIcon>
);

/**
 * Whether the cart is empty is decided by `own` alone: a shopper with products of another store
 * only sees both the empty message and the list of those products. That list stands outside the
 * `QueryState`, so it does not depend on the prices having loaded.
 */
function LojaCartView({ store }: { store: Store }) {
  const { own, foreign, totalItens, cupons, query } = usePricedCart(store);
  // Both functions get a key from `lineKey`, not a product id. Product `p1` alone and `p1` in kit
  // `k1` have different keys, so changing or removing one line leaves the other as it is.
  const { removeItem, updateQuantidade } = useLojaCartContext();
  return (
    <LojaLayout store={store} totalCarrinho={totalItens} narrow>
      <Stack gap="md">
        <h1>Carrinho</h1>
        {own.length === 0 ? (
          <MessageCard
            icon={IconShoppingCart}
            title="Seu carrinho está vazio"
            actions={
              <Button component={Link} to={`/loja/${store.slug}`}>
                Ver produtos
              </Button>
            }
          />
        ) : (
          <QueryState query={query}>
            {({ priced, lines }) => {
              // Adds up the parts of the given lines, or of the whole cart, at either the current
              // or the original price. A line can have several parts because some of its units may
              // get the kit price and others not. With 2 units at 8 instead of 10 and 1 unit at
              // 10, `preco` gives 26 and `precoOriginal` gives 30. The zero fee and null coupon
              // keep this to goods alone, and using `orderAmounts` keeps the sums in step with the
              // checkout.
              const sumOf = (key: 'preco' | 'precoOriginal', of = priced) =>
                orderAmounts(
                  of.flatMap(({ parts }) =>
                    parts.map((part) => ({ preco: part[key], quantidade: part.quantidade })),
                  ),
                  0,
                  null,
                ).subtotal;
              // Neither delivery fee nor coupon is in this total; both come in at checkout, where
              // the coupon codes listed below can be applied.
              const total = sumOf('preco');
              // Taken at original prices, so that its distance from `total` is the discount row:
              // 30 − 26 shows as 4. The row is left out when both sums are equal.
              const subtotal = sumOf('precoOriginal');
              // Counts units that can be ordered, not units wanted. At 0 the checkout button is
              // left out, even though the unavailable lines still stand in the cart.
              const units = lines.reduce((sum, { quantidade }) => sum + quantidade, 0);
              return (
                <>
                  {priced.map((line) => {
                    // `wanted` is what the cart asks for, `quantidade` what can be had. With 5
                    // wanted and 2 left, the pill says so and the field starts from 2; with 0
                    // left, the field goes and only removal remains. The field's limit is rounded
                    // down because only whole units are sold, and an empty or zero value is
                    // ignored, so a line leaves the cart through its button. Parts are keyed by
                    // `isInKit`, which relies on a line having at most one part in the kit and one
                    // outside it.
                    const { produto, quantidade, wanted, parts } = line;
                    return (
                      <article key={lineKey(produto)} className={styles.box}>
                        <div className={styles.spread}>
                          <Picture src={produto.imagem_url} alt="" size={56} />
                          <div className={styles.about}>
                            <h2>{produto.nome}</h2>
                            {parts.map(({ preco, precoOriginal, desconto, isInKit, quantidade: units }) => (
                              <span key={String(isInKit)} className={look.toolbar}>
                                {preco < precoOriginal && (
                                  <s className={look.quiet}>{formatMoney(precoOriginal)}</s>
                                )}
                                {parts.length > 1 && `${units} × `}
                                {formatMoney(preco)}
                                {preco < precoOriginal && (
                                  <span className={styles.off}>
                                    <IconTag size={14} aria-hidden />-{desconto}%
                                  </span>
                                )}
                                {produto.combo_id && (
                                  <span className={look.quiet}>
                                    {isInKit
                                      ? 'Do combo'
                                      : parts.length > 1
                                        ? 'Avulso'
                                        : 'Sem o combo inteiro, vale o preço normal'}
                                  </span>
                                )}
                              </span>
                            ))}
                            {quantidade < wanted && (
                              <StatusPill
                                size="sm"
                                tone="warning"
                                label={quantidade ? `Só há ${quantidade} un` : 'Indisponível no momento'}
                              />
                            )}
                          </div>
                          <RemoveButton name={produto.nome} onRemove={() => removeItem(lineKey(produto))} />
                        </div>
                        {quantidade > 0 && (
                          <div className={styles.spread}>
                            <QuantityField
                              label={`Quantidade de ${produto.nome}`}
                              hideLabel
                              value={quantidade}
                              min={1}
                              max={Math.floor(produto.estoque)}
                              maxDigits={0}
                              onChange={(next) => next && updateQuantidade(lineKey(produto), next)}
                            />
                            <strong>{formatMoney(sumOf('preco', [line]))}</strong>
                          </div>
                        )}
                      </article>
                    );
                  })}
                  {cupons.length > 0 && (
                    <div className={styles.box}>
                      <span>Cupons disponíveis — aplique no checkout!</span>
                      <strong>{cupons.map(({ codigo }) => codigo).join(' · ')}</strong>
                    </div>
                  )}
                  <div className={styles.box}>
                    <div className={styles.spread}>
                      <span>Subtotal ({countOf(units, 'item', 'itens')})</span>
                      <span>{formatMoney(subtotal)}</span>
                    </div>
                    {subtotal > total && (
                      <div className={styles.spread}>
                        <span>Descontos de campanha</span>
                        <span>-{formatMoney(subtotal - total)}</span>
                      </div>
                    )}
                    <div className={`${styles.spread} ${styles.total}`}>
                      <span>Total</span>
                      <span>{formatMoney(total)}</span>
                    </div>
                  </div>
                  {units > 0 && (
                    <Button size="lg" component={Link} to={`/loja/${store.slug}/checkout`}>
                      Finalizar pedido
                    </Button>
                  )}
                </>
              );
            }}
          </QueryState>
        )}
        {foreign.length > 0 && (
          <div className={styles.box}>
            <strong>De outra loja</strong>
            <span>Estes produtos ficam guardados para quando você voltar lá.</span>
            {foreign.map(({ produto, quantidade }) => (
              <div key={lineKey(produto)} className={styles.spread}>
                <span>
                  {quantidade} × {produto.nome}
                </span>
                <RemoveButton name={produto.nome} onRemove={() => removeItem(lineKey(produto))} />
              </div>
            ))}
          </div>
        )}
      </Stack>
    </LojaLayout>
  );
}

/**
 * The provider has to stay outside, because `LojaCartView` reads the cart context as soon as it
 * renders.
 */
export const LojaCartPage = () => (
  <LojaCartProvider>
    <StoreOfAddress>{(store) => <LojaCartView store={store} />}</StoreOfAddress>
  </LojaCartProvider>
);
