/*
 * Shows the state of one month's closing, its totals and the record of each person, and offers the
 * actions on that month. The month comes from the address and is checked before it goes to the
 * queries for closings and summary. Whether the month counts as closed is worked out from the
 * closing records rather than stored on its own. The actions get the same records and totals, and
 * appear only once the records have loaded.
 */
import { Badge, Skeleton, Stack, Text } from '@mantine/core';
import { IconCalendarOff, IconLock, IconLockOpen } from '@tabler/icons-react';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import {
  adjustmentsOf,
  type FlexClose,
  type FlexMonthSummary,
  useFlexMonthCloses,
  useFlexMonthSummary,
} from '../data/monthClose';
import { useFlexUserAccounts } from '../data/office';
import { monthNameOf, monthOr } from '../rules/months';
import { FlexMonthActions } from './FlexMonthActions';
import styles from './flex.module.css';
import { MonthFields } from './MonthFields';

/**
 * The sign is plain text put before the formatted amount and does not change it. Callers that pass
 * one must give the amount as a magnitude: 50 with '-' is money that went out.
 */
const money = (tone: string, amount: number, sign = '') => (
  <Text component="span" c={tone}>
    {sign}
    {formatMoney(amount)}
  </Text>
);

/**
 * From left to right the row reads as a sum, opening balance to closing balance. Adjustments have
 * no column and are mentioned under the closing balance instead.
 */
const columns: readonly TableColumn<FlexClose>[] = [
  {
    key: 'seller',
    title: 'Vendedor',
    onPhone: 'title',
    cell: ({ vendedor }) => (
      <div>
        {vendedor?.nome ?? '-'}
        <div className={parts.quiet}>{vendedor?.codigo}</div>
      </div>
    ),
  },
  { key: 'opening', title: 'Saldo Inicial', align: 'right', cell: (row) => formatMoney(row.opening_balance) },
  {
    key: 'credits',
    title: 'Créditos',
    align: 'right',
    cell: (row) => money('green', row.total_credits, '+'),
  },
  {
    key: 'in',
    title: 'Transf. Ent.',
    align: 'right',
    cell: (row) => money('blue', row.total_transfers_in, '+'),
  },
  {
    key: 'out',
    title: 'Transf. Saída',
    align: 'right',
    // The minus is added for display; the total itself is handed over without a change of sign.
    cell: (row) => money('red', row.total_transfers_out, '-'),
  },
  {
    key: 'closing',
    title: 'Saldo Final',
    align: 'right',
    // Given without a sign argument, since this balance can really be negative. Zero counts as
    // green.
    cell: (row) => {
      // Shown only when it is not zero, to explain a closing balance that the visible columns
      // alone do not add up to.
      const adjusted = adjustmentsOf(row);
      return (
        <div>
          <strong>{money(row.closing_balance < 0 ? 'red' : 'green', row.closing_balance)}</strong>
          {adjusted !== 0 && <div className={parts.quiet}>com {formatMoney(adjusted)} de ajustes</div>}
        </div>
      );
    },
  },
];

/** Closes a month for everybody who holds a budget, and hands out its report. */
export function FlexFechamentoTab() {
  // The first seven characters of the day, so '2025-03-14' gives '2025-03'.
  const thisMonth = todayKey().slice(0, 7);
  // The address parameter is free text that anybody can edit, so only the checked month below goes
  // to the queries and the title.
  const [written, setMonth] = useAddressParam('fechamento', thisMonth);
  const month = monthOr(written, thisMonth);
  const closes = useFlexMonthCloses(month);
  const summary = useFlexMonthSummary(month);
  const accounts = useFlexUserAccounts();
  // Closed needs at least one record and a closing time on each. The length test matters because
  // every() is true for an empty list, which would show a month without records as closed. One
  // record without closed_at makes the whole month open.
  const isClosed = !!closes.data?.length && closes.data.every(({ closed_at }) => closed_at);
  // Undefined until the accounts load, which the description shows as a dash; an empty list gives
  // a real 0.
  const people = accounts.data?.length;
  // Takes the first note that is not empty and shows it for the whole month; notes on later
  // records are not shown here.
  const notes = closes.data?.find(({ observacoes }) => observacoes)?.observacoes;
  // The name comes from the month, the year from its first four characters, so '2025-03' ends in
  // 2025.
  const title = `${monthNameOf(month)} ${month.slice(0, 4)}`;
  return (
    <Stack gap="md">
      <Section
        title="Fechamento Mensal FLEX"
        description="Gerencie o fechamento e relatórios mensais de todos os usuários com verba"
      >
        <div className={styles.months}>
          <MonthFields month={month} onChange={setMonth} />
        </div>
      </Section>
      <Section
        title={title}
        description={`${summary.data?.transactionCount ?? '–'} transações no período • ${people ?? '–'} usuários com verba`}
        actions={
          closes.data && (
            <Badge
              size="lg"
              color={isClosed ? 'green' : 'gray'}
              variant={isClosed ? 'filled' : 'outline'}
              leftSection={isClosed ? <IconLock size={14} /> : <IconLockOpen size={14} />}
            >
              {isClosed ? 'Fechado' : 'Aberto'}
            </Badge>
          )
        }
      >
        <QueryState query={summary} loading={<Skeleton height={96} />}>
          {(totals) => <Totals totals={totals} />}
        </QueryState>
        {notes && (
          <Text style={{ whiteSpace: 'pre-line' }}>
            <strong>Observações:</strong> {notes}
          </Text>
        )}
        {closes.data && (
          <FlexMonthActions
            month={month}
            isClosed={isClosed}
            people={people}
            closes={closes.data}
            summary={summary.data}
          />
        )}
      </Section>
      <Section
        title="Fechamentos por Usuário"
        description="Detalhamento do fechamento para cada usuário com verba FLEX"
      >
        <QueryState
          query={closes}
          empty={{
            title: 'Nenhum fechamento para este período',
            text: 'Realize o fechamento do mês para gerar os registros',
            icon: IconCalendarOff,
            tone: 'neutral',
          }}
        >
          {(rows) => (
            <DataTable
              label="Fechamentos por Usuário"
              columns={columns}
              rows={rows}
              rowKey={({ id }) => id}
            />
          )}
        </QueryState>
      </Section>
    </Stack>
  );
}

/**
 * Totals over everybody for the chosen month. The net figure leaves out what earlier months
 * carried over, so it need not match the closing balances in the table, and its subtitle says so.
 */
const Totals = ({ totals }: { totals: FlexMonthSummary }) => (
  <KpiGrid>
    <KpiTile title="Créditos" tone="success" value={formatMoney(totals.totalCredits)} />
    <KpiTile title="Transf. Entrada" tone="info" value={formatMoney(totals.totalTransfersIn)} />
    <KpiTile title="Transf. Saída" tone="danger" value={formatMoney(totals.totalTransfersOut)} />
    <KpiTile
      title="Saldo Líquido"
      tone={totals.netBalance < 0 ? 'danger' : 'success'}
      value={formatMoney(totals.netBalance)}
      subtitle={`Só deste mês, com ${formatMoney(totals.totalAdjustments)} de ajustes`}
    />
  </KpiGrid>
);
