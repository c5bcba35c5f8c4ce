import { Button } from '@mantine/core';
import { IconCircleCheck, IconConfetti, IconDiscount2 } from '@tabler/icons-react';
import { formatMoneyPoint } from '@/shared/money';
import { countOf } from '@/shared/text';
import type { ComboGrupoSuggestion } from '../../rules/combos/records';
import styles from './combos.module.css';

type Props = {
  sugestao: ComboGrupoSuggestion;
  onAplicar?: (suggestion: ComboGrupoSuggestion) => void;
  aplicado?: boolean;
  onRemover?: (suggestion: ComboGrupoSuggestion) => void;
};

/** How far the order is from a group's discount. */
export function ComboGrupoSuggestionCard({ sugestao, onAplicar, aplicado = false, onRemover }: Props) {
  const { comboGrupoNome, descontoPercentual, quantidadeMinima, quantidadeAtual, itensElegiveis, economia } =
    sugestao;
  const saved = economia > 0 && formatMoneyPoint(economia);

  if (aplicado) {
    return (
      <div className={styles.offer} data-state="applied">
        <IconCircleCheck size={22} aria-hidden />
        <div className={styles.text}>
          <b>{comboGrupoNome} aplicado!</b>
          <span>
            {descontoPercentual}% de desconto em {countOf(itensElegiveis.length, 'item', 'itens')}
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
  if (quantidadeAtual >= quantidadeMinima) {
    return (
      <div className={styles.offer} data-state="reached">
        <IconConfetti size={22} className={styles.pulse} aria-hidden />
        <div className={styles.text}>
          <b>🎉 {comboGrupoNome} disponível!</b>
          <span>
            Aplique {descontoPercentual}% de desconto em {itensElegiveis.length} itens elegíveis
            {saved && ` • Economia estimada: ${saved}`}
          </span>
        </div>
        <Button size="sm" onClick={() => onAplicar?.(sugestao)}>
          Aplicar
        </Button>
      </div>
    );
  }
  const missing = quantidadeMinima - quantidadeAtual;
  return (
    <div className={styles.offer} data-state="missing">
      <IconDiscount2 size={22} aria-hidden />
      <div className={styles.text}>
        <b>{comboGrupoNome}</b>
        <span>
          Faltam {missing} {missing === 1 ? 'item' : 'itens'} para ganhar {descontoPercentual}% de desconto
        </span>
      </div>
      <span className={styles.pill}>
        {quantidadeAtual}/{quantidadeMinima}
      </span>
    </div>
  );
}
