/*
 * Shows one group discount as applied, ready to apply, or still short of its minimum. `aplicado`
 * is asked first, then the quantities are compared, and each case returns its own markup. The card
 * keeps no state; a click hands the suggestion back through `onAplicar` or `onRemover`.
 */
import { Button } from '@mantine/core';
import { IconCircleCheck, IconConfetti, IconDiscount2 } from '@tabler/icons-react';
import { formatMoneyPoint } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import type { ComboGrupoSuggestion } from '../../rules/combos/records';
import styles from './combos.module.css';

type Props = {
  sugestao: ComboGrupoSuggestion;
  onAplicar?: (suggestion: ComboGrupoSuggestion) => void;
  aplicado?: boolean;
  /**
   * Without it an applied card shows a plain mark in place of the button.
   */
  onRemover?: (suggestion: ComboGrupoSuggestion) => void;
};

/** How far the order is from a group's discount. */
export function ComboGrupoSuggestionCard({ sugestao, onAplicar, aplicado = false, onRemover }: Props) {
  const { comboGrupoNome, quantidadeMinima, quantidadeAtual, itensElegiveis, economia } = sugestao;
  const percent = formatNumber(sugestao.descontoPercentual);
  // False where nothing is saved, so the texts below leave the amount out instead of showing a
  // zero.
  const saved = economia > 0 && formatMoneyPoint(economia);

  // Must come before the quantities are compared: an applied group that has its minimum would
  // otherwise be offered a second time.
  if (aplicado) {
    return (
      <div className={styles.offer} data-state="applied">
        <IconCircleCheck size={22} aria-hidden />
        <div className={styles.text}>
          <b>{comboGrupoNome} aplicado!</b>
          <span>
            {percent}% de desconto em {countOf(itensElegiveis.length, 'item', 'itens')}
            {saved && ` • Economia: ${saved}`}
          </span>
        </div>
        {onRemover ? (
          <Button size="sm" variant="default" onClick={() => onRemover(sugestao)}>
            Alterar
          </Button>
        ) : (
          <span className={styles.pill}>Aplicado</span>
        )}
      </div>
    );
  }
  // Reaching the minimum exactly is enough: 12 of 12 shows the button, 11 of 12 falls through to
  // the missing quantity.
  if (quantidadeAtual >= quantidadeMinima) {
    return (
      <div className={styles.offer} data-state="reached">
        <IconConfetti size={22} className={styles.pulse} aria-hidden />
        <div className={styles.text}>
          <b>🎉 {comboGrupoNome} disponível!</b>
          <span>
            Aplique {percent}% de desconto em {itensElegiveis.length} itens elegíveis
            {saved && ` • Economia estimada: ${saved}`}
          </span>
        </div>
        <Button size="sm" onClick={() => onAplicar?.(sugestao)}>
          Aplicar
        </Button>
      </div>
    );
  }
  // Above 0 here, since orders that reached the minimum have returned already: 12 wanted and 9 in
  // the order leave 3.
  const missing = formatNumber(quantidadeMinima - quantidadeAtual, 3);
  return (
    <div className={styles.offer} data-state="missing">
      <IconDiscount2 size={22} aria-hidden />
      <div className={styles.text}>
        <b>{comboGrupoNome}</b>
        <span>
          Faltam {missing} {missing === '1' ? 'item' : 'itens'} para ganhar {percent}% de desconto
        </span>
      </div>
      <span className={styles.pill}>
        {formatNumber(quantidadeAtual, 3)}/{formatNumber(quantidadeMinima, 3)}
      </span>
    </div>
  );
}
