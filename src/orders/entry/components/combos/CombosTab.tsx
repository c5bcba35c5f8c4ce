/*
 * Shows the combo side of a draft, from what can still be picked to what is already in the order.
 * The rules derive the lists from `draft` on each render, and choices go back as events through
 * `send`, so a changed draft is all it takes to bring the lists up to date. Only whether the add
 * dialog is open is kept here. Fixed combos come last, followed by their summary or by a note that
 * there are none.
 */
import { Button } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { AdicionarComboDialog } from '@/catalog/combos/components/AdicionarComboDialog';
import parts from '@/kit/look/parts.module.css';
import { formatMoney } from '@/shared/money';
import { comboSummaries } from '../../rules/combos/fixedCombos';
import { appliedComboGroups, comboGroupPickers } from '../../rules/combos/groupCombos';
import { appliedMixBonus, mixBonusSuggestions } from '../../rules/combos/mixBonus';
import type { OrderDraft } from '../../rules/draft';
import type { DraftEvent } from '../../rules/events';
import { customerOf, responsibleSellerOf } from '../../rules/header/customer';
import { totalValueOf } from '../../rules/lineKinds';
import { TableHint } from '../items/SearchButton';
import { ComboGrupoPicker } from './ComboGrupoPicker';
import { ComboGrupoSuggestionCard } from './ComboGrupoSuggestionCard';
import styles from './combos.module.css';
import { FixedComboCard } from './FixedComboCard';
import { MixBonusPicker } from './MixBonusPicker';

type Props = { draft: OrderDraft; send: (event: DraftEvent) => unknown };

/** Everything that is sold together for less, and what the order earns on top. */
export function CombosTab({ draft, send }: Props) {
  const [isAdding, setIsAdding] = useState(false);
  const combos = comboSummaries(draft);
  // An empty `priceTableId` means that no table is chosen: the add button is disabled and the hint
  // appears, while the rest of the tab still renders.
  const hasTable = draft.priceTableId !== '';
  return (
    <div className={styles.tab}>
      <div className={parts.line}>
        <h2 className={styles.title}>Combos</h2>
        <Button
          disabled={!hasTable}
          leftSection={<IconPlus size={18} aria-hidden />}
          onClick={() => setIsAdding(true)}
        >
          Adicionar Combo
        </Button>
      </div>
      {!hasTable && <TableHint />}
      <AdicionarComboDialog
        open={isAdding}
        onOpenChange={setIsAdding}
        onSelectCombo={(combo) => send({ type: 'fixedComboAdded', combo })}
        clienteId={draft.clientId || null}
        uf={customerOf(draft)?.uf}
        vendedorId={responsibleSellerOf(draft)}
      />

      {mixBonusSuggestions(draft).map((suggestion) => (
        <MixBonusPicker
          key={suggestion.comboId}
          sugestao={suggestion}
          onAplicar={(_, chosen) => send({ type: 'mixBonusPicked', suggestion, chosen })}
        />
      ))}
      {appliedMixBonus(draft).map((suggestion) => (
        <MixBonusPicker key={suggestion.comboId} sugestao={suggestion} aplicado />
      ))}
      {appliedComboGroups(draft).map((group) => (
        <ComboGrupoSuggestionCard
          key={group.comboGrupoId}
          sugestao={group}
          aplicado
          onRemover={() => send({ type: 'comboGroupReopened', group, tab: 'combos' })}
        />
      ))}
      {comboGroupPickers(draft).map((offer) => (
        <ComboGrupoPicker
          key={offer.comboGrupoId}
          combo={offer}
          initialQtds={draft.comboGroupPrefill[offer.comboGrupoId]}
          onAplicar={(_, chosen) => send({ type: 'comboGroupPicked', offer, chosen })}
        />
      ))}

      {combos.map((combo) => (
        <FixedComboCard
          key={combo.comboId}
          combo={combo}
          onCount={(count) => send({ type: 'fixedComboCounted', comboId: combo.comboId, count })}
          onRemove={() => {
            // The card stands for a whole combo, but the event names a single line, the first one
            // with this `comboId`. What becomes of the combo's other lines is decided where
            // `lineRemoved` is handled. If no line carries the id, nothing is sent.
            const line = draft.items.find(({ comboId }) => comboId === combo.comboId);
            if (line) send({ type: 'lineRemoved', lineId: line.id });
          }}
        />
      ))}
      {combos.length === 0 ? (
        <div className={styles.empty}>
          <b>Nenhum combo adicionado</b>
          <span>Clique em "Adicionar Combo" para começar</span>
        </div>
      ) : (
        <CombosSummary draft={draft} />
      )}
    </div>
  );
}

/**
 * Mounted only while `comboSummaries` finds at least one combo, so it needs no empty state of its
 * own.
 */
function CombosSummary({ draft }: { draft: OrderDraft }) {
  // The count and the subtotal both come from these lines, the saving from the combo summaries. A
  // combo with four lines counts as four here, not as one.
  const lines = draft.items.filter((line) => line.comboId);
  // Combos that save 15 and 0 add up to 15. The row is left out when the sum isn't above 0.
  const saved = comboSummaries(draft).reduce((sum, combo) => sum + combo.economia, 0);
  return (
    <ul className={styles.contents} data-figures>
      <li>
        <span>
          {lines.length} {lines.length === 1 ? 'item de combo' : 'itens de combos'}
        </span>
      </li>
      {saved > 0 && (
        <li data-good>
          <span>Economia total:</span>
          <span>-{formatMoney(saved)}</span>
        </li>
      )}
      <li>
        <b>Subtotal Combos</b>
        <b>{formatMoney(totalValueOf(lines))}</b>
      </li>
    </ul>
  );
}
