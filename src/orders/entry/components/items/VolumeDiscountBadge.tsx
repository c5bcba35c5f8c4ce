/*
 * Shows a volume discount as a small badge, with the policy, the tier reached and the way to the
 * next tier in a tooltip. It calculates no discount; the figures come in as props.
 */
import { Tooltip } from '@mantine/core';
import type { DiscountTier } from '@/catalog/discounts/rules/volumePolicy';
import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import styles from './items.module.css';

type Props = {
  percentualDesconto: number;
  nomePolitica?: string | null;
  faixaAtingida?: DiscountTier | null;
  proximaFaixa?: DiscountTier | null;
  qtdParaProxima?: number | null;
};

/** The tier that the quantity has reached, and how far it is to the next one. */
export function VolumeDiscountBadge({
  percentualDesconto,
  nomePolitica,
  faixaAtingida,
  proximaFaixa,
  qtdParaProxima,
}: Props) {
  if (percentualDesconto <= 0) return null;
  // A missing or zero maximum means an open tier: from 10 to 50 reads as a range, from 10 without
  // a maximum ends in "+".
  const highest = toNumber(faixaAtingida?.quantidade_maxima);
  // Absent parts are filtered out, so they leave no blank lines in the tooltip.
  const lines = [
    'Desconto de Volume',
    nomePolitica,
    faixaAtingida &&
      `Faixa: ${formatNumber(toNumber(faixaAtingida.quantidade_minima), 3)}${highest ? ` - ${formatNumber(highest, 3)}` : '+'} unidades`,
    proximaFaixa &&
      toNumber(qtdParaProxima) > 0 &&
      `+${formatNumber(toNumber(qtdParaProxima), 3)} un. para ${formatNumber(toNumber(proximaFaixa.percentual_desconto))}% de desconto`,
  ].filter(Boolean);
  return (
    <Tooltip label={lines.join('\n')} multiline style={{ whiteSpace: 'pre-line' }}>
      <span className={styles.badge} data-tone="success">
        -{formatNumber(percentualDesconto)}%
      </span>
    </Tooltip>
  );
}
