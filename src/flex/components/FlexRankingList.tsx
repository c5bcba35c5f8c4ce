/*
 * Shows a ranking of salespeople by place, each row a button that hands its account to the caller.
 * The order is taken from the query as it comes: nothing is sorted here, and the place is simply
 * the position in the list. Loading, failure and the empty list are left to QueryState, while the
 * count beside the title appears as soon as there is data, even for zero accounts.
 */
import { Badge, Text } from '@mantine/core';
import { IconChevronRight, IconTrendingDown, IconTrendingUp, IconUsers } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import { countOf } from '@/shared/text';
import type { RankedAccount } from '../rules/ranking';
import styles from './flex.module.css';

type Props = {
  title: string;
  description: string;
  accounts: QueryLike<RankedAccount[]>;
  onViewAccount: (account: RankedAccount) => void;
};

/**
 * Its length goes with the "index < 3" that marks the first rows. From the fourth place on the
 * lookup gives undefined, which React renders as nothing.
 */
const MEDALS = ['🥇', '🥈', '🥉'];

/**
 * Equal balances still get different places, since the index alone decides. The mark on the first
 * three is true or undefined, not false, because React would write a false data attribute out as
 * "false" and a selector on its mere presence would match every row.
 */
export const FlexRankingList = ({ title, description, accounts, onViewAccount }: Props) => (
  <Section
    title={title}
    description={description}
    actions={
      accounts.data && <Badge color="gray">{countOf(accounts.data.length, 'vendedor', 'vendedores')}</Badge>
    }
  >
    <QueryState
      query={accounts}
      empty={{ title: 'Nenhum vendedor encontrado', icon: IconUsers, tone: 'neutral' }}
    >
      {(ranked) => (
        <ol className={styles.ranking}>
          {ranked.map((account, index) => (
            <li key={account.id}>
              <button
                type="button"
                className={styles.ranked}
                data-first={index < 3 || undefined}
                onClick={() => onViewAccount(account)}
              >
                <span className={styles.place}>
                  {MEDALS[index]} {index + 1}º
                </span>
                <span className={styles.who}>
                  <strong>{account.vendedor.nome || 'Vendedor'}</strong>
                  <span className={parts.quiet}>Código: {account.vendedor.codigo || '-'}</span>
                </span>
                <RankedBalance amount={account.current_balance} />
                <IconChevronRight size={18} aria-hidden />
              </button>
            </li>
          ))}
        </ol>
      )}
    </QueryState>
  </Section>
);

/**
 * Zero counts as credit: colour, arrow and word all test for less than zero, and have to stay in
 * agreement.
 */
function RankedBalance({ amount }: { amount: number }) {
  const Icon = amount < 0 ? IconTrendingDown : IconTrendingUp;
  return (
    <Text component="span" className={styles.value} c={amount < 0 ? 'red' : 'green'}>
      <strong>{formatMoney(amount)}</strong>
      <span style={{ display: 'flex', alignItems: 'center', gap: 4, fontSize: '0.8929rem' }}>
        <Icon size={14} aria-hidden />
        {amount < 0 ? 'Débito' : 'Crédito'}
      </span>
    </Text>
  );
}
