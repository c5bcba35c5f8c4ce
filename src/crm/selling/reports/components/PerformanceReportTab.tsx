/*
 * Shows how the deals created in a period turned out, first as totals and then for each seller.
 * One report supplies both, and the helpers from the rules derive rates and averages from its
 * counts. Conversion is measured against closed deals, so open ones weigh on neither the overall
 * rate nor a seller's. The ranking is shown in the order in which the report delivers it.
 */
import { Badge, Progress } from '@mantine/core';
import { IconCoin, IconPercentage, IconReceipt, IconTargetArrow } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint, shareOf } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import { useCrmReport } from '../data/reports';
import { averageOf, type SellerPerformance, topConverter, winRate } from '../rules/figures';
import type { DateRange } from '../rules/period';
import styles from './reports.module.css';

/** Who closes the deals that were created in a period. */
export function PerformanceReportTab({ dateRange }: { dateRange: DateRange }) {
  const report = useCrmReport(dateRange);
  return (
    <QueryState query={report}>
      {({ total, won, lost, wonValue, sellers }) => {
        // Three won and one lost out of ten deals give the share of 3 in 4, as the six open ones
        // are left out. The same number fills the progress bar, which runs from 0 to 100, so it
        // has to be a percentage and not a fraction.
        const rate = shareOf(won, won + lost);
        return (
          <>
            <KpiGrid>
              <KpiTile
                title="Oportunidades no Período"
                value={total}
                icon={IconTargetArrow}
                subtitle={`${countOf(won, 'ganha', 'ganhas')} · ${countOf(lost, 'perdida', 'perdidas')}`}
              />
              <KpiTile
                title="Taxa de Conversão"
                description="Negócios ganhos entre os ganhos e perdidos; os abertos não contam."
                value={formatPercentPoint(rate)}
                icon={IconPercentage}
                subtitle={
                  <>
                    dos negócios encerrados
                    <Progress value={rate} mt={6} aria-label="Taxa de conversão" />
                  </>
                }
              />
              <KpiTile
                title="Valor Total Ganho"
                description="Valor dos negócios criados no período que já foram ganhos."
                value={formatMoney(wonValue)}
                icon={IconCoin}
              />
              <KpiTile
                title="Ticket Médio"
                value={won > 0 ? formatMoney(averageOf(wonValue, won)) : '—'}
                icon={IconReceipt}
              />
            </KpiGrid>
            <Section
              title="Ranking de Vendedores"
              description="Negócios com responsável, criados no período e já ganhos ou perdidos"
            >
              {sellers.length === 0 ? (
                <p className={parts.quiet}>Nenhuma oportunidade finalizada no período</p>
              ) : (
                <Ranking sellers={sellers} />
              )}
            </Section>
          </>
        );
      }}
    </QueryState>
  );
}

/**
 * Covers the first three places. Further down the lookup finds nothing and the number is shown:
 * index 3 becomes 4.
 */
const medals = ['🥇', '🥈', '🥉'];

/**
 * The badge for the highest value goes to whoever comes first, without comparing amounts, so the
 * sellers must arrive sorted by total value in descending order. Sorting them differently would
 * put the medals and that badge on the wrong people.
 */
function Ranking({ sellers }: { sellers: readonly SellerPerformance[] }) {
  // The id of one seller, found independently of the order by value. The badge for conversion can
  // therefore sit on any row, also next to the one for value.
  const best = topConverter(sellers);
  return (
    <ol className={styles.ranking}>
      {sellers.map((seller, index) => (
        <li key={seller.user_id} className={styles.seller}>
          <span className={styles.place}>{medals[index] ?? index + 1}</span>
          <span className={parts.toolbar}>
            <strong>{seller.user_name}</strong>
            {index === 0 && <Badge variant="light">Top Valor</Badge>}
            {seller.user_id === best && (
              <Badge variant="light" color="green">
                Top Conversão
              </Badge>
            )}
          </span>
          <span className={styles.end}>
            <b>{formatMoney(seller.total_value)}</b>
            <div className={styles.quiet}>
              {countOf(seller.deals_won, 'ganha', 'ganhas')} / {seller.deals_won + seller.deals_lost} total
            </div>
          </span>
          <span className={`${styles.meter} ${styles.quiet}`}>
            Conversão: {formatPercentPoint(winRate(seller))} · Ticket:{'\u00a0'}
            {formatMoney(averageOf(seller.total_value, seller.deals_won))}
            <Progress value={winRate(seller)} mt={4} aria-label="Taxa de conversão" />
          </span>
        </li>
      ))}
    </ol>
  );
}
