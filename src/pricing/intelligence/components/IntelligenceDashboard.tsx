/*
 * Draws the sales intelligence dashboard: figure tiles on top, the revenue forecast beside the
 * pending events, and the customer clusters below. Each block calls its own data hooks and hands
 * the query to QueryState, together with a function that draws the loaded content. The blocks pass
 * nothing to one another. The one thing that comes from outside is the engine, which the forecast
 * block uses to start a new run and to show that one is going on.
 */
import { ActionIcon, Badge, Progress, Tooltip } from '@mantine/core';
import { IconInfoCircle, IconRefresh, IconTrendingDown, IconTrendingUp } from '@tabler/icons-react';
import { salesEventKind } from '@/customers/actions/components/salesEventKind';
import { actionPriorityTone } from '@/customers/actions/rules/recommendedActions';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDate, formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatPercentFixed } from '@/shared/numbers';
import { joinFilled } from '@/shared/text';
import { waitFor } from '../../components/waitFor';
import {
  MOST_EVENTS,
  useCustomerClusters,
  useExecutiveSnapshot,
  useForecasts,
  useSalesEvents,
} from '../data/intelligence';
import { clusterColour } from './clusterColour';
import type { Engine } from './engine';
import styles from './intelligence.module.css';

/**
 * The engine is only handed on to Forecast; the other three blocks take no props.
 */
export const IntelligenceDashboard = ({ engine }: { engine: Engine }) => (
  <div className={styles.stack}>
    <Figures />
    <div className={styles.halves}>
      <Forecast engine={engine} />
      <Events />
    </div>
    <Clusters />
  </div>
);

/**
 * Joins two sources: the executive snapshot gives revenue, ticket and adoption, and the clusters
 * give the risk count and a second choice for the client total. waitFor turns both queries into
 * the single one QueryState takes. The render function ignores its argument and reads the two
 * queries directly, which is why the reads here allow for missing data.
 */
function Figures() {
  const snapshot = useExecutiveSnapshot();
  const clusters = useCustomerClusters();
  return (
    <QueryState query={waitFor(snapshot, clusters)}>
      {() => {
        // Can be empty even here: the money and adoption tiles then show zero, and the closing
        // paragraph asks the user to press Atualizar instead of giving a calculation time.
        const figures = snapshot.data;
        // Adds up the customers of the given clusters, or of all loaded ones when called without
        // an argument: clusters of 12 and 30 give 42. The default also applies to an undefined
        // argument, but atRisk passes that only when clusters.data is missing, and the default is
        // then an empty list, so the sum is 0.
        const sizeOf = (all = clusters.data ?? []) =>
          all.reduce((sum, { total_clientes }) => sum + total_clientes, 0);
        // Counts customers, not clusters: two flagged clusters of 8 and 5 show as 13 em risco.
        const atRisk = sizeOf(clusters.data?.filter(({ risco_churn }) => risco_churn));
        // Has no default, because zero is a real result: it shows in green with a plus sign, while
        // null or undefined fails the typeof test and leaves the tile without a subtitle.
        const change = figures?.variacao_faturamento;
        // A percentage on the 0 to 100 scale, not a ratio: 42.6 reads as 43% in the tile, while
        // the progress bar gets the unrounded 42.6.
        const adoption = figures?.taxa_adocao_sugestoes ?? 0;
        // The client total uses || where the other tiles use ??, so a stored 0 also gives way to
        // the sum over the clusters.
        return (
          <div>
            <KpiGrid>
              <KpiTile
                title="Faturamento"
                description="O previsto é a parte do mês que cabe aos dias já passados."
                value={formatMoney(figures?.faturamento_realizado ?? 0)}
                subtitle={
                  typeof change === 'number' && (
                    <span style={{ color: change < 0 ? 'var(--danger)' : 'var(--success)' }}>
                      {change >= 0 && '+'}
                      {formatPercentFixed(change)} vs previsto
                    </span>
                  )
                }
              />
              <KpiTile
                title="Clientes Ativos"
                value={figures?.total_clientes_ativos || sizeOf()}
                subtitle={`${atRisk} em risco`}
              />
              <KpiTile title="Ticket Médio" value={formatMoney(figures?.ticket_medio ?? 0)} />
              <KpiTile
                title="Adoção Sugestões"
                value={`${adoption.toFixed(0)}%`}
                subtitle={<Progress value={adoption} aria-label="Adoção Sugestões" />}
              />
            </KpiGrid>
            <p className={parts.quiet} style={{ marginTop: 8 }}>
              {figures
                ? `Calculado em ${formatDateTime(figures.calculado_em)} com os pedidos deste mês; clientes ativos compraram nos últimos 90 dias.`
                : 'Os números deste mês ainda não foram calculados. Toque em Atualizar.'}
            </p>
          </div>
        );
      }}
    </QueryState>
  );
}

/**
 * Caps the rows drawn, not the rows asked for: useForecasts is called without it. With only two
 * months loaded, both are shown.
 */
const SHOWN_MONTHS = 3;

/**
 * Fixed text: nothing in it is read from the engine, so a change in how forecasts are calculated
 * has to be written here by hand.
 */
const forecastHelp = (
  <>
    <b>O que é Forecast?</b>
    <br />
    Previsão de faturamento baseada em análise histórica de vendas.
    <br />
    <b>Fórmula:</b>
    <br />
    Média ponderada dos últimos 6 meses + ajuste sazonal + tendência de crescimento. Intervalo (min-max)
    representa 95% de confiança estatística.
  </>
);

/**
 * The refresh button starts the engine with 'forecast', and its spinner follows engine.isPending,
 * so it also turns for a run of the same engine object that was started elsewhere. Only 'subindo'
 * and 'descendo' draw a trend icon; other values leave the row without one. A missing lower or
 * upper bound is shown as zero money.
 */
function Forecast({ engine }: { engine: Engine }) {
  const forecasts = useForecasts('geral');
  // The first row's time speaks for the whole list. It is undefined while loading or with no rows,
  // and the section then has no description.
  const madeAt = forecasts.data?.[0]?.calculado_em;
  return (
    <Section
      title={
        <>
          Forecast{' '}
          <Tooltip
            label={forecastHelp}
            multiline
            maw={300}
            events={{ hover: true, focus: true, touch: true }}
          >
            <IconInfoCircle size={16} role="img" aria-label="O que é Forecast?" tabIndex={0} />
          </Tooltip>
        </>
      }
      description={madeAt && `Calculado em ${formatDateTime(madeAt)} com os pedidos dos meses anteriores`}
      actions={
        <ActionIcon
          aria-label="Atualizar forecast"
          title="Atualizar forecast"
          loading={engine.isPending}
          onClick={() => engine.mutate('forecast')}
        >
          <IconRefresh size={19} aria-hidden />
        </ActionIcon>
      }
    >
      <QueryState query={forecasts} empty={{ title: 'Nenhum forecast disponível' }}>
        {(months) => (
          <ul className={`${styles.rows} ${styles.months}`}>
            {months.slice(0, SHOWN_MONTHS).map((month) => (
              <li key={month.id}>
                {month.tendencia === 'subindo' && (
                  <IconTrendingUp color="var(--success)" role="img" aria-label="Subindo" />
                )}
                {month.tendencia === 'descendo' && (
                  <IconTrendingDown color="var(--danger)" role="img" aria-label="Descendo" />
                )}
                <div className={styles.main}>
                  {month.periodo_referencia}
                  <p className={parts.quiet}>{month.confianca}</p>
                </div>
                <div className={styles.amount}>
                  <strong>{formatMoney(month.valor_previsto)}</strong>
                  <p className={parts.quiet}>
                    {formatMoney(month.valor_min ?? 0)} - {formatMoney(month.valor_max ?? 0)}
                  </p>
                </div>
              </li>
            ))}
          </ul>
        )}
      </QueryState>
    </Section>
  );
}

/**
 * The badge counts the loaded rows, so when the count equals MOST_EVENTS a plus sign tells that
 * there may be more. The double negation turns a length of 0 into false, since React would print
 * the 0. A priority that actionPriorityTone does not know still gets a pill, in the neutral tone.
 */
function Events() {
  const events = useSalesEvents('pendente');
  return (
    <Section
      title="Eventos Pendentes"
      description="Encontrados nos pedidos de cada cliente"
      actions={
        !!events.data?.length && (
          <Badge color="red">
            {events.data.length}
            {events.data.length === MOST_EVENTS && '+'}
          </Badge>
        )
      }
    >
      <QueryState query={events} empty={{ title: 'Nenhum evento pendente' }}>
        {(all) => (
          // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reached by keyboard
          <ul className={styles.events} tabIndex={0} aria-label="Eventos Pendentes">
            {all.map((event) => {
              // Renamed to Icon because JSX takes a lowercase tag for an HTML element. The label
              // becomes the icon's accessible name, as the row does not write the kind out.
              const { icon: Icon, label } = salesEventKind(event.tipo_evento);
              return (
                <li key={event.id}>
                  <Icon size={20} role="img" aria-label={label} />
                  <div className={styles.main}>
                    {event.titulo}
                    <p className={parts.quiet}>
                      {joinFilled([event.cliente?.nome, formatDate(event.created_at)], ' · ')}
                    </p>
                  </div>
                  {event.prioridade && (
                    <StatusPill
                      size="sm"
                      tone={actionPriorityTone[event.prioridade] ?? 'neutral'}
                      label={event.prioridade}
                    />
                  )}
                </li>
              );
            })}
          </ul>
        )}
      </QueryState>
    </Section>
  );
}

/**
 * The colour is set per tile: clusterColour turns the cluster's cor into an inline style, while
 * the dot inside carries only a class.
 */
function Clusters() {
  const clusters = useCustomerClusters();
  // Stands for all clusters, so rows calculated at different times would still show just the first
  // one's time.
  const madeAt = clusters.data?.[0]?.calculado_em;
  return (
    <Section
      title="Segmentação de Clientes"
      description={madeAt && `Calculada em ${formatDateTime(madeAt)} com os pedidos dos últimos 12 meses`}
    >
      <QueryState query={clusters} empty={{ title: 'Execute a clusterização para segmentar clientes' }}>
        {(all) => (
          <div className={styles.grid}>
            {all.map((cluster) => (
              <div key={cluster.id} className={styles.cluster} style={clusterColour(cluster.cor)}>
                <span className={parts.line}>
                  <span className={styles.dot} aria-hidden /> {cluster.nome}
                </span>
                <strong>{cluster.total_clientes}</strong>
                <span className={parts.quiet}>{formatMoney(cluster.valor_total_periodo)}</span>
              </div>
            ))}
          </div>
        )}
      </QueryState>
    </Section>
  );
}
