/*
 * Shows how often customers objected in guided sales during a period, and which objections came
 * up. One query feeds the three figures, the bar chart and the list of suggested answers. The
 * chart and the list get the same shortened ranking, so they show the same objections in the same
 * order.
 */
import { Badge } from '@mantine/core';
import { IconMessageExclamation, IconPercentage, IconPlayerPlay } from '@tabler/icons-react';
import { BarChart } from '@/kit/charts/BarChart';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { formatPercentPoint, shareOf } from '@/shared/numbers';
import { useObjecoesAnalytics } from '../data/reports';
import type { DateRange } from '../rules/period';
import styles from './reports.module.css';

/**
 * Takes the first ten as they arrive; nothing is sorted here, so the ranking must come with the
 * most frequent first.
 */
const SHOWN = 10;
const LONGEST_LABEL = 40;
/**
 * A text of exactly 40 characters stays whole; one of 41 is cut to 40 and gets an ellipsis. This
 * is for the chart labels, and the list below the chart has the full wording.
 */
const shorten = (text: string) => (text.length > LONGEST_LABEL ? `${text.slice(0, LONGEST_LABEL)}…` : text);

/** What customers answer in guided talks, and what to say to it. */
export function ObjecoesReportTab({ dateRange }: { dateRange: DateRange }) {
  const analytics = useObjecoesAnalytics(dateRange);
  return (
    <QueryState query={analytics}>
      {({ total, execucoesComObjecao, totalExecucoes, ranking }) => (
        <>
          <KpiGrid>
            <KpiTile
              title="Objeções registradas"
              value={total}
              icon={IconMessageExclamation}
              tone="warning"
            />
            <KpiTile
              title="Execuções com objeção"
              description="Vendas guiadas em que o cliente objetou no período / vendas guiadas iniciadas no período."
              value={`${execucoesComObjecao} / ${totalExecucoes}`}
              icon={IconPlayerPlay}
              tone="accent"
            />
            <KpiTile
              title="Taxa de objeção"
              value={formatPercentPoint(shareOf(execucoesComObjecao, totalExecucoes))}
              icon={IconPercentage}
              tone="danger"
            />
          </KpiGrid>
          <Section title="Principais Objeções">
            {ranking.length === 0 ? (
              <p className={parts.quiet}>
                Nenhuma objeção registrada no período. Durante a Venda Guiada, marque as objeções apontadas
                pelo cliente para alimentar este relatório.
              </p>
            ) : (
              <Objections ranking={ranking.slice(0, SHOWN)} />
            )}
          </Section>
        </>
      )}
    </QueryState>
  );
}

/**
 * Taken from what the hook returns, so a changed field shows up here as a type error. NonNullable
 * removes the undefined that stands for data not yet loaded.
 */
type Ranking = NonNullable<ReturnType<typeof useObjecoesAnalytics>['data']>['ranking'];

/**
 * The place is simply the position in the list, so two objections with equal counts still get
 * different numbers.
 */
const Objections = ({ ranking }: { ranking: Ranking }) => (
  <>
    <BarChart
      label="Objeções mais frequentes"
      lying
      rows={ranking.map(({ objecao, count }) => ({ name: shorten(objecao), count }))}
      category="name"
      series={[{ key: 'count', label: 'Vezes', tone: 'warning' }]}
    />
    <ol className={styles.ranking}>
      {ranking.map(({ objecao_id, objecao, resposta_sugerida, playbook_nome, count }, index) => (
        <li key={objecao_id} className={styles.objection}>
          <div className={parts.toolbar}>
            <Badge variant="light">#{index + 1}</Badge>
            <strong>❝ {objecao}</strong>
            <Badge color="orange" variant="light">
              {count}×
            </Badge>
          </div>
          <p>→ {resposta_sugerida}</p>
          <span className={styles.quiet}>{playbook_nome}</span>
        </li>
      ))}
    </ol>
  </>
);
