/*
 * Draws one product of the customer's catalog with its price, stock and offer marks, and lets the
 * customer choose units and put them into the cart. The chosen number and the short "added" state
 * are each kept together with a product id, so they stop counting by themselves once the component
 * is given another product. Steps and typed text both end in choose, while add passes the units on
 * through onAdd and then goes back to 1.
 */
import { IconCheck, IconPackage, IconShoppingCartPlus, IconTag } from '@tabler/icons-react';
import { memo, useEffect, useState } from 'react';
import { Picture } from '@/kit/marks/Picture';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import type { NewB2BCartItem } from '../rules/cart';
import { cartItemOf, isSoldOut, type PortalProduct, typedUnits } from '../rules/product';
import styles from './B2BProduct.module.css';
import { UnitStepper } from './UnitStepper';

const ADDED_FOR_MS = 1_500;
const LOW_STOCK = 10;

type Props = {
  product: PortalProduct;
  /** Units that the cart holds already. */
  inCart: number;
  onAdd: (item: NewB2BCartItem) => void;
  isRow: boolean;
};

/** A card of the grid or a row of the list. It is filled with other products: what is chosen belongs to one of them. */
export const B2BProduct = memo(function B2BProduct({ product, inCart, onAdd, isRow }: Props) {
  const { id, codigo, nome, preco, unidade, emPromocao, descricaoPromocao, imagemUrl } = product;
  const [chosen, setChosen] = useState({ id, units: 1 });
  // Nothing has to be reset when the product changes: 5 units chosen for one product read as 1 as
  // soon as the props hold another. Without the id, the 5 would be ordered of the wrong product.
  const units = chosen.id === id ? chosen.units : 1;
  const [addedId, setAddedId] = useState<string | null>(null);
  const isAdded = addedId === id;
  // A price of null blocks ordering even where there is stock. A price of 0 passes this first
  // test, as only null means that there is none.
  const isSold = preco !== null && !isSoldOut(product);

  // The clean-up stops the running timer when another product is added within the time, so that an
  // old timer can't end the new confirmation early. It also stops the timer when the card goes
  // away.
  useEffect(() => {
    if (!addedId) return;
    const timer = setTimeout(() => setAddedId(null), ADDED_FOR_MS);
    return () => clearTimeout(timer);
  }, [addedId]);

  // Both ways of choosing get the same lower bound here: a step down from 1 asks for 0 and stays
  // at 1.
  const choose = (next: number) => setChosen({ id, units: Math.max(1, next) });
  function add() {
    // The item takes the units of this render: with 3 chosen, 3 go into the cart, and the stepper
    // then shows 1 for the next order.
    onAdd(cartItemOf(product, units));
    setAddedId(id);
    choose(1);
  }

  return (
    <article className={styles.product} data-row={isRow || undefined} data-offer={emPromocao || undefined}>
      <div className={styles.picture} data-faded={!isSold || undefined}>
        <Picture
          key={imagemUrl}
          src={imagemUrl}
          alt=""
          width="100%"
          height="100%"
          size={isRow ? 60 : 96}
          fit="contain"
          fallback={IconPackage}
        />
        {emPromocao && (
          <span className={styles.offer}>
            {isRow ? <IconTag size={13} role="img" aria-label="Promoção" /> : 'PROMOÇÃO'}
          </span>
        )}
      </div>
      <div className={styles.about} data-faded={!isSold || undefined}>
        <span className={styles.code}>{codigo}</span>
        <h2 className={styles.name}>{nome}</h2>
        {emPromocao && descricaoPromocao && <span className={styles.offerText}>{descricaoPromocao}</span>}
        <span className={styles.marks}>
          <StockMark product={product} />
          {inCart > 0 && (
            <span className={`${styles.mark} ${toneClass('accent')}`}>
              {formatNumber(inCart)} no carrinho
            </span>
          )}
        </span>
      </div>
      <span className={styles.price} data-faded={!isSold || undefined}>
        {preco === null ? 'Sem preço' : formatMoney(preco)}
        {preco !== null && <small>/{unidade}</small>}
      </span>
      <div className={styles.order}>
        <UnitStepper
          of={nome}
          value={units}
          canStepDown={units > 1}
          disabled={!isSold}
          onStep={(change) => choose(units + change)}
          onType={(text) => choose(typedUnits(text))}
        />
        <button
          type="button"
          className={styles.add}
          data-added={isAdded || undefined}
          disabled={!isSold || isAdded}
          onClick={add}
          aria-label={isSold && !isAdded ? `Adicionar ${nome}` : undefined}
        >
          {isAdded ? (
            <IconCheck size={17} aria-hidden />
          ) : (
            isSold && <IconShoppingCartPlus size={17} aria-hidden />
          )}
          {!isSold ? 'Indisponível' : !isAdded ? 'Adicionar' : isRow ? 'Adicionado' : 'Adicionado!'}
        </button>
      </div>
    </article>
  );
});

function StockMark({ product }: { product: PortalProduct }) {
  const { estoque } = product;
  if (estoque === null) return null;
  // Being sold out is tested first, or such a product could end up as a mere warning. Of the rest,
  // a stock of 11 gives success and one of 10 still gives warning.
  const tone = isSoldOut(product) ? 'danger' : estoque > LOW_STOCK ? 'success' : 'warning';
  return (
    <span className={`${styles.mark} ${toneClass(tone)}`}>
      {isSoldOut(product) ? 'Esgotado' : `${formatNumber(estoque)} un`}
    </span>
  );
}
