/*
 * Puts the dashboard together from blocks that load on their own. The deal figures are read once
 * by the page and handed to both the headline and the forecast, so these two agree and wait
 * together. The goal, the counters and the next activities each run their own query within their
 * own section, so a slow or failed one leaves the others in place. All of it sits inside CrmPage,
 * which lets in only members of a company.
 */
import { Progress } from '@mantine/core';
import { IconChartLine, IconReceipt2, IconTargetArrow, IconTrophy } from '@tabler/icons-react';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { formatDayMonth, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { CrmPage } from '../../components/CrmPage';
import { useCrmCounters, useDealFigures, useMonthlyGoal, useUpcomingActivities } from '../data/dashboard';
import type { dealFigures, monthlyGoal } from '../rules/figures';
import styles from './CrmDashboardPage.module.css';

/**
 * Derived from the function, so a figure renamed in the rules shows up here as a type error.
 */
type Figures = ReturnType<typeof dealFigures>;

/** How the CRM company is doing, at a glance. */
export function CrmDashboardPage() {
  // Called outside CrmPage, so it runs even before the gate has let the member in; the hook stays
  // disabled until there is a company id.
  const figures = useDealFigures();
  return (
    <CrmPage title="Dashboard" subtitle="Visão geral do seu CRM">
      <QueryState query={figures}>
        {(deals) => (
          <>
            <Headline deals={deals} />
            <Forecast deals={deals} />
          </>
        )}
      </QueryState>
      <div className={styles.cards}>
        <MonthlyGoal />
        <Counters />
        <Upcoming />
      </div>
    </CrmPage>
  );
}

/**
 * The rate arrives as text with one decimal and gets only its percent sign here; the amounts are
 * still numbers and are formatted on the spot. The rate and the average ticket cover all time, not
 * a period.
 */
const Headline = ({ deals }: { deals: Figures }) => (
  <KpiGrid>
    <KpiTile
      title="Valor do Pipeline"
      description="Soma do valor de todas as oportunidades abertas no funil de vendas."
      icon={IconChartLine}
      value={formatMoney(deals.totalPipeline)}
      subtitle={`${deals.openCount} oportunidades abertas`}
    />
    <KpiTile
      title="Vendas Fechadas"
      description={'Valor total das oportunidades marcadas como "ganhas", desde o início.'}
      icon={IconTrophy}
      value={formatMoney(deals.wonValue)}
      subtitle={`${deals.wonCount} negócios ganhos`}
    />
    <KpiTile
      title="Taxa de Conversão"
      description="Percentual de oportunidades que foram convertidas em vendas fechadas."
      icon={IconTargetArrow}
      value={`${deals.conversionRate}%`}
      subtitle="Baseado em todos os negócios"
    />
    <KpiTile
      title="Ticket Médio"
      description="Valor médio das vendas fechadas. Calculado dividindo o valor total pelo número de negócios ganhos."
      icon={IconReceipt2}
      value={formatMoney(deals.avgTicket)}
      subtitle="Por negócio ganho"
    />
  </KpiGrid>
);

/**
 * Three views of the same open deals: weighted by chance, all won, and only the likely ones. Open
 * deals of 2000 with no chance entered and 100 at 70% give 1070, 2100 and 100. The 70% in the last
 * subtitle is written by hand and has to follow SAFE_PROBABILITY in the rules.
 */
const Forecast = ({ deals }: { deals: Figures }) => (
  <Section title="Forecast de Vendas">
    <div className={styles.forecast}>
      <KpiTile
        title="Valor Ponderado"
        value={formatMoney(deals.weightedValue)}
        subtitle="Baseado em probabilidade"
      />
      <KpiTile
        title="Cenário Otimista"
        tone="success"
        value={formatMoney(deals.totalPipeline)}
        subtitle="Todos os negócios fechados"
      />
      <KpiTile
        title="Cenário Conservador"
        tone="orange"
        value={formatMoney(deals.worstCase)}
        subtitle="Probabilidade ≥ 70%"
      />
    </div>
    <p className={parts.quiet}>{deals.openCount} oportunidades abertas no pipeline</p>
  </Section>
);

/**
 * A month without a goal is a normal answer, null, and gets a hint on where to set one.
 */
function MonthlyGoal() {
  const query = useMonthlyGoal();
  return (
    <Section title="Meta Mensal">
      <QueryState query={query}>
        {(goal) => (goal ? <Goal {...goal} /> : <p className={parts.quiet}>{NO_GOAL}</p>)}
      </QueryState>
    </Section>
  );
}

/**
 * Declared below the component that shows it, which works because it is read on rendering, when
 * the whole module has run.
 */
const NO_GOAL = 'Sem meta para este mês. Crie uma em Relatórios > Metas.';

function Goal({ target_value, achieved_value }: NonNullable<ReturnType<typeof monthlyGoal>>) {
  // A target of zero would divide by zero, so it counts as no progress. The text may pass 100
  // while the bar stops there: 150 won of 100 reads 150% on a full bar.
  const progress = target_value > 0 ? (achieved_value / target_value) * 100 : 0;
  return (
    <div className={styles.goal}>
      <div className={parts.line} data-spread>
        <span>Progresso</span>
        <strong>{Math.round(progress)}%</strong>
      </div>
      <Progress value={Math.min(100, progress)} size="lg" aria-label="Progresso da meta mensal" />
      <div className={parts.line} data-spread data-figures>
        <span>{formatMoney(achieved_value)}</span>
        <span>{formatMoney(target_value)}</span>
      </div>
    </div>
  );
}

/**
 * The counts become text for FactList; a zero is shown as "0" like any other number.
 */
function Counters() {
  const query = useCrmCounters();
  return (
    <Section title="Resumo">
      <QueryState query={query}>
        {({ contacts, conversations, activities }) => (
          <FactList
            facts={[
              ['Contatos', String(contacts)],
              ['Conversas Abertas', String(conversations)],
              ['Atividades Pendentes', String(activities)],
            ]}
          />
        )}
      </QueryState>
    </Section>
  );
}

/**
 * Handles the empty list itself, so the section keeps its title with a quiet line below.
 * Activities without a date are listed too, just without a time.
 */
function Upcoming() {
  const query = useUpcomingActivities();
  return (
    <Section title="Próximas Atividades">
      <QueryState query={query}>
        {(activities) =>
          activities.length === 0 ? (
            <p className={parts.quiet}>Nenhuma atividade pendente</p>
          ) : (
            <ul className={styles.activities}>
              {activities.map(({ id, title, due_date }) => (
                <li key={id}>
                  <span>{title}</span>
                  {due_date && (
                    <time dateTime={due_date}>
                      {formatDayMonth(due_date)} {formatTime(due_date)}
                    </time>
                  )}
                </li>
              ))}
            </ul>
          )
        }
      </QueryState>
    </Section>
  );
}
