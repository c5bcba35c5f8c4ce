/*
 * Shows a product with its price, stock and a quantity to add to the cart. The quantity chosen
 * lives in the card until the button passes it to onAdd with the product; the amount already in
 * the cart comes back as a prop. Drawing is skipped while the compared props are the same, which
 * spares a long list from redrawing when one line changes.
 */
import { Button } from '@mantine/core';
import { IconFlame } from '@tabler/icons-react';
import { memo, useState } from 'react';
import { QuantityField } from '@/kit/fields/QuantityField';
import { Picture } from '@/kit/marks/Picture';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { discountedPrice } from '../../rules/promotions';
import type { LojaProduct } from '../rules/cart';
import styles from './LojaProductCard.module.css';

type Props = {
  /**
   * Compared by identity: a new object with equal fields makes the card draw again, and an object
   * changed in place does not.
   */
  produto: LojaProduct;
  /**
   * Left out of the comparison, so a card may go on calling the function from an earlier render.
   * It must not rely on values captured in a render that can go stale.
   */
  onAdd: (produto: LojaProduct, quantidade: number) => void;
  qtdCarrinho: number;
  /**
   * A percentage; above 0 it turns on the promotion marks and the old price.
   */
  campanhaDesconto: number;
  isRow: boolean;
};

/**
 * Stock above this counts as plenty: 11 is 'plenty', 10 is still 'few'.
 */
const PLENTY = 10;

/** One product: a card in the grid, a row in the list. */
export const LojaProductCard = memo(
  function LojaProductCard({ produto, onAdd, qtdCarrinho, campanhaDesconto, isRow }: Props) {
    // Null is a field that holds no number, as QuantityField passes its value straight to
    // setQuantity.
    const [quantity, setQuantity] = useState<number | null>(1);
    const { nome, preco, estoque, imagem_url, destaque } = produto;
    const isPromoted = campanhaDesconto > 0;
    // Less than one whole unit cannot be bought: 0.5 is out of stock, and 3.7 allows up to 3. The
    // field's maximum stays at 1 even then, so it never falls below the minimum.
    const isOut = estoque < 1;
    return (
      <article
        className={styles.card}
        data-row={isRow || undefined}
        data-promotion={isPromoted || undefined}
        data-out={isOut || undefined}
      >
        <div className={styles.photo}>
          <Picture
            src={imagem_url}
            alt=""
            width="100%"
            height="100%"
            size={isRow ? 64 : 96}
            fit="contain"
            fadesIn={!isRow}
          />
          {isPromoted &&
            (isRow ? (
              <span className={styles.flame}>
                <IconFlame size={14} aria-hidden />
              </span>
            ) : (
              <span className={styles.promotion}>PROMOÇÃO</span>
            ))}
          {destaque && !isRow && <span className={styles.featured}>Destaque</span>}
        </div>
        <div className={styles.about}>
          <h3 className={styles.name}>{nome}</h3>
          <div className={styles.prices}>
            <span className={styles.price}>{formatMoney(discountedPrice(preco, campanhaDesconto))}</span>
            {isPromoted && <s className={styles.old}>{formatMoney(preco)}</s>}
          </div>
          {isPromoted && (
            <span className={styles.discount}>
              {isRow && '-'}
              {campanhaDesconto}% de desconto aplicado
            </span>
          )}
          <span className={styles.stock} data-level={isOut ? 'none' : estoque > PLENTY ? 'plenty' : 'few'}>
            {isOut ? 'Esgotado' : `${formatNumber(estoque, 3)} un`}
            {qtdCarrinho > 0 && <span className={styles.held}>{qtdCarrinho} no carrinho</span>}
          </span>
        </div>
        <div className={styles.buy}>
          <QuantityField
            label={`Quantidade de ${nome}`}
            hideLabel
            value={quantity}
            onChange={setQuantity}
            min={1}
            max={Math.max(1, Math.floor(estoque))}
            maxDigits={0}
            disabled={isOut}
          />
          <Button
            aria-label={isOut ? undefined : `Adicionar ${nome}`}
            disabled={isOut}
            onClick={() => {
              // An empty field adds one.
              onAdd(produto, quantity ?? 1);
              setQuantity(1);
            }}
          >
            {isOut ? 'Indisponível' : 'Adicionar'}
          </Button>
        </div>
      </article>
    );
  },
  (before, now) =>
    before.produto === now.produto &&
    before.qtdCarrinho === now.qtdCarrinho &&
    before.campanhaDesconto === now.campanhaDesconto &&
    before.isRow === now.isRow,
);
