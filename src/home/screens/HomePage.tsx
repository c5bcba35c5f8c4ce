/*
 * Lays out the seller's home page in two steps: the month goal, next step, ruptures, shortcuts and
 * day figures come first, and the alerts, route and suggestions follow in a later render. One
 * stats query feeds both the goal and the day figures.
 */
import { Skeleton } from '@mantine/core';
import { useTimeoutElapsed } from '@/access/components/useTimeoutElapsed';
import { useLiveTable } from '@/backend/useLiveTable';
import { QueryState } from '@/kit/lists/QueryState';
import { formatLongDay } from '@/shared/dates';
import { capitalize } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { CriticalRuptures } from '../components/CriticalRuptures';
import { DayFigures } from '../components/DayFigures';
import { MonthGoal } from '../components/MonthGoal';
import { QuickActions } from '../components/QuickActions';
import { SmartAlerts } from '../components/SmartAlerts';
import { SuggestedActionsCard } from '../components/SuggestedActionsCard';
import { TodaysRoute } from '../components/TodaysRoute';
import { useDashboardStats } from '../data/dashboardStats';
import { useUserProfileName } from '../data/dayAtGlance';
import styles from './HomePage.module.css';

export function HomePage() {
  // The fallback also stands while the name loads or after it failed, so the title never waits.
  const name = useUserProfileName().data ?? 'Vendedor';
  // Customers order in the portal, and the office decides, while the page is open.
  useLiveTable({ table: 'pedidos' });
  // MonthGoal gets its figures through QueryState, which shows a skeleton meanwhile. DayFigures
  // takes the raw data and the error flag, so it has to cope with undefined itself.
  const stats = useDashboardStats();
  // On a slow phone the figures and the shortcuts don't wait for what stands below them.
  const showsRest = useTimeoutElapsed(0);
  // showsRest is tested in two places because the alerts belong to the first column and the rest
  // stands after it. Until it turns true those components aren't mounted, so their own hooks don't
  // run either.
  return (
    <AppPage title={`Olá, ${name}!`} subtitle={capitalize(formatLongDay(new Date()))}>
      <div className={styles.page}>
        <div className={styles.now}>
          <QueryState query={stats} loading={<Skeleton height={104} radius="lg" />}>
            {(figures) => <MonthGoal {...figures} />}
          </QueryState>
          <NextStep />
          <CriticalRuptures />
          <QuickActions />
          <DayFigures stats={stats.data} hasFailed={stats.isError} />
          {showsRest && <SmartAlerts />}
        </div>
        {showsRest && (
          <>
            <div className={styles.route}>
              <TodaysRoute />
            </div>
            <div className={styles.actions}>
              <SuggestedActionsCard />
            </div>
          </>
        )}
      </div>
    </AppPage>
  );
}
