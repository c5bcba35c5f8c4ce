/*
 * Shows one mix bonus suggestion in one of three states: applied but no longer earned, applied, or
 * open for choosing. The two applied states are plain notices drawn from the suggestion's numbers.
 * The open state hands the products to OfferPicker, which holds the quantities while the user
 * types; this component supplies the limit on their sum and passes the finished choice on together
 * with the suggestion it belongs to.
 */
import { IconCircleCheck, IconGift } from '@tabler/icons-react';
import { formatNumber } from '@/shared/numbers';
import type { BonusProductOffer, Chosen, MixBonusSuggestion } from '../../rules/combos/records';
import styles from './combos.module.css';
import { OfferPicker } from './OfferPicker';

type Props = {
  sugestao: MixBonusSuggestion;
  /**
   * May be left out; applying then just empties and folds the picker.
   */
  onAplicar?: (suggestion: MixBonusSuggestion, chosen: Chosen<BonusProductOffer>[]) => void;
  aplicado?: boolean;
};

/** The bonus that the order has earned, to be chosen from the products of its tier. */
export function MixBonusPicker({ sugestao, onAplicar, aplicado = false }: Props) {
  // proximaFaixaQtd is null when there is no further tier to announce, and the summary then leaves
  // that part out.
  const { comboNome, qtdVendaMinima, qtdVendaAtual, qtdBonusMaxima, proximaFaixaQtd } = sugestao;
  // Has to come before the plain applied case, which would otherwise report success for a bonus
  // that is no longer earned. With a minimum of 50 and 47 sold, the notice says that 3 are
  // missing.
  if (aplicado && qtdVendaAtual < qtdVendaMinima) {
    return (
      <div className={styles.offer} data-state="missing">
        <IconGift size={22} aria-hidden />
        <div className={styles.text}>
          <b>{comboNome}: quantidade não atingida</b>
          <span>
            Faltam {formatNumber(qtdVendaMinima - qtdVendaAtual, 3)} un. para manter os itens bonificados.
            Assim o pedido espera por aprovação.
          </span>
        </div>
      </div>
    );
  }
  if (aplicado) {
    return (
      <div className={styles.offer} data-state="applied">
        <IconCircleCheck size={22} aria-hidden />
        <div className={styles.text}>
          <b>{comboNome} aplicado!</b>
          <span>
            Faixa {formatNumber(qtdVendaMinima, 3)}+ • até {formatNumber(qtdBonusMaxima, 3)} un. bonificadas
          </span>
        </div>
        <span className={styles.pill}>Aplicado</span>
      </div>
    );
  }
  // The limit holds for the sum over the products, so no cap per product is passed. With a maximum
  // of 10, a total of 4 is open and can be applied, 10 is full and can be applied, and 11 is over
  // and disables the button.
  return (
    <OfferPicker
      icon={IconGift}
      title={comboNome}
      summary={
        <>
          Faixa {formatNumber(qtdVendaMinima, 3)}+ atingida ({formatNumber(qtdVendaAtual, 3)} un.) — você pode
          bonificar até {formatNumber(qtdBonusMaxima, 3)} un.
          {proximaFaixaQtd !== null &&
            ` • próximo nível em ${formatNumber(proximaFaixaQtd - qtdVendaAtual, 3)} un.`}
        </>
      }
      prompt="Escolha os produtos bonificados:"
      offers={sugestao.itensDisponiveis}
      wanted={qtdBonusMaxima}
      toneOf={(total) => (total > qtdBonusMaxima ? 'over' : total === qtdBonusMaxima ? 'full' : 'open')}
      canApply={(total) => total > 0 && total <= qtdBonusMaxima}
      applyLabel="Aplicar bonificação"
      onApply={(chosen) => onAplicar?.(sugestao, chosen)}
    />
  );
}
