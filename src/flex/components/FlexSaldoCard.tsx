/*
 * Shows the signed-in salesperson their FLEX account: balance, totals, pending credits and latest
 * movements, with a way to transfer. The account is fetched first, and the inner component is
 * mounted once one is found, so its queries for the transfer rules and movements start after that.
 * Whether a transfer is offered depends on the company's rules, the person's role and a balance
 * above zero. The empty text, the balance figure and the transfer check are exported for use
 * elsewhere.
 */
import { Button, Group, Skeleton, Stack, Text } from '@mantine/core';
import { IconSend, IconWallet } from '@tabler/icons-react';
import { useState } from 'react';
import { useMeuCargo } from '@/access/data/roles';
import { unlessFailed } from '@/access/data/sellerScope';
import { isLeaderCargo } from '@/access/rules/cargos';
import { useFlexSettings } from '@/catalog/flex/data/flex';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import { useFlexUserTransactions } from '../data/movements';
import { type FlexMonthAccount, useFlexUserAccountMine } from '../data/ownAccount';
import { mayTransfer } from '../rules/transfer';
import { FlexTransferDialog } from './FlexTransferDialog';
import { MovementList } from './MovementList';
import { PendingCredits } from './PendingCredits';

export const noFlexAccount = {
  icon: IconWallet,
  title: 'Nenhuma conta FLEX',
  text: 'Você ainda não possui movimentações na conta FLEX. Realize vendas que gerem crédito para ativar sua conta.',
};

/**
 * Red starts below zero, so an empty balance is shown in green like a positive one.
 */
export const Balance = ({ amount }: { amount: number }) => (
  <Text fz={30} fw={700} lh={1.2} c={amount < 0 ? 'red' : 'green'}>
    {formatMoney(amount)}
  </Text>
);

/** The company's rules and the own position decide on a transfer. */
export function useMayTransfer(): QueryLike<boolean> {
  const rules = useFlexSettings();
  const cargo = useMeuCargo();
  // Compares with undefined, not with falsy values: a role that was read and found to be null is
  // an answer too, and passes to the rule as no role at all.
  const isKnown = rules.data !== undefined && cargo.data !== undefined;
  // The data has to come after the spread, or that of the rules query would stand in for the yes
  // or no. It stays undefined until both answers are in, so "not known yet" can be told apart from
  // "not allowed".
  return {
    ...unlessFailed([cargo], rules),
    data: isKnown ? mayTransfer(rules.data, isLeaderCargo(cargo.data?.cargo)) : undefined,
  };
}

/** The signed-in salesperson's own budget of this month. */
export function FlexSaldoCard() {
  const account = useFlexUserAccountMine();
  // A null account is a valid answer, meaning the person has none yet, and is therefore declared
  // empty. That is also why the non-null assertion in the children holds.
  return (
    <QueryState
      query={account}
      isEmpty={(found) => found === null}
      empty={noFlexAccount}
      loading={
        <>
          <Skeleton height={190} />
          <Skeleton height={300} mt="md" />
        </>
      }
    >
      {(found) => <OwnAccount account={found!} />}
    </QueryState>
  );
}

/**
 * The transfer button needs a clear yes, so it stays hidden while the rules are unknown, and the
 * note beneath is handed that query to tell of a failed read. The dialog is mounted even without
 * the button, which keeps its draft between openings. In the history, a movement without a
 * description shows its date alone, as the filter drops the empty part before the bullet is joined
 * in.
 */
function OwnAccount({ account }: { account: FlexMonthAccount }) {
  const [isOpen, setIsOpen] = useState(false);
  const allowed = useMayTransfer();
  // Asked without a person or month, unlike in the statement tab, which passes both.
  const movements = useFlexUserTransactions();
  return (
    <Stack gap="md">
      <Section>
        <Group justify="space-between" align="flex-start">
          <div>
            <Text c="dimmed">Seu Saldo FLEX</Text>
            <Balance amount={account.current_balance} />
            <Text c="dimmed" fz="sm">
              {account.vendedor?.nome} • Vendedor
            </Text>
            {account.carried_over > 0 && (
              <Text c="dimmed" fz="sm">
                {formatMoney(account.carried_over)} transportados do mês anterior
              </Text>
            )}
            <PendingCredits vendedorId={account.vendedor_id} />
          </div>
          {allowed.data && account.current_balance > 0 && (
            <Button leftSection={<IconSend size={18} aria-hidden />} onClick={() => setIsOpen(true)}>
              Transferir
            </Button>
          )}
        </Group>
        <UnreadNote what="As regras de transferência" queries={[allowed]} />
        <KpiGrid>
          <KpiTile title="Total Recebido" tone="success" value={formatMoney(account.total_received)} />
          <KpiTile
            title="Transferências Enviadas"
            tone="orange"
            value={formatMoney(account.total_transferred_out)}
          />
          <KpiTile
            title="Transferências Recebidas"
            tone="info"
            value={formatMoney(account.total_transferred_in)}
          />
        </KpiGrid>
        <FlexTransferDialog open={isOpen} onOpenChange={setIsOpen} fromAccount={account} />
      </Section>
      <Section title="Histórico de Movimentações" description="Suas últimas transações na conta FLEX">
        <MovementList
          query={movements}
          empty="Nenhuma movimentação encontrada"
          height={360}
          moment={({ created_at, description }) =>
            [formatDateTime(created_at), description].filter(Boolean).join(' • ')
          }
        />
      </Section>
    </Stack>
  );
}
