/*
 * Draws one found product as a row with two separate buttons, one to pick it and one for its sales
 * history. The caller supplies price, stock, ordered quantity and blocking; the row only derives
 * how they look and reports the taps.
 */
import { IconHistory } from '@tabler/icons-react';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import styles from './search.module.css';

type FoundRow = {
  codigo: string;
  nome: string;
  price: number;
  freeStock: number;
  inOrder: number;
  /**
   * Disables picking and forces the third text line to appear, even where stock is not shown.
   */
  isBlocked: boolean;
  /** Of the last purchase; `undefined` when the customer never bought it. */
  lastQuantity: number | undefined;
};

type Props = FoundRow & { showStock: boolean; onPick: () => void; onHistory: () => void };

const LOW_STOCK = 10;

export function ProductRow(row: Props) {
  const { codigo, nome, price, freeStock, inOrder, isBlocked, lastQuantity, showStock } = row;
  // Tested against undefined, not for zero: a last quantity of 0 still gives the history button,
  // only without the chip.
  const wasBought = lastQuantity !== undefined;
  // Zero or less is danger and anything below 10 a warning: 0 is red, 9.5 warns, 10 has no tone.
  const stockTone = freeStock <= 0 ? 'danger' : freeStock < LOW_STOCK ? 'warning' : undefined;
  // The history button stands beside the pick button, since buttons may not be nested; so it also
  // works when the product is blocked.
  return (
    <div
      className={styles.row}
      data-bought={(wasBought && !isBlocked) || undefined}
      data-blocked={isBlocked || undefined}
      data-has-history={wasBought}
    >
      <button
        type="button"
        className={styles.pick}
        data-product
        disabled={isBlocked}
        aria-disabled={isBlocked || undefined}
        onClick={row.onPick}
      >
        <span className={styles.first}>
          <span>{codigo}</span>
          {lastQuantity ? (
            <span className={styles.chip}>Últimos: {formatNumber(lastQuantity, 3)} un.</span>
          ) : null}
          <b>{formatMoney(price)}</b>
        </span>
        <span className={styles.name}>{nome}</span>
        {(showStock || inOrder > 0 || isBlocked) && (
          <span className={styles.third}>
            {showStock && <span data-tone={stockTone}>Estoque: {formatNumber(freeStock, 3)}</span>}
            {inOrder > 0 && <span>já add: {formatNumber(inOrder, 3)}</span>}
            {isBlocked && <span data-tone="danger">(Bloqueado)</span>}
          </span>
        )}
      </button>
      {wasBought && (
        <button
          type="button"
          className={styles.historyButton}
          aria-label={`Histórico de vendas de ${nome}`}
          title="Ver histórico de vendas deste produto para o cliente"
          onClick={row.onHistory}
        >
          <IconHistory size={20} aria-hidden />
        </button>
      )}
    </div>
  );
}
