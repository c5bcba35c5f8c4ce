/*
 * Lets a leader study the team's visits by seller and period. Both choices are turned into a list
 * of logins and a span of days, which feed the statistics and the visit list alike. The statistics
 * fill the counters and the first two tabs; the list tab runs its own paged query. An empty list
 * of logins goes round the statistics query and shows zeros.
 */
import { Button } from '@mantine/core';
import { IconCalendarOff, IconTrendingDown, IconTrendingUp } from '@tabler/icons-react';
import { useMemo } from 'react';
import { DataList } from '@/kit/lists/DataList';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { SelectField } from '@/kit/pickers/SelectField';
import { todayKey } from '@/shared/dates';
import { type LoginId, workLoginOf } from '@/shared/ids';
import { formatPercent } from '@/shared/numbers';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { useLeadershipTeam } from '../../frame/data/leader';
import type { Team } from '../../frame/rules/team';
import { VisitSummary, VisitsBySeller } from '../components/VisitFigures';
import { VisitListRow } from '../components/VisitListRow';
import { useTeamVisitStats, useTeamVisits } from '../data/teamVisits';
import {
  GOOD_CONVERSION_RATE,
  GOOD_VISIT_RATE,
  noVisits,
  periodDays,
  type TeamVisitStats,
  teamVisitStats,
  type VisitPeriod,
  visitPeriods,
} from '../rules/visitStats';

const help = {
  title: 'Análise de Visitas',
  description: 'Acompanhamento detalhado das visitas programadas e realizadas pela equipe.',
  items: [
    'Taxa de Visitação: % de visitas realizadas vs programadas',
    'Taxa de Conversão: % de visitas que geraram pedidos',
    'Motivos de não visita e sem venda para análise',
  ],
  tip: 'Taxa de visitação ideal: ≥80%. Taxa de conversão saudável: ≥60%.',
};

/**
 * Marks the choice of the whole team; it shares the value space of the seller ids, so it must not
 * equal one of them.
 */
const ALL = 'todos';
/**
 * Built from visitPeriods, so a period added there appears in the picker as well.
 */
const periods = Object.entries(visitPeriods).map(([value, { label }]) => ({ value, label }));

/**
 * Holds the two choices, which sit outside the team query and so stay usable while it loads. A
 * cleared picker hands over null, which falls back to the whole team or the current month.
 */
export function VisitAnalysisPage() {
  const team = useLeadershipTeam();
  const [seller, setSeller] = useAddressParam<string>('vendedor', ALL);
  const [period, setPeriod] = useAddressParam<VisitPeriod>('periodo', 'mes_atual');
  return (
    <LeadershipLayout
      title="Análise de Visitas"
      needsLeader
      subtitle="Monitore as visitas realizadas pela sua equipe"
      help={help}
      actions={
        <>
          <SelectField
            label="Vendedor"
            hideLabel
            placeholder="Vendedor"
            value={seller}
            onChange={(next) => setSeller(next ?? ALL)}
            options={[
              { value: ALL, label: 'Todos vendedores' },
              ...team.equipe.map(({ id, vendedor }) => ({ value: id as string, label: vendedor.nome })),
            ]}
          />
          <SelectField
            label="Período"
            hideLabel
            placeholder="Período"
            value={period}
            onChange={(next) => setPeriod((next ?? 'mes_atual') as VisitPeriod)}
            options={periods}
          />
        </>
      }
    >
      <QueryState query={team.query}>
        {(known) => <Visits team={known} seller={seller} period={period} />}
      </QueryState>
    </LeadershipLayout>
  );
}

function Visits({ team, seller, period }: { team: Team; seller: string; period: VisitPeriod }) {
  const days = periodDays(period, todayKey());
  // The whole team uses the list under comDesligados, while a single seller is looked up by id in
  // equipe and turned into a login. An id that isn't in equipe yields an empty list, not the whole
  // team.
  const logins = useMemo(
    () =>
      seller === ALL
        ? team.comDesligados.vendedorUserIds
        : team.equipe.flatMap(({ id, vendedor }) => (id === seller ? workLoginOf(vendedor) : [])),
    [team, seller],
  );
  const stats = useTeamVisitStats(logins, days);
  // Visits carry the login rather than the seller's id, so names are looked up by login. A visit
  // whose login isn't in equipe gets no name.
  const names = useMemo(
    () => new Map(team.equipe.map(({ vendedor }) => [workLoginOf(vendedor), vendedor.nome])),
    [team],
  );
  // Kept as a function because two paths use it: with computed zeros when there are no logins, and
  // as the render callback of the query otherwise.
  const tabs = (shown: TeamVisitStats) => (
    <>
      <Counters {...shown} />
      <AddressTabs
        label="Análise de Visitas"
        tabs={[
          { id: 'resumo', label: 'Resumo', content: <VisitSummary {...shown} /> },
          { id: 'vendedores', label: 'Por Vendedor', content: <VisitsBySeller {...shown} /> },
          { id: 'lista', label: 'Lista de Visitas', content: <VisitList {...{ logins, days, names }} /> },
        ]}
      />
    </>
  );
  // Somebody without a login has no visits, and nothing is asked for.
  return logins.length === 0 ? tabs(teamVisitStats(noVisits)) : <QueryState query={stats}>{tabs}</QueryState>;
}

/**
 * Uses the same limits as the table pills, but a rate below its limit turns red here, where the
 * pill stays neutral.
 */
function Counters(stats: TeamVisitStats) {
  // The const assertion keeps each row a tuple, so the value and limit stay numbers when taken
  // apart.
  const rates = [
    ['Taxa Visitação', stats.taxaVisitacao, GOOD_VISIT_RATE],
    ['Taxa Conversão', stats.taxaConversao, GOOD_CONVERSION_RATE],
  ] as const;
  return (
    <KpiGrid>
      <KpiTile title="Programadas" value={stats.totalProgramadas} />
      {rates.map(([title, value, good]) => (
        <KpiTile
          key={title}
          title={title}
          value={formatPercent(value, 0)}
          icon={value >= good ? IconTrendingUp : IconTrendingDown}
          tone={value >= good ? 'success' : 'danger'}
        />
      ))}
      <KpiTile title="Não Realizadas" value={stats.totalNaoRealizadas} tone="danger" />
    </KpiGrid>
  );
}

type ListProps = {
  logins: LoginId[];
  /**
   * Derived from periodDays, so the two can't drift apart.
   */
  days: ReturnType<typeof periodDays>;
  names: ReadonlyMap<LoginId | null, string>;
};

/**
 * Shows the pages loaded so far as one list; the button appears only while a further page is
 * expected.
 */
function VisitList({ logins, days, names }: ListProps) {
  const visits = useTeamVisits(logins, days);
  // Without logins the query is disabled and would never deliver data, so an empty list is put in
  // to let the 'nothing found' message appear.
  const query = logins.length > 0 ? visits : { ...visits, data: [] };
  return (
    <>
      <DataList
        query={query}
        itemKey={({ id }) => id}
        empty={{ icon: IconCalendarOff, title: 'Nenhuma visita encontrada no período' }}
        label="Lista de Visitas"
        renderItem={(visit) => <VisitListRow visit={visit} vendedor={names.get(visit.vendedor_id)} />}
      />
      {visits.hasNextPage && (
        <Button
          variant="default"
          fullWidth
          mt="sm"
          loading={visits.isFetchingNextPage}
          onClick={() => visits.fetchNextPage()}
        >
          Mostrar mais visitas
        </Button>
      )}
    </>
  );
}
