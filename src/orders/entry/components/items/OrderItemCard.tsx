/*
 * Shows an order line as a short card with name, code, quantity, value and any problem, and offers
 * opening, stock check and removal. It keeps no state: the figures come from `item`, and presses
 * go out through `onOpen`, the context's callback or a draft event. Being memoised, it renders
 * again only when a prop changes, so `context` and `onOpen` should keep their identity between
 * renders.
 */
import { ActionIcon, UnstyledButton } from '@mantine/core';
import { IconClipboardCheck, IconTrash } from '@tabler/icons-react';
import { memo } from 'react';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { hundredthsText } from '../../rules/lineTexts';
import styles from './items.module.css';
import { GiftMark, giftKindOf } from './LineMarks';
import type { LineProps } from './lineContext';

/** A line in short; a press opens its editor. */
export const OrderItemCard = memo(function OrderItemCard({
  item,
  context,
  problem,
  onOpen,
}: Pick<LineProps, 'item' | 'context' | 'problem'> & { onOpen: (lineId: string) => void }) {
  // The stock and remove buttons stand beside the large button, not inside it: HTML doesn't allow
  // a button within a button, and a press on them would open the line as well.
  const { send, onStockCheck } = context;
  return (
    <div className={styles.card} data-kind={giftKindOf(item)}>
      <UnstyledButton
        className={styles.cardBody}
        onClick={() => {
          // The parent learns which line to open by its id, not by its position, so removing
          // another line can't shift the choice.
          onOpen(item.id);
          // The same press also tells the draft, apart from what the parent does with its view.
          send({ type: 'lineOpened', lineId: item.id });
        }}
      >
        <span className={styles.cardName}>
          {(item.campanhaId || item.isBonificado) && (
            <GiftMark text={item.campanhaId ? `Campanha #${item.campanhaId}` : 'Item bonificado'} />
          )}
          {item.productName}
        </span>
        <span className={styles.cardFigures} data-figures>
          <span className={styles.cardCode}>{item.productCode}</span>
          <b>
            {formatNumber(item.quantity, 3)} {item.unidadeCodigo || 'UN'}
          </b>
          <span className={styles.cardValue}>
            <b>{formatMoney(item.finalValue)}</b>
            {item.discountPercent > 0 && <small>-{hundredthsText(item.discountPercent)}%</small>}
          </span>
        </span>
        {problem && (
          <span className={styles.problem} data-obstacle>
            {problem}
          </span>
        )}
      </UnstyledButton>
      {onStockCheck && (
        <ActionIcon aria-label="Registrar estoque no PDV" onClick={() => onStockCheck(item)}>
          <IconClipboardCheck size={20} aria-hidden />
        </ActionIcon>
      )}
      <ActionIcon
        aria-label={`Remover ${item.productName}`}
        onClick={() => send({ type: 'lineRemoved', lineId: item.id })}
      >
        <IconTrash size={20} aria-hidden />
      </ActionIcon>
    </div>
  );
});
