/*
 * Shows the combos available for a customer, region and salesperson in a dialog, and hands the
 * chosen one to the caller. The query receives that context, and the search text then narrows its
 * result in the browser. The dialog owns the search text and the id of the expanded card, while
 * the cards just draw what they get and report clicks back. Picking a combo passes the whole
 * object with its items upwards and then closes the dialog.
 */
import { ActionIcon, Badge, Button, Group, Stack } from '@mantine/core';
import { IconChevronDown, IconChevronUp, IconPackage } from '@tabler/icons-react';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { joinFilled, matchesSearch } from '@/shared/text';
import { useCombosAtivos } from '../data/fixedCombos';
import { type ComboWithItens, wholePercent } from '../rules/combo';
import type { ComboVisibilityContext } from '../rules/visibility';
import styles from './AdicionarComboDialog.module.css';

type Props = DialogState & ComboVisibilityContext & { onSelectCombo: (combo: ComboWithItens) => void };

/** Picks one of the combos that may be sold to this customer by this salesperson. */
export function AdicionarComboDialog({
  open,
  onOpenChange,
  onSelectCombo,
  uf,
  vendedorId,
  clienteId,
}: Props) {
  // Who may be sold what is settled by this query from the three context values; the filter below
  // looks at name and code alone.
  const combos = useCombosAtivos({ uf, vendedorId, clienteId }, open);
  // While this is empty, the empty-list message has no hint to try another term, since the list is
  // then empty for another reason than the search.
  const [search, setSearch] = useState('');
  // A single id rather than a set, so opening one card folds the previous one. Toggling the card
  // that is already open sets null.
  const [expandedId, setExpandedId] = useState<string | null>(null);
  // Used both for the empty check and for drawing the list, so the message and the cards follow
  // the same filter.
  const matching = (all: ComboWithItens[]) =>
    all.filter(({ nome, codigo }) => matchesSearch([nome, codigo], search));

  // Clears search and expansion before reporting the close, because the parent controls open and
  // this component's state can outlive a closing.
  function close() {
    setSearch('');
    setExpandedId(null);
    onOpenChange(false);
  }

  return (
    <ViewDialog
      opened={open}
      onClose={close}
      title={
        <Group gap="xs">
          <IconPackage size={20} aria-hidden />
          Adicionar Combo
        </Group>
      }
    >
      <Stack gap="sm">
        <SearchField value={search} onChange={setSearch} placeholder="Buscar combo..." />
        <QueryState
          query={combos}
          isEmpty={(all) => matching(all).length === 0}
          empty={{
            icon: IconPackage,
            title: 'Nenhum combo encontrado',
            text: search && 'Tente buscar por outro termo',
          }}
        >
          {(all) => (
            <div className={styles.list}>
              {matching(all).map((combo) => (
                <ComboCard
                  key={combo.id}
                  combo={combo}
                  isExpanded={combo.id === expandedId}
                  onToggle={() => setExpandedId(combo.id === expandedId ? null : combo.id)}
                  onPick={() => {
                    // The caller gets the combo before the dialog resets and closes, so it can act
                    // on the choice while the dialog still counts as open.
                    onSelectCombo(combo);
                    close();
                  }}
                />
              ))}
            </div>
          )}
        </QueryState>
        <Button variant="default" onClick={() => onOpenChange(false)}>
          Cancelar
        </Button>
      </Stack>
    </ViewDialog>
  );
}

type CardProps = { combo: ComboWithItens; isExpanded: boolean; onToggle: () => void; onPick: () => void };

/**
 * Holds no state of its own: whether it is expanded is decided by the dialog, which is what keeps
 * the cards exclusive.
 */
function ComboCard({ combo, isExpanded, onToggle, onPick }: CardProps) {
  // The stored suggested price, with null shown as zero. The same figure serves the card head and
  // the total line; it is not added up from the item lines, which show quantity times unit price,
  // such as 3 × 2.50 = 7.50.
  const price = formatMoney(combo.preco_sugerido ?? 0);
  const Arrow = isExpanded ? IconChevronUp : IconChevronDown;
  return (
    <div className={styles.card}>
      <div className={styles.head}>
        <ActionIcon aria-label={`Itens de ${combo.nome}`} aria-expanded={isExpanded} onClick={onToggle}>
          <Arrow size={20} aria-hidden />
        </ActionIcon>
        <div className={styles.name}>
          <Group gap={6}>
            <b>{combo.nome}</b>
            <Badge variant="outline" color="gray">
              {combo.codigo}
            </Badge>
            {Number(combo.desconto_percentual) > 0 && (
              <Badge color="green">{wholePercent(combo.desconto_percentual)}% de economia</Badge>
            )}
          </Group>
          <div className={parts.quiet}>
            {combo.itens.length} produto(s) • {price}
          </div>
        </div>
        <Button onClick={onPick}>Adicionar</Button>
      </div>
      {isExpanded && (
        <div className={styles.details}>
          {combo.descricao && <div className={parts.quiet}>{combo.descricao}</div>}
          <b>Itens do Combo:</b>
          {combo.itens.map((item) => (
            <div key={item.id} className={styles.item}>
              <span>
                {formatNumber(item.quantidade, 3)}x{' '}
                {joinFilled([item.produto?.codigo, item.produto?.nome], ' - ')}
              </span>
              <span>{formatMoney(item.quantidade * item.preco_unitario)}</span>
            </div>
          ))}
          <div className={styles.item}>
            <b>Total: {price}</b>
          </div>
        </div>
      )}
    </div>
  );
}
