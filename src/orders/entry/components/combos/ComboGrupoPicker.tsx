/*
 * Sets up `OfferPicker` for one combo group: its products, the most of each, and the total from
 * which the discount can be taken.
 */
import { IconPackages } from '@tabler/icons-react';
import { formatNumber } from '@/shared/numbers';
import { countOf, joinFilled } from '@/shared/text';
import type { Chosen, ComboGrupoOffer, GroupProductOffer } from '../../rules/combos/records';
import { OfferPicker } from './OfferPicker';
import type { Quantities } from './ProductQuantities';

type Props = {
  combo: ComboGrupoOffer;
  onAplicar: (offer: ComboGrupoOffer, chosen: Chosen<GroupProductOffer>[]) => void;
  /** Read once: a picker that comes back is a new one. */
  initialQtds?: Quantities;
};

/** Composes a group's discount from its products. */
export function ComboGrupoPicker({ combo, onAplicar, initialQtds }: Props) {
  const { quantidadeMinima, descontoPercentual, itensDisponiveis } = combo;
  // A maximum of 0 counts as none, just like null: `cap` becomes null, and with it the last entry
  // of the summary.
  const cap = combo.quantidadeMaximaItem || null;
  const summary = [
    `Mín. ${formatNumber(quantidadeMinima, 3)} un.`,
    descontoPercentual > 0 && `${formatNumber(descontoPercentual)}% de desconto`,
    countOf(itensDisponiveis.length, 'produto', 'produtos'),
    cap && `máx. ${formatNumber(cap, 3)} un. por item`,
  ];
  // Tone and button turn on the same total: with a minimum of 10, a total of 9.5 is still open and
  // can't be applied, while 10 is full and can.
  return (
    <OfferPicker
      icon={IconPackages}
      title={combo.comboGrupoNome}
      summary={joinFilled(summary, ' • ')}
      prompt="Escolha os produtos e quantidades:"
      offers={itensDisponiveis}
      cap={cap}
      initial={initialQtds}
      wanted={quantidadeMinima}
      toneOf={(total) => (total >= quantidadeMinima ? 'full' : 'open')}
      canApply={(total) => total >= quantidadeMinima}
      applyLabel="Adicionar ao pedido"
      onApply={(chosen) => onAplicar(combo, chosen)}
    />
  );
}
