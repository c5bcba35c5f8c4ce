/*
 * Shows how suggestions and the churn rule perform today, as a yardstick for deciding whether
 * training a model is worth it. One query feeds both sections, and each wraps it in its own
 * QueryState, so both show the loading text until the result arrives. The rows are drawn by a
 * small shared component that puts a name on the left and a value on the right.
 */
import type { ReactNode } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import { useMlBaseline } from '../data/mlModels';
import { formatRatioPercent } from '../rules/mlBaseline';
import styles from './intelligence.module.css';

/**
 * One element serves both sections, which is fine because React elements are immutable
 * descriptions and hold no state.
 */
const calculating = <p className={parts.quiet}>Calculando...</p>;

/**
 * The criteria and the 60 day rule are plain text here and are not compared with the loaded
 * numbers. Each window's days value is its list key, so no two windows may have the same length.
 */
export function MlBaselineTab() {
  // Also read outside QueryState for dataUpdatedAt, which is 0 until the first successful load;
  // without the check on it the page would give a date in 1970.
  const baseline = useMlBaseline();
  return (
    <div className={styles.stack}>
      <div className={styles.halves}>
        <Section title="Sugestões — Aceite" description="Taxa atual de aceite das sugestões do Smart Order">
          <QueryState query={baseline} loading={calculating}>
            {({ windows, rotulados_total }) => (
              <>
                <ul className={styles.rows}>
                  {windows.map(({ days, rate, total }) => (
                    <Figure
                      key={days}
                      name={`${days} dias`}
                      value={formatRatioPercent(rate)}
                      under={`${total} sugestões`}
                    />
                  ))}
                </ul>
                <p>
                  Total rotulado disponível: <b>{rotulados_total}</b>
                </p>
              </>
            )}
          </QueryState>
        </Section>
        <Section title="Churn — Regra Atual" description="“Cliente sem compra há mais de 60 dias”">
          <QueryState query={baseline} loading={calculating}>
            {({ clientes_ativos, churn }) => (
              <ul className={styles.rows}>
                <Figure name="Clientes ativos" value={clientes_ativos} />
                <Figure name="Flagged em risco" value={churn.flagged} />
                <Figure
                  name="Falso positivo"
                  text="Voltaram a comprar nos últimos 30d"
                  value={formatRatioPercent(churn.falsePositive)}
                  under={`${churn.recovered} recuperados`}
                />
              </ul>
            )}
          </QueryState>
        </Section>
      </div>
      <Section>
        <p className={parts.quiet}>
          <b>Critério para treinar ML:</b> ≥100 sugestões/mês com aceite rotulado e ≥30 dias de tracking.
          Volume insuficiente significa que melhorar a heurística atual ou a UI das sugestões tende a render
          mais que treinar um modelo.
        </p>
        {baseline.dataUpdatedAt > 0 && (
          <p className={parts.quiet}>
            Calculado em {formatDateTime(baseline.dataUpdatedAt)} com os pedidos e as sugestões dos últimos
            meses.
          </p>
        )}
      </Section>
    </div>
  );
}

/**
 * Here text goes below the name and under goes below the value.
 */
type FigureProps = { name: string; text?: string; value: ReactNode; under?: string };

/**
 * The value is drawn without a test, so a count of 0 still shows. The two optional lines are left
 * out when missing or empty.
 */
const Figure = ({ name, text, value, under }: FigureProps) => (
  <li>
    <div className={styles.main}>
      {name}
      {text && <p className={parts.quiet}>{text}</p>}
    </div>
    <div className={styles.amount}>
      <strong>{value}</strong>
      {under && <p className={parts.quiet}>{under}</p>}
    </div>
  </li>
);
