/*
 * Sums up what an order earns and uses of the FLEX balance. The figures arrive finished in the
 * summary; here it is decided which of four forms they take: nothing, a loading line, a quiet "no
 * impact" line, or the full card with an alert above it when the order is held back.
 */
import { FigureRow } from '@/kit/marks/FigureRow';
import { formatMoney } from '@/shared/money';
import type { OrderFlexSummary } from '../../rules/flex/orderFlex';
import { OrderAlert } from './OrderAlert';
import styles from './totals.module.css';

type Props = { summary: OrderFlexSummary; isLoading: boolean; flexEnabled: boolean };

/** A balance that could not be read is none of 0,00. */
const moneyOrUnread = (value: number | null) => (value === null ? 'não carregado' : formatMoney(value));

/** What the order gives to, and takes from, the salesperson's budget of the month. */
export function FlexResumoCard({ summary, isLoading, flexEnabled }: Props) {
  // Comes before the loading check, so a company without FLEX does not see the loading line
  // either.
  if (!flexEnabled) return null;
  if (isLoading) return <div className={`${styles.flex} ${styles.quiet}`}>Calculando FLEX...</div>;
  const { totalGenerated, totalConsumed, projectedBalance, canProceed, blockReason } = summary;
  // Both amounts must be zero or less for the quiet line; one above zero brings the full card.
  if (totalGenerated <= 0 && totalConsumed <= 0) {
    return (
      <div
        className={`${styles.flex} ${styles.quiet} ${styles.row}`}
        title={'Preços dentro da margem de tolerância.\nNenhum crédito ou débito FLEX neste pedido.'}
      >
        <span>FLEX</span>
        <span>Sem impacto</span>
      </div>
    );
  }
  // The alert needs a reason to show, while the blocked mark on the section depends on
  // `canProceed` alone. A projected balance of exactly 0 counts as good, and one that is null gets
  // no tone at all.
  return (
    <>
      {!canProceed && blockReason && (
        <OrderAlert tone="danger">
          <b>Saldo FLEX Insuficiente</b>
          <br />
          {blockReason}
        </OrderAlert>
      )}
      <section className={styles.flex} data-blocked={!canProceed || undefined} aria-label="Resumo FLEX">
        <div className={styles.row} data-strong>
          <span>Resumo FLEX</span>
          <span className={styles.balance}>Saldo: {moneyOrUnread(summary.currentBalance)}</span>
        </div>
        <FigureRow
          plain
          figures={[
            {
              key: 'gera',
              title: 'Gera',
              value: `+${formatMoney(totalGenerated)}`,
              tone: 'success',
              hint: 'Crédito FLEX simulado\nSó será efetivado após faturamento',
            },
            { key: 'consome', title: 'Consome', value: `-${formatMoney(totalConsumed)}`, tone: 'danger' },
            {
              key: 'projetado',
              title: 'Projetado',
              value: moneyOrUnread(projectedBalance),
              tone: projectedBalance === null ? undefined : projectedBalance >= 0 ? 'success' : 'danger',
            },
          ]}
        />
        {totalGenerated > 0 && (
          <p className={styles.counts}>ℹ️ Crédito FLEX só será efetivado após faturamento do pedido</p>
        )}
      </section>
    </>
  );
}
