/*
 * Draws two charts side by side, credits against debits by month and the share of each movement
 * type. Each chart waits on its own query, so one can appear, or fail, without holding back the
 * other.
 */
import { Skeleton } from '@mantine/core';
import { BarChart } from '@/kit/charts/BarChart';
import type { RingSlice } from '@/kit/charts/chartParts';
import { RingChart } from '@/kit/charts/RingChart';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { formatCompactMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import styles from './flex.module.css';

/**
 * One group of bars. The chart finds its values by the names given in category and series, so a
 * renamed field must be renamed there too.
 */
type Month = { month: string; credits: number; debits: number };
type Props = { monthly: QueryLike<Month[]>; byType: QueryLike<RingSlice[]> };

/**
 * Shared by both charts; the fixed height holds their place while the figures load.
 */
const waiting = <Skeleton height={260} />;

export const FlexCharts = ({ monthly, byType }: Props) => (
  <div className={styles.pair}>
    <Section title="Créditos vs Débitos" description="Comparativo mensal de geração e consumo FLEX">
      <QueryState query={monthly} loading={waiting}>
        {(months) => (
          <BarChart
            label="Créditos e débitos por mês"
            rows={months}
            category="month"
            series={[
              { key: 'credits', label: 'Créditos', tone: 'success' },
              { key: 'debits', label: 'Débitos', tone: 'danger' },
            ]}
            format={formatCompactMoney}
            formatAxis={formatCompactMoney}
          />
        )}
      </QueryState>
    </Section>
    <Section title="Distribuição por Tipo" description="Proporção das movimentações FLEX">
      <QueryState query={byType} loading={waiting}>
        {(slices) => <RingChart label="Movimentações por tipo" slices={slices} format={formatCompactMoney} />}
      </QueryState>
    </Section>
  </div>
);
