/*
 * Shows the movements of a FLEX account as a list of cards. QueryState hands the loaded movements
 * to VirtualList, which renders them through Movement; label, tone and icon come from the tables
 * in movementLooks, keyed by the movement's type. Nothing is sorted here, so the order is the one
 * the query delivers.
 */
import { Text } from '@mantine/core';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import type { FlexUserTransaction } from '../data/movements';
import styles from './MovementList.module.css';
import { flexUserTypeIcons, flexUserTypeLabels, flexUserTypeTones } from './movementLooks';

type Props = {
  query: QueryLike<FlexUserTransaction[]>;
  empty: string;
  /** When it happened, with whatever stands behind the time. */
  moment: (movement: FlexUserTransaction) => string;
  /**
   * Adds the movement's own description as a last line; a movement without one gets no line even
   * then.
   */
  showsNote?: boolean;
  height?: number;
};

/** What went in and out of one account, newest first. */
export const MovementList = ({ query, empty, moment, showsNote, height }: Props) => (
  <QueryState query={query} empty={{ title: empty }}>
    {(movements) => (
      <VirtualList
        items={movements}
        itemKey={({ id }) => id}
        height={height}
        estimatedHeight={76}
        label="Movimentações"
        renderItem={(movement) => <Movement movement={movement} moment={moment} showsNote={showsNote} />}
      />
    )}
  </QueryState>
);

/**
 * Zero is treated like income: green, with a plus. For a negative amount no sign is added here, so
 * the minus has to come from formatMoney.
 */
export const SignedMoney = ({ amount }: { amount: number }) => (
  <Text component="span" fw={650} c={amount < 0 ? 'red' : 'green'} style={{ whiteSpace: 'nowrap' }}>
    {amount >= 0 && '+'}
    {formatMoney(amount)}
  </Text>
);

function Movement({
  movement,
  moment,
  showsNote,
}: Omit<Props, 'query' | 'empty'> & { movement: FlexUserTransaction }) {
  // The counterpart may be missing, or come without a person, and its line is then left out.
  // Otherwise TRANSFER_IN reads "De:" and any other type "Para:".
  const { transaction_type: type, transfer_counterpart: counterpart } = movement;
  // Capitalised because JSX takes a lower-case tag for an HTML element.
  const Icon = flexUserTypeIcons[type];
  return (
    <div className={styles.movement}>
      <span className={`${styles.icon} ${toneClass(flexUserTypeTones[type])}`} aria-hidden>
        <Icon size={18} />
      </span>
      <div className={styles.words}>
        <div className={styles.amount}>
          <SignedMoney amount={movement.amount} />
          <span className={styles.quiet}>Saldo: {formatMoney(movement.balance_after)}</span>
        </div>
        <strong>{flexUserTypeLabels[type]}</strong>
        <span className={styles.quiet}>{moment(movement)}</span>
        {counterpart?.vendedor && (
          <span className={styles.quiet}>
            {type === 'TRANSFER_IN' ? 'De: ' : 'Para: '}
            {counterpart.vendedor.nome}
          </span>
        )}
        {showsNote && movement.description && <em className={styles.quiet}>{movement.description}</em>}
      </div>
    </div>
  );
}
