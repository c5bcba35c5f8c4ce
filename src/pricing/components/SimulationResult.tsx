/*
 * Presents a finished price simulation: the verdict on top, then the key figures, then the steps
 * from price to margin. It keeps no state and calculates nothing beyond multiplying two figures by
 * the quantity. The verdict's status picks tone and icon, while the sign of the margin picks the
 * trend arrow.
 */
import {
  IconAlertTriangle,
  IconBan,
  IconCircleCheck,
  IconCornerDownRight,
  IconTrendingDown,
  IconTrendingUp,
} from '@tabler/icons-react';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import type { Simulation } from '../rules/simulation';
import { marginText, marginTone } from '../rules/tableItems';
import { spacedWord } from '../rules/vocabulary';
import styles from './pricing.module.css';

/**
 * Needs an entry for each status the simulation can give, since the lookup below has no fallback.
 * A status added to the rules has to be added here too.
 */
const verdicts = {
  BLOQUEADO: { tone: 'danger', icon: IconBan },
  REQUER_APROVACAO: { tone: 'warning', icon: IconAlertTriangle },
  LIBERADO: { tone: 'success', icon: IconCircleCheck },
} as const;

/**
 * The figures of the simulation are shown as they come, and `quantity` only scales the extra line.
 * That line appears from 2 units upwards: with a net price of 10 and a quantity of 3 it gives 30,
 * whereas for 1 it would repeat the figures above. In the waterfall a percentage is printed only
 * on rows of kind `saida` that have one, and a percentage of 0 counts as present. Rows are keyed
 * by label, so labels must differ within one simulation.
 */
export function SimulationResult({ simulation, quantity }: { simulation: Simulation; quantity: number }) {
  const { status, motivo } = simulation.governanca;
  // Renamed to a capital because JSX takes a lower-case tag for a plain HTML element; `Trend` is
  // capitalised for the same reason.
  const { tone, icon: Icon } = verdicts[status];
  // Only a margin below zero points down; exactly 0 gets the upward arrow.
  const Trend = simulation.mcPct < 0 ? IconTrendingDown : IconTrendingUp;
  return (
    <>
      <div className={`${styles.verdict} ${toneClass(tone)}`} role="status">
        <Icon size={26} aria-hidden />
        <div>
          <StatusPill tone={tone} label={spacedWord(status)} />
          {motivo && <p>{motivo}</p>}
        </div>
      </div>
      <Section title="Resultados da Simulação">
        <FigureRow
          plain
          figures={[
            {
              key: 'mc',
              title: 'MC%',
              value: (
                <>
                  <Trend size={16} aria-hidden /> {marginText(simulation.mcPct)}
                </>
              ),
              tone: marginTone(simulation.mcPct),
            },
            { key: 'valor', title: 'MC R$', value: formatMoney(simulation.mcValor) },
            { key: 'pocket', title: 'Pocket Margin', value: formatMoney(simulation.pocketMargin) },
            { key: 'liquido', title: 'Preço Líquido', value: formatMoney(simulation.precoLiquido) },
          ]}
        />
        {quantity > 1 && (
          <p className={parts.quiet}>
            Em {formatNumber(quantity)} unidades: {formatMoney(simulation.precoLiquido * quantity)} líquidos,{' '}
            {formatMoney(simulation.mcValor * quantity)} de margem de contribuição
          </p>
        )}
      </Section>
      <Section title="Price Waterfall">
        <ol className={styles.rows}>
          {simulation.waterfall.map(({ label, valor, tipo, percentual }) => (
            <li key={label} data-kind={tipo}>
              <span>
                {tipo === 'saida' && <IconCornerDownRight size={14} aria-hidden />} {label}
                {tipo === 'saida' && percentual !== undefined && ` (${percentual}%)`}
              </span>
              <span>{formatMoney(valor)}</span>
            </li>
          ))}
        </ol>
      </Section>
    </>
  );
}
