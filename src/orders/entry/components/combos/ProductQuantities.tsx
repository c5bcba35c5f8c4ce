/*
 * Holds the quantities of an offer as a plain record from product id to number, with the fields
 * that edit it and the helpers that read it. The list keeps no state: each change goes up as a new
 * record and comes back as a prop. A product without an entry counts as 0 throughout.
 */
import { TextInput } from '@mantine/core';
import type { BonusProductOffer, Chosen } from '../../rules/combos/records';
import styles from './combos.module.css';

export type Quantities = Readonly<Record<string, number>>;

export const totalOf = (quantities: Quantities) =>
  Object.values(quantities).reduce((sum, quantity) => sum + quantity, 0);

/**
 * Follows the order of offers and skips entries whose product is not among them.
 */
export const chosenFrom = <Offer extends BonusProductOffer>(
  offers: readonly Offer[],
  quantities: Quantities,
): Chosen<Offer>[] =>
  offers.flatMap((offer) => {
    // Products at 0 are left out: with A at 2 and B at 0, the result is A alone with quantidade 2.
    const quantidade = quantities[offer.produtoId] ?? 0;
    return quantidade > 0 ? [{ ...offer, quantidade }] : [];
  });

type Props = {
  offers: readonly BonusProductOffer[];
  quantities: Quantities;
  onChange: (quantities: Quantities) => void;
  /** Of each product. */
  cap?: number | null;
};

/** Products of an offer with a field each for how many of them. */
export const ProductQuantities = ({ offers, quantities, onChange, cap }: Props) => (
  <ul className={styles.products}>
    {offers.map(({ produtoId, produtoCodigo, produtoNome, precoUnitario }) => (
      <li key={produtoId}>
        <div className={styles.text}>
          <b>{produtoNome}</b>
          <span>
            {produtoCodigo} • R$ {precoUnitario.toFixed(2)}
          </span>
        </div>
        <TextInput
          className={styles.quantity}
          aria-label={`Quantidade de ${produtoNome}`}
          placeholder="0"
          inputMode="numeric"
          autoComplete="off"
          value={quantities[produtoId] || ''}
          onFocus={(event) => event.currentTarget.select()}
          onChange={(event) => {
            // Whole numbers from 0 up: "12abc" gives 12, "2,5" gives 2, and "-3", "abc" or an
            // emptied field give 0, which shows as the placeholder.
            const typed = Math.max(0, Number.parseInt(event.currentTarget.value, 10) || 0);
            // Too high a number is lowered to the cap at once: 15 with a cap of 10 becomes 10. The
            // other products keep their quantities.
            onChange({ ...quantities, [produtoId]: cap ? Math.min(cap, typed) : typed });
          }}
        />
      </li>
    ))}
  </ul>
);
