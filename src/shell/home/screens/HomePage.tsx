/*
 * Builds the home page: greeting, monthly goal, rupture warning, shortcuts, daily figures and, a
 * moment later, alerts, suggestions and today's visits. HomePage runs the statistics query once
 * and shares it: QueryState feeds MonthGoal from it, and DayFigures gets the bare data with the
 * loading flag. The rupture warning, the approvals count and the route come from queries of their
 * own, so each can arrive or fail without holding up the others.
 */
import { Skeleton } from '@mantine/core';
import {
  IconAlertOctagon,
  IconBuildingStore,
  IconCash,
  IconClipboardCheck,
  IconReceipt,
} from '@tabler/icons-react';
import { useDeferredValue } from 'react';
import { Link, useNavigate } from 'react-router';
import { usePendingApprovalsCount } from '@/access/data/pendingApprovals';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { Section } from '@/kit/page/Section';
import { formatLongDay } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { capitalize, joinFilled } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { useRoteirosDia } from '@/visits/data/roteirosDia';
import styles from '../components/home.module.css';
import { QuickActions } from '../components/QuickActions';
import { SmartAlerts } from '../components/SmartAlerts';
import { SuggestedActionsCard } from '../components/SuggestedActionsCard';
import { VisitCard } from '../components/VisitCard';
import { type DashboardStats, useDashboardStats } from '../data/dashboardStats';
import { useCriticalRuptureAlerts, useUserProfileName } from '../data/dayAtGlance';
import { goalProgress, percentChange } from '../rules/salesDay';
import { visitStatusKind } from '../rules/visitLook';

export function HomePage() {
  // The fallback also greets the user while the name is still loading, so the title may change
  // once it arrives.
  const name = useUserProfileName().data ?? 'Vendedor';
  // Passed whole to QueryState, which handles its loading and failure; DayFigures depends on that
  // for the error message and stays silent itself.
  const stats = useDashboardStats();
  // Below the first screenful: on a slow phone the figures and the shortcuts don't wait for it.
  const showsRest = useDeferredValue(true, false);
  return (
    <AppPage title={`Olá, ${name}!`} subtitle={capitalize(formatLongDay(new Date()))}>
      <QueryState query={stats} loading={<Skeleton height={104} radius="lg" />}>
        {(figures) => <MonthGoal {...figures} />}
      </QueryState>
      <CriticalRuptures />
      <QuickActions />
      <DayFigures stats={stats.data} isLoading={stats.isLoading} />
      {showsRest && (
        <div className={styles.columns}>
          <div className={styles.column}>
            <SmartAlerts />
            <SuggestedActionsCard />
          </div>
          <TodaysRoute />
        </div>
      )}
    </AppPage>
  );
}

/**
 * Shows the goal that goalProgress returns, not metaMes itself, so the amount, the remainder and
 * the ring come from one calculation. A remainder of 0 or less switches the note to the
 * goal-reached text.
 */
function MonthGoal({ vendasMes, metaMes }: DashboardStats) {
  const { goal, missing, percent } = goalProgress(vendasMes, metaMes);
  return (
    <section className={styles.goal}>
      <div>
        <h2>Meta do Mês</h2>
        <p className={styles.goalFigures}>
          <strong>{formatMoney(vendasMes)}</strong> <span>/ {formatMoney(goal)}</span>
        </p>
        <p className={styles.goalNote}>
          {missing > 0 ? `Faltam ${formatMoney(missing)} para atingir a meta` : 'Meta atingida! 🎉'}
        </p>
      </div>
      <ProgressRing progress={percent} size={80} strokeWidth={6} value={`${percent}%`} label="atingido" />
    </section>
  );
}

function CriticalRuptures() {
  // No data yet counts as 0 here, so the warning appears only once a positive count has been read
  // and never flashes while loading.
  const count = useCriticalRuptureAlerts().data?.count ?? 0;
  if (count === 0) return null;
  return (
    <Link to="/admin?section=alertas-ruptura" className={styles.rupture}>
      <IconAlertOctagon size={24} aria-hidden />
      <span>
        <strong>Alertas de Ruptura Crítica</strong>
        {count} {count === 1 ? 'produto' : 'produtos'} com risco iminente de ruptura na sua carteira
      </span>
      <b>Ver</b>
    </Link>
  );
}

/**
 * Both hooks stand above the early returns because React needs the same hooks in the same order on
 * every render. The approvals count has its own query, so it can still be unknown when the other
 * figures are there.
 */
function DayFigures({ stats, isLoading }: { stats: DashboardStats | undefined; isLoading: boolean }) {
  const navigate = useNavigate();
  const { count: pendingApprovals, isKnown } = usePendingApprovalsCount();
  // An unknown count must not look like good news: it shows a dash without a tone. A known 0 turns
  // green, and a count above 0 gets the warning tone.
  const settledTone = isKnown ? 'success' : undefined;
  // Has to come before the test for missing stats: they are undefined during loading as well, and
  // the four placeholders would never be drawn.
  if (isLoading) {
    return (
      <KpiGrid>
        {[0, 1, 2, 3].map((tile) => (
          <Skeleton key={tile} height={104} radius="lg" />
        ))}
      </KpiGrid>
    );
  }
  // What could not be read is told once, above, and never drawn as zero.
  if (!stats) return null;
  // Shared by the sales and order tiles, the two figures that come with a value for yesterday; the
  // other tiles show no trend.
  const against = (today: number, yesterday: number) => ({
    value: percentChange(today, yesterday),
    label: 'vs ontem',
  });
  return (
    <KpiGrid>
      <KpiTile
        title="Vendas Hoje"
        icon={IconCash}
        value={formatMoney(stats.vendasHoje)}
        trend={against(stats.vendasHoje, stats.vendasOntem)}
        tone={stats.vendasHoje > 0 ? 'success' : undefined}
        description="Valor total em reais dos pedidos realizados hoje. Inclui todos os pedidos, independente do status de aprovação."
      />
      <KpiTile
        title="Pedidos Hoje"
        icon={IconReceipt}
        value={stats.pedidosHoje}
        trend={against(stats.pedidosHoje, stats.pedidosOntem)}
        description="Quantidade de pedidos cadastrados hoje no sistema."
      />
      <KpiTile
        title="Clientes Ativos"
        icon={IconBuildingStore}
        value={stats.clientesAtivos}
        description="Total de clientes vinculados a você que possuem pelo menos um pedido nos últimos 90 dias."
      />
      <KpiTile
        title="Pedidos Pendentes"
        icon={IconClipboardCheck}
        value={isKnown ? pendingApprovals : '—'}
        tone={pendingApprovals > 0 ? 'warning' : settledTone}
        onClick={() => navigate('/aprovacao-pedidos')}
        description="Quantidade de pedidos aguardando aprovação, geralmente por uso de flexibilidade de preço."
      />
    </KpiGrid>
  );
}

/**
 * Turns the day's visits into cards and fills the gaps that VisitCard doesn't handle. A time of
 * '08:30:00' is cut to '08:30', and a null or empty one becomes '--:--'. The city is joined on
 * only when there is an address. A visit without ordem_sequencia takes its place in the list, so
 * the third one shows 3, while a stored 0 is kept.
 */
function TodaysRoute() {
  const navigate = useNavigate();
  // On failure the visit counter in the heading is left out, since a count of 0 would read as a
  // day without visits.
  const route = useRoteirosDia();
  return (
    <Section
      title="Roteiro de Hoje"
      actions={!route.isError && <span>{route.data?.length ?? 0} visitas programadas</span>}
    >
      <QueryState query={route} loading={[0, 1].map((row) => <Skeleton key={row} height={70} mb="xs" />)}>
        {(visits) =>
          visits.length === 0 ? (
            <p className={styles.none}>Nenhuma visita programada para hoje</p>
          ) : (
            <div>
              {visits.map((visit, index) => (
                <VisitCard
                  key={visit.id}
                  clientName={visit.cliente_nome}
                  address={
                    visit.cliente_endereco
                      ? joinFilled([visit.cliente_endereco, visit.cliente_cidade], ' - ')
                      : 'Endereço não informado'
                  }
                  time={visit.hora_programada?.slice(0, 5) || '--:--'}
                  phone={visit.cliente_telefone || 'Sem telefone'}
                  status={visitStatusKind(visit.status)}
                  sequence={visit.ordem_sequencia ?? index + 1}
                  onClick={() => navigate('/roteiro')}
                />
              ))}
            </div>
          )
        }
      </QueryState>
    </Section>
  );
}
