/*
 * Puts together the budget page from the user's role, own salesperson record and the distribution
 * mode. The outer component waits for role and record, then the inner one derives from them the
 * tabs, the tab to open on and the filters in force. Those filters feed the tiles and charts,
 * while the ranking and the statement take only the month from them. Choosing someone in the
 * ranking rewrites the address, which moves the page to the statement tab.
 */
import { Alert, Button, Group } from '@mantine/core';
import { IconCoins, IconHome, IconLock, IconReceipt, IconTrophy, IconWallet } from '@tabler/icons-react';
import { useMemo } from 'react';
import { Link, useSearchParams } from 'react-router';
import { useIsAdmin, useVendedorAtual, type VendedorAtual } from '@/access/data/roles';
import { useFlexSettings } from '@/catalog/flex/data/flex';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { currentParams } from '@/kit/page/typedAddress';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useFlexMonthRanking } from '../data/office';
import { useFlexUserAccountMine } from '../data/ownAccount';
import { monthNameOf, monthOr } from '../rules/months';
import { FlexAdjustment } from './FlexAdjustment';
import { FlexCharts } from './FlexCharts';
import { FlexFechamentoTab } from './FlexFechamentoTab';
import { FlexFigureTiles } from './FlexFigureTiles';
import { FlexFiltersBar, usualFlexFilters } from './FlexFiltersBar';
import { FlexHelpDialog } from './FlexHelpDialog';
import { FlexRankingList } from './FlexRankingList';
import { FlexSaldoCard } from './FlexSaldoCard';
import { FlexStatementTab } from './FlexStatementTab';
import styles from './flex.module.css';
import { useFlexFigures } from './useFlexFigures';

/** Where everybody follows the budget: administrators the company's, a salesperson the own one. */
export function FlexDashboard({ month }: { month: string }) {
  const isAdmin = useIsAdmin();
  const own = useVendedorAtual();
  // Whose figures they are and which tabs there are follows from both.
  return (
    <QueryState query={isAdmin}>
      {(administers) => (
        <QueryState query={own}>
          {(found) => <Dashboard month={month} isAdmin={administers} own={found} />}
        </QueryState>
      )}
    </QueryState>
  );
}

/**
 * The role and the record are settled before this is rendered, so the inner component need not
 * handle their loading. A null own means that the user has no salesperson record.
 */
type Props = { month: string; isAdmin: boolean; own: VendedorAtual | null };

function Dashboard({ month, isAdmin, own }: Props) {
  // Undefined until the settings have loaded, so an administrator's own account tab can appear a
  // moment after the others.
  const mode = useFlexSettings().data?.flex_distribution_mode;
  // Followed, not kept: the page may stay open over the turn of the month.
  const usual = useMemo(() => usualFlexFilters(month), [month]);
  // The choices live in the address and fall back on the usual filters. They are read for
  // everybody but used only for administrators, as hooks may not be called conditionally.
  const [chosen, setFilters] = useAddressFilters(usual);
  // A salesperson always gets the account tab. An administrator needs a salesperson record and the
  // HIERARQUICA mode as well, since only there is credit shared out to superiors.
  const hasOwnAccountTab = own !== null && (!isAdmin || mode === 'HIERARQUICA');
  // Must name a tab that the list below really contains, so it follows the same conditions:
  // ranking for administrators, the own account for a salesperson, and the statement, which
  // everybody has, for the rest.
  const opensOn = isAdmin ? 'ranking' : hasOwnAccountTab ? 'minha-conta' : 'extrato';
  const [, setAddress] = useSearchParams();
  // The month reported by the user's own account, which can differ from the calendar month once
  // that one is closed. Until the account has loaded, or without one, the month passed in stands.
  const openMonth = useFlexUserAccountMine().data?.month ?? month;
  // Only administrators choose; the others always see the month in which their movements count now.
  const filters = {
    ...(isAdmin ? chosen : usual),
    month: isAdmin ? monthOr(chosen.month, month) : openMonth,
  };
  // Leads from a ranking entry to that person's statement. It starts from the current parameters,
  // so the filters already in the address survive, and replaces the history entry, so the back
  // button leaves the page rather than stepping through the people viewed.
  const openStatement = (sellerId: string) => {
    const changed = currentParams();
    // Has to match the id of the statement tab below.
    changed.set('aba', 'extrato');
    changed.set('vendedor', sellerId);
    setAddress(changed, { replace: true, preventScrollReset: true });
  };
  // Own account figures are for salespeople only; an administrator who also has an account still
  // sees the figures that the filters select.
  const figures = useFlexFigures(filters, { ownAccountMode: !isAdmin && hasOwnAccountTab });

  return (
    <>
      <Group justify="space-between" wrap="nowrap" align="flex-start">
        <div>
          <Group gap={6} wrap="nowrap">
            <IconCoins size={24} color="var(--warning)" aria-hidden />
            <h2 className={styles.title}>Dashboard FLEX</h2>
            <FlexHelpDialog />
          </Group>
          <p className={parts.quiet}>Visão geral da conta corrente comercial</p>
        </div>
        <Button component={Link} to="/" variant="default" aria-label="Força de Vendas">
          <IconHome size={18} aria-hidden />
          <span className={styles.wideOnly}>Força de Vendas</span>
        </Button>
      </Group>
      {isAdmin && <FlexFiltersBar filters={filters} onChange={setFilters} />}
      {!isAdmin && openMonth !== month && (
        <Alert color="blue">
          {monthNameOf(month)} já foi fechado: o que acontece agora conta em{' '}
          {monthNameOf(openMonth).toLowerCase()}, e é o saldo desse mês que você vê aqui.
        </Alert>
      )}
      <FlexFigureTiles figures={figures.totals} />
      <AddressTabs
        label="FLEX"
        opensOn={opensOn}
        tabs={[
          ...(hasOwnAccountTab
            ? [{ id: 'minha-conta', label: 'Minha Conta', icon: IconWallet, content: <FlexSaldoCard /> }]
            : []),
          ...(isAdmin
            ? [
                {
                  id: 'ranking',
                  label: 'Ranking',
                  icon: IconTrophy,
                  content: <Ranking month={filters.month} onView={openStatement} />,
                },
              ]
            : []),
          {
            id: 'extrato',
            label: 'Extrato',
            icon: IconReceipt,
            content: <FlexStatementTab month={filters.month} own={own} isAdmin={isAdmin} />,
          },
          ...(isAdmin
            ? [{ id: 'fechamento', label: 'Fechamento', icon: IconLock, content: <FlexFechamentoTab /> }]
            : []),
        ]}
      />
      <FlexCharts monthly={figures.monthly} byType={figures.byType} />
    </>
  );
}

/**
 * Shows the adjustment button above the two ends of the ranking and passes the chosen id up, as
 * the address is changed by the parent.
 */
function Ranking({ month, onView }: { month: string; onView: (vendedor: string) => void }) {
  // One query feeds both lists. Each gets a copy of its state with data swapped for its own half,
  // so they load and fail together.
  const ranking = useFlexMonthRanking(month);
  return (
    <div className={styles.pair}>
      <div className={styles.adjustment}>
        <FlexAdjustment />
      </div>
      <FlexRankingList
        title="Top Saldos Positivos"
        description="Vendedores com maior crédito FLEX"
        accounts={{ ...ranking, data: ranking.data?.positive }}
        onViewAccount={({ id }) => onView(id)}
      />
      <FlexRankingList
        title="Saldos Negativos"
        description="Vendedores com débito FLEX"
        accounts={{ ...ranking, data: ranking.data?.negative }}
        onViewAccount={({ id }) => onView(id)}
      />
    </div>
  );
}
