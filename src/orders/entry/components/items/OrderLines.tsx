/*
 * Draws the order lines that belong to no combo, as an editable list. The draft decides what
 * appears: its items, the id of the line being edited, the problem and the tax of each line. On a
 * desk each line gets an editor; below desktop width a line is a card until the draft names it as
 * the open one. Changes leave through context.send and the callbacks. The one piece of local
 * state, the last tapped id, only helps to decide whether the open editor is active.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import type { ShelfStock } from '@/mix/data/stockChecks';
import { lineProblems } from '../../rules/checks/obstacle';
import { taxOf } from '../../rules/checks/totals';
import type { OrderDraft } from '../../rules/draft';
import styles from './items.module.css';
import type { LineContext } from './lineContext';
import { OrderItemCard } from './OrderItemCard';
import { OrderItemEditor } from './OrderItemEditor';

type Props = {
  draft: OrderDraft;
  context: LineContext;
  /** Codes of what the customer bought before. */
  bought: ReadonlyMap<string, number>;
  /**
   * Looked up by productId, whereas bought and the tax are looked up by productCode.
   */
  shelfStocks: ReadonlyMap<string, ShelfStock>;
  onQuantityDone: () => void;
};

/** The lines outside fixed combos: rows of fields on a desk; on a phone cards, of which one is open. */
export function OrderLines({ draft, context, bought, shelfStocks, onQuantityDone }: Props) {
  const isCompact = useIsBelowDesktop();
  // Lines with a comboId are left out, so an order that holds nothing but combos shows the empty
  // text as well.
  const lines = draft.items.filter((line) => !line.comboId);
  // Nothing else pulls the list to a line: not one that is open when the tab comes back, nor an added suggestion,
  // whose neighbours may be wanted, too.
  const [tappedId, setTappedId] = useState<string | null>(null);
  // Worked out once per render for the whole draft; a line without an entry gets undefined as its
  // problem.
  const problems = lineProblems(draft);
  if (lines.length === 0) return <p className={styles.empty}>Pesquise e adicione produtos ao pedido</p>;

  return (
    <>
      {isCompact ? (
        <div className={styles.head} data-counts-stock={!!context.onStockCheck || undefined} aria-hidden>
          <span>Produto</span>
          <span>Qtd</span>
          <span>Total</span>
        </div>
      ) : (
        <div className={styles.wideHead} aria-hidden>
          <span>Produto</span>
          <span>Unid</span>
          <span>Qtd</span>
          <span>Preço</span>
          <span>Desc %</span>
          <span style={{ textAlign: 'right' }}>Total</span>
        </div>
      )}
      <ul className={styles.list} aria-label="Itens do pedido">
        {lines.map((line) => {
          const isOpen = line.id === draft.editingItemId;
          const problem = problems.get(line.id);
          if (isCompact && !isOpen) {
            return (
              <li key={line.id} data-line={line.id}>
                <OrderItemCard item={line} context={context} problem={problem} onOpen={setTappedId} />
              </li>
            );
          }
          return (
            <li
              key={line.id}
              data-line={line.id}
              data-open={isOpen || undefined}
              className={isCompact ? styles.open : undefined}
            >
              {isCompact && (
                <Button
                  className={styles.close}
                  variant="subtle"
                  size="sm"
                  onClick={() => context.send({ type: 'lineOpened', lineId: null })}
                >
                  Fechar
                </Button>
              )}
              <OrderItemEditor
                item={line}
                context={context}
                problem={problem}
                tax={taxOf(draft, line.productCode)}
                hasSalesHistory={bought.has(line.productCode)}
                lastPdvStock={shelfStocks.get(line.productId)}
                compact={isCompact}
                asksQuantity={isOpen && draft.asksQuantity}
                isActive={isOpen && (draft.asksQuantity || line.id === tappedId)}
                onQuantityDone={onQuantityDone}
              />
            </li>
          );
        })}
      </ul>
    </>
  );
}
