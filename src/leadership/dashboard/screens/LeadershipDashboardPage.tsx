/*
 * Builds the leader's start page: a greeting, the team's figures for the month, exceptions,
 * today's appointments, the month-end projection and the company's battleship chart. The page
 * first settles who is looking and whether there is a team, and only then mounts Cockpit, so the
 * queries of the cards wait for that answer. Inside Cockpit a single month query supplies Figures
 * and the projection, while the other cards fetch for themselves.
 */
import { Button, Group, Progress, SimpleGrid, Stack, Text } from '@mantine/core';
import { IconAlertTriangle, IconTrendingUp, IconUsersGroup } from '@tabler/icons-react';
import { AdminHint } from '@/access/components/AdminHint';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { useAgendaSupervisor } from '@/leadership/agenda/data/appointments';
import { monthAround } from '@/leadership/frame/rules/month';
import { BattleshipCard } from '@/reports/analytics/components/BattleshipCard';
import { formatTime, todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatPercent, wholePercentReached } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { countOf } from '@/shared/text';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { ViewAsLeaderPicker } from '../../frame/components/ViewAsLeaderPicker';
import { useCurrentLeader, useLeadershipTeam } from '../../frame/data/leader';
import { MonthCloseProjectionCard } from '../../team/components/MonthCloseProjectionCard';
import { useTeamMonth } from '../../team/data/performance';
import type { leadershipStats } from '../../team/rules/performance';
import { ExceptionsCard } from '../components/ExceptionsCard';
import { TodaysAppointments } from '../components/TodaysAppointments';

const help = {
  title: 'Dashboard de Liderança',
  description: 'Visão consolidada do desempenho da sua equipe comercial.',
  items: [
    'KPIs de vendas, meta e pedidos em tempo real',
    'Alertas de exceções que precisam de atenção',
    'Compromissos do dia e projeção de fechamento',
  ],
  tip: 'Clique nos cards para acessar os detalhes de cada área.',
};

/**
 * A cargo that is missing or not listed here is shown as "Vendedor" where this is read.
 */
const cargoNames: Record<string, string> = {
  diretor: 'Diretor',
  gerente: 'Gerente',
  coordenador: 'Coordenador',
};

/**
 * Built once on loading, as creating a formatter is costly; formatToday reads the clock at each
 * call, so the text still follows the date.
 */
const today = new Intl.DateTimeFormat('pt-BR', { weekday: 'long', day: '2-digit', month: 'short' });
/**
 * Drops the locale's own separators and the dot of the short month, then joins the parts again.
 * "segunda-feira, 05 de jan." becomes "segunda-feira 05 jan", and the last replace, which has no g
 * flag, turns just the first space into a comma and space: "segunda-feira, 05 jan".
 */
const formatToday = () =>
  today
    .formatToParts(new Date())
    .filter(({ type }) => type !== 'literal')
    .map(({ value }) => value.replace('.', ''))
    .join(' ')
    .replace(/ /, ', ');

/**
 * The body is chosen in order: no lider gives the message with the leader picker, a team of zero
 * gives the message about the hierarchy, and anything else gives Cockpit. Viewing as another
 * leader skips both messages, so an empty team then still shows the dashboard.
 */
export function LeadershipDashboardPage() {
  const { lider, isLideranca, isViewingAs, isLoading } = useCurrentLeader();
  const team = useLeadershipTeam();
  const isPhone = useIsPhone();
  // Undefined until the team has been read. The pill tests for that and not for truthiness, so a
  // known 0 is still shown but an unknown size is not.
  const size = team.query.data?.totalSubordinados;
  return (
    <LeadershipLayout
      title="Dashboard"
      subtitle={
        <>
          <strong>{isLoading ? 'Olá!' : `Olá, ${lider?.nome.split(' ')[0] ?? 'Líder'}!`}</strong>
          <br />
          {formatToday()}
        </>
      }
      help={help}
      actions={
        isLideranca &&
        !isPhone &&
        size !== undefined && (
          <StatusPill tone="neutral" label={countOf(size, 'subordinado', 'subordinados')} />
        )
      }
    >
      {!lider && !isViewingAs ? (
        <MessageCard
          icon={IconAlertTriangle}
          tone="warning"
          title="Usuário não encontrado na estrutura comercial"
          text={
            <>
              Você não está cadastrado como vendedor na estrutura comercial.{' '}
              <AdminHint
                ask="Solicite ao administrador que vincule seu usuário a um vendedor."
                deed="Vincular vendedores a usuários"
                to="/admin?section=vendedores"
              />
            </>
          }
          actions={<ViewAsLeaderPicker isInPage />}
        />
      ) : (
        <QueryState query={team.query}>
          {({ totalSubordinados }) =>
            totalSubordinados === 0 && !isViewingAs ? (
              <MessageCard
                icon={IconUsersGroup}
                title="Nenhum subordinado vinculado"
                text={
                  <>
                    Você não possui vendedores subordinados na estrutura comercial.{' '}
                    <AdminHint
                      ask='Solicite ao administrador que configure a hierarquia no módulo "Estrutura Comercial".'
                      deed="Configurar a estrutura comercial"
                      to="/admin?section=estrutura-comercial"
                    />
                  </>
                }
                actions={
                  lider && (
                    <StatusPill
                      tone="neutral"
                      label={`Seu cargo: ${cargoNames[lider.cargo ?? ''] ?? 'Vendedor'}`}
                    />
                  )
                }
              />
            ) : (
              <Cockpit />
            )
          }
        </QueryState>
      )}
    </LeadershipLayout>
  );
}

/**
 * The month query is held here and passed down, so pressing "Atualizar" renews the figures, the
 * time and the projection together. ExceptionsCard and TodaysAppointments take no part in that
 * refetch.
 */
function Cockpit() {
  // Its data stays available during a refetch, so the row with the time remains while the button
  // spins. dataUpdatedAt is the moment of the last successful read in milliseconds; a failed
  // refresh does not move the time shown.
  const month = useTeamMonth();
  return (
    <>
      <QueryState query={month}>{({ stats }) => <Figures {...stats} />}</QueryState>
      {month.data && (
        <Group justify="flex-end" gap={4} mt={-8}>
          <Text size="sm" c="dimmed">
            Atualizado às {formatTime(new Date(month.dataUpdatedAt).toISOString())}
          </Text>
          <Button
            variant="subtle"
            size="compact-sm"
            loading={month.fetchStatus === 'fetching'}
            onClick={() => month.refetch()}
          >
            Atualizar
          </Button>
        </Group>
      )}
      <SimpleGrid cols={{ base: 1, md: 2 }} style={{ alignItems: 'start' }}>
        <Stack gap="md">
          <ExceptionsCard />
          <TodaysAppointments />
        </Stack>
        <MonthCloseProjectionCard query={month} />
      </SimpleGrid>
      <Section title="Batalha Naval - Positivação da empresa">
        <BattleshipCard vendedorId={null} />
      </Section>
    </>
  );
}

/** Days in the field with a salesperson, this month. */
function Accompanied() {
  const { vendedorId } = useCurrentLeader();
  // The range covers the month around today, so the count starts over when a new month begins.
  const { primeiro, ultimo } = monthAround(todayKey());
  const { data } = useAgendaSupervisor(vendedorId, primeiro, ultimo);
  // Counts concluded appointments that name a salesperson; two on the same day add two. While data
  // is missing, done stays undefined and the tile shows a dash, whereas a month that was read and
  // has none shows 0.
  const done = data?.filter(({ status, vendedor_id }) => status === 'concluida' && vendedor_id !== null);
  return <KpiTile title="Acompanhamentos" value={done?.length ?? '—'} />;
}

/**
 * The props are whatever leadershipStats returns, so renaming a figure there fails to compile
 * here. Below desktop width the second grid is not mounted at all, and Accompanied asks for no
 * appointments.
 */
function Figures(stats: ReturnType<typeof leadershipStats>) {
  const isBelowDesktop = useIsBelowDesktop();
  // The tones compare the unrounded percentage: 99.6 is still a warning and 100 is a success. At
  // 130 the bar stops at 100, its full width, while the tile's number is worked out from the
  // uncapped value.
  const { metaAtingida } = stats;
  return (
    <>
      <KpiGrid>
        <KpiTile title="Vendas" value={formatMoney(stats.totalVendas)} description={salesCounted.goal} />
        <KpiTile
          title="Meta"
          value={formatPercent(wholePercentReached(metaAtingida))}
          tone={metaAtingida >= 100 ? 'success' : 'warning'}
          icon={isBelowDesktop ? undefined : IconTrendingUp}
          subtitle={
            !isBelowDesktop && (
              <Progress
                value={Math.min(100, metaAtingida)}
                color={metaAtingida >= 100 ? 'green' : undefined}
                size="sm"
                mt={6}
                aria-label="Meta"
              />
            )
          }
        />
        <KpiTile title="Pedidos" value={stats.totalPedidos} />
        <KpiTile title="Equipe" value={stats.vendedoresAtivos} />
      </KpiGrid>
      {!isBelowDesktop && (
        <KpiGrid>
          <KpiTile title="Visitas" value={stats.visitasRealizadas} />
          <KpiTile title="Conversão" value={formatPercent(stats.taxaConversao, 1)} />
          <KpiTile title="Taxa Visitação" value={formatPercent(stats.taxaVisitacao, 1)} />
          <Accompanied />
        </KpiGrid>
      )}
    </>
  );
}
