/*
 * Two queries feed the pipeline report. The tab runs the period's report once and hands its result
 * to the summary tiles, the loss reasons and the sellers, while the two stage cards fetch the
 * company's stages themselves and pay no heed to the date range. Rates, averages and changes are
 * worked out here from the backend's sums through the helpers in `figures`. Lists are drawn in the
 * order the backend sends them, so the first funnel stage and the top seller are whatever comes
 * first; just the list of slowest stages is sorted here.
 */
import { Progress } from '@mantine/core';
import { IconCoin, IconPercentage, IconReceipt, IconUserPlus } from '@tabler/icons-react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { BarChart } from '@/kit/charts/BarChart';
import { toneAt } from '@/kit/charts/chartParts';
import { RingChart } from '@/kit/charts/RingChart';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDate } from '@/shared/dates';
import { formatCompactMoney, formatMoney, formatMoneyBrief } from '@/shared/money';
import { formatPercentPoint, shareOf } from '@/shared/numbers';
import { useCrmPipelineMetrics, useCrmReport } from '../data/reports';
import {
  averageOf,
  type CrmReport,
  changeOf,
  type LossReason,
  type SellerPerformance,
  winRate,
} from '../rules/figures';
import type { DateRange } from '../rules/period';
import styles from './reports.module.css';
import { StageBars } from './StageBars';

/** Where deals stop, why they are lost, and who sells. */
export function PipelineReportTab({ dateRange }: { dateRange: DateRange }) {
  // The company is needed for the select alone, which offers one option, or none until a company
  // is there. The queries find their company id on their own.
  const { company } = useCrmCompany();
  // One query result serves both `QueryState` blocks below, so the tiles and the cards show
  // figures of the same answer. The second block passes an empty span as its loading view, which
  // leaves the visible waiting state to the first.
  const report = useCrmReport(dateRange);
  return (
    <>
      <div className={parts.toolbar}>
        <SelectField
          label="Pipeline"
          hideLabel
          placeholder="Selecione um pipeline"
          options={company ? [{ value: company.id, label: 'Pipeline Principal' }] : []}
          value={company?.id ?? null}
          onChange={() => {}}
        />
        <span className={parts.quiet}>
          Período: {formatDate(dateRange.start)} - {formatDate(dateRange.end)}
        </span>
      </div>
      <QueryState query={report}>{(found) => <SummaryTiles report={found} />}</QueryState>
      <div className={styles.cards}>
        <StageCards />
        <QueryState query={report} loading={<span />}>
          {({ lossReasons, sellers }) => (
            <>
              <LossReasonsCard reasons={lossReasons} />
              <SellerPerformanceCard sellers={sellers} />
            </>
          )}
        </QueryState>
      </div>
    </>
  );
}

/**
 * The conversion here divides won deals by all deals created, open ones included, whereas
 * `winRate` on the seller card divides by won plus lost. With 3 won, 2 lost and 5 open, this tile
 * says 30% and a seller holding all ten deals would show 60%. The two figures are not meant to
 * agree.
 */
function SummaryTiles({ report }: { report: CrmReport }) {
  const { total, won, wonValue, previousWonValue, leadsCount, activitiesCount } = report;
  // `changeOf` answers 0 when nothing was won before, and 0 takes the upward branch below: green,
  // with an arrow and a plus sign. Only a change under 0 turns red and drops the plus, so 150
  // after 100 reads as a rise of 50, and 80 after 100 as a fall of 20.
  const change = changeOf(wonValue, previousWonValue);
  return (
    <KpiGrid>
      <KpiTile
        title="Valor Total Ganho"
        description="Valor dos negócios criados no período que já foram ganhos."
        value={formatMoneyBrief(wonValue)}
        icon={IconCoin}
        subtitle={
          <>
            <b style={{ color: change < 0 ? 'var(--danger)' : 'var(--success)' }}>
              {change < 0 ? '↓ ' : '↑ +'}
              {formatPercentPoint(change)}
            </b>{' '}
            vs mês anterior
          </>
        }
      />
      <KpiTile
        title="Taxa de Conversão"
        description="Negócios ganhos entre todos os criados no período, também os que continuam abertos."
        value={formatPercentPoint(shareOf(won, total))}
        icon={IconPercentage}
        subtitle={`${won} de ${total} oportunidades`}
      />
      <KpiTile
        title="Ticket Médio"
        value={formatMoneyBrief(averageOf(wonValue, won))}
        icon={IconReceipt}
        subtitle="Por negócio fechado"
      />
      <KpiTile
        title="Novos Leads"
        description="Leads inteligentes criados no período que não viraram negócio."
        value={leadsCount}
        icon={IconUserPlus}
        subtitle={`${activitiesCount} atividades realizadas`}
      />
    </KpiGrid>
  );
}

/**
 * Both stage cards show this same message when the stages come back empty.
 */
const NOTHING = { title: 'Nenhum dado disponível' };

/**
 * The funnel has two scales. The percentage at the end of a bar compares a stage with the first
 * one, which is set to 100 even if its count is 0, while the bar's width compares it with the
 * largest stage. Counts of 10, 15 and 5 therefore read 100%, 150% and 50%, with the second bar the
 * widest. Reordering the stages changes every percentage, since the first one is the base.
 */
function StageCards() {
  // Called once for both sections, so the funnel and the days card rest on the same rows.
  const metrics = useCrmPipelineMetrics();
  // Starting from 0 makes an empty list add up to 0 instead of throwing, as `reduce` without a
  // start value would.
  const sumOf = (values: number[]) => values.reduce((sum, value) => sum + value, 0);
  return (
    <>
      <Section title="Funil de Conversão" description="Todos os negócios da empresa, no estágio de hoje">
        <QueryState query={metrics} empty={NOTHING}>
          {(stages) => (
            <>
              <StageBars
                label="Negócios por estágio"
                bars={stages.map(({ stage_id, stage_name, stage_color, count, total_value }, index) => ({
                  id: stage_id,
                  name: stage_name,
                  color: stage_color,
                  size: count,
                  text: `${count} oportunidades · ${formatMoneyBrief(total_value)}`,
                  end: formatPercentPoint(index === 0 ? 100 : shareOf(count, stages[0]!.count)),
                }))}
              />
              <FigureRow
                plain
                figures={[
                  {
                    key: 'count',
                    title: 'Total de Oportunidades',
                    value: sumOf(stages.map(({ count }) => count)),
                  },
                  {
                    key: 'value',
                    title: 'Valor Total no Pipeline',
                    value: formatMoneyBrief(sumOf(stages.map(({ total_value }) => total_value))),
                  },
                  {
                    key: 'days',
                    title: 'Tempo Médio por Estágio',
                    value: `${Math.round(
                      averageOf(
                        sumOf(stages.map(({ avg_days_in_stage }) => avg_days_in_stage)),
                        stages.length,
                      ),
                    )}d`,
                  },
                ]}
              />
            </>
          )}
        </QueryState>
      </Section>
      <Section
        title="Tempo Médio por Estágio"
        description="Dias entre a criação e a última mudança de cada negócio"
      >
        <QueryState query={metrics} empty={NOTHING}>
          {(stages) => {
            // Adds up the stages' averages, so each stage weighs the same however many deals it
            // holds. Averages of 10 and 20 days give 30 in total and a mean of 15, even if the
            // first stage has fifty deals and the second has one.
            const days = sumOf(stages.map(({ avg_days_in_stage }) => avg_days_in_stage));
            // The copy matters: `sort` works in place and would otherwise reorder the query's own
            // array, which the funnel and the bars below read in stage order. Ties keep that
            // order, and fewer than three stages simply give a shorter list.
            const slowest = [...stages].sort((a, b) => b.avg_days_in_stage - a.avg_days_in_stage).slice(0, 3);
            return (
              <>
                <StageBars
                  label="Dias por estágio"
                  bars={stages.map(({ stage_id, stage_name, stage_color, count, avg_days_in_stage }) => ({
                    id: stage_id,
                    name: stage_name,
                    color: stage_color,
                    size: avg_days_in_stage,
                    text: `${avg_days_in_stage} dias · ${count} oportunidades`,
                  }))}
                />
                <FigureRow
                  plain
                  figures={[
                    { key: 'all', title: 'Dias Totais no Ciclo', value: days },
                    {
                      key: 'mean',
                      title: 'Média por Estágio',
                      value: Math.round(averageOf(days, stages.length)),
                    },
                  ]}
                />
                <ol className={styles.bars} aria-label="Estágios mais lentos">
                  {slowest.map(({ stage_id, stage_name, stage_color, avg_days_in_stage }, index) => (
                    <li key={stage_id} className={styles.barHead}>
                      <span className={styles.dotted}>
                        <i style={{ background: stage_color }} />
                        {index === 0 && '🐢 '}
                        {stage_name}
                      </span>
                      <span>{avg_days_in_stage} dias</span>
                    </li>
                  ))}
                </ol>
              </>
            );
          }}
        </QueryState>
      </Section>
    </>
  );
}

/**
 * Reasons past the eighth get no slice, though they still count in the totals and in the whole
 * that each share is measured against.
 */
const MOST_SLICES = 8;
/**
 * Goes to the ring as its `listed` number. Keep it no higher than `MOST_SLICES`, or it asks for
 * more entries than there are slices.
 */
const LISTED_REASONS = 6;

/**
 * Nothing is sorted here, so the slices that survive the cut are the first ones the backend sent.
 * An empty list shows a sentence in place of the chart and the totals.
 */
function LossReasonsCard({ reasons }: { reasons: readonly LossReason[] }) {
  // Summed over all reasons before the cut to `MOST_SLICES`, because it serves as the ring's
  // whole, its middle text and the base of each share. Counts of 6, 3 and 1 make 10, so the first
  // reason is 60% of the total.
  const count = reasons.reduce((sum, reason) => sum + reason.count, 0);
  const value = reasons.reduce((sum, { total_value }) => sum + total_value, 0);
  return (
    <Section
      title="Análise de Motivos de Perda"
      description="Negócios criados no período e perdidos com um motivo"
    >
      {reasons.length === 0 ? (
        <p className={parts.quiet}>Nenhuma oportunidade perdida no período</p>
      ) : (
        <>
          <RingChart
            label="Motivos de perda"
            slices={reasons.slice(0, MOST_SLICES).map(({ reason, ...found }, index) => ({
              name: reason,
              value: found.count,
              tone: toneAt(index),
              about: [
                `Quantidade: ${found.count}`,
                `Valor perdido: ${formatMoney(found.total_value)}`,
                `${formatPercentPoint(shareOf(found.count, count))} do total`,
              ],
            }))}
            whole={count}
            listed={LISTED_REASONS}
            formatShare={(share) => formatPercentPoint(share)}
            middle={String(count)}
          />
          <FigureRow
            plain
            figures={[
              { key: 'count', title: 'Total Perdido', value: count, tone: 'danger' },
              { key: 'value', title: 'Valor Total Perdido', value: formatMoneyBrief(value), tone: 'danger' },
            ]}
          />
        </>
      )}
    </Section>
  );
}

/** A bar's colour tells how well its seller closes. */
const closing = [
  { key: 'high', label: 'Conversão de 60% ou mais', tone: 'success', from: 60 },
  { key: 'middle', label: 'Conversão de 40% a 60%', tone: 'warning', from: 40 },
  { key: 'low', label: 'Conversão abaixo de 40%', tone: 'danger', from: 0 },
] as const;

/**
 * Shortens the ranking only; the chart above it draws a bar for each seller.
 */
const SHOWN_SELLERS = 5;

/**
 * Places follow the order of the incoming list: index 0 gets the trophy, index 1 gets #2. If the
 * backend's order changed, the ranking would change with it, as no value is compared here.
 */
function SellerPerformanceCard({ sellers }: { sellers: readonly SellerPerformance[] }) {
  return (
    <Section title="Performance por Vendedor" description="Valor ganho nos negócios criados no período">
      {sellers.length === 0 ? (
        <p className={parts.quiet}>Nenhum dado de vendas no período</p>
      ) : (
        <>
          <BarChart
            label="Valor ganho por vendedor"
            height={200}
            stacked
            rows={sellers.map((seller) => {
              // `closing` has to run from the highest `from` to the lowest, because `find` stops
              // at the first band that fits. A rate of 60 lands in `high`, 59.9 in `middle` and 39
              // in `low`. The last band starts at 0, which is what lets the `!` hold for a rate
              // that can't be negative.
              const band = closing.find(({ from }) => winRate(seller) >= from)!.key;
              // The chart has a series per band, and a seller's value goes into just one of them,
              // the others staying undefined. Stacked, they make one bar in the colour of that
              // band.
              const valueIn = (key: string) => (key === band ? seller.total_value : undefined);
              // `high`, `middle` and `low` must match the keys in `closing`, which the chart takes
              // as its series. A renamed or added band needs its field here too.
              return {
                name: seller.user_name.split(' ')[0]!,
                about: [
                  seller.user_name,
                  `Valor: ${formatMoney(seller.total_value)}`,
                  `Ganhos: ${seller.deals_won}`,
                  `Perdidos: ${seller.deals_lost}`,
                  `Taxa de Conversão: ${formatPercentPoint(winRate(seller))}`,
                ],
                high: valueIn('high'),
                middle: valueIn('middle'),
                low: valueIn('low'),
              };
            })}
            category="name"
            series={closing}
            about={({ about }) => about}
            format={formatMoney}
            formatAxis={formatCompactMoney}
          />
          <ol className={styles.ranking}>
            {sellers.slice(0, SHOWN_SELLERS).map((seller, index) => (
              <li key={seller.user_id} className={styles.seller}>
                <span className={styles.place}>{index === 0 ? '🏆' : `#${index + 1}`}</span>
                <span className={parts.line}>
                  <PersonAvatar name={seller.user_name} size={32} />
                  {seller.user_name}
                </span>
                <span className={styles.end}>
                  <b>{formatMoneyBrief(seller.total_value)}</b>
                  <div className={styles.quiet}>
                    {seller.deals_won}W / {seller.deals_lost}L
                  </div>
                </span>
                <span className={`${styles.meter} ${styles.barLine}`}>
                  <Progress value={winRate(seller)} flex={1} aria-label="Taxa de conversão" />
                  <span className={styles.share}>{formatPercentPoint(winRate(seller), 0)}</span>
                </span>
              </li>
            ))}
          </ol>
        </>
      )}
    </Section>
  );
}
