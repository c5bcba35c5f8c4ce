/*
 * Shows the unit of a line and reports another choice by its id through onChoose, without keeping
 * the choice itself. The number of available units and the layout pick the form: plain text, radio
 * buttons or a select.
 */
import { NativeSelect, UnstyledButton } from '@mantine/core';
import { toNumber } from '@/shared/toNumber';
import { unitLabel } from '../../rules/lineTexts';
import type { OrderFormItem } from '../../rules/orderLine';
import styles from './items.module.css';

const MOST_BUTTONS = 3;

type Props = { item: OrderFormItem; compact: boolean; onChoose: (unidadeId: string) => void };

/** In what the line is sold: buttons on a phone, as long as they fit. */
export function UnitChoice({ item, compact, onChoose }: Props) {
  // Sorting works in place, so a copy is sorted and the item's own array keeps its order. The
  // smallest conversion factor comes first.
  const units = [...(item.availableUnits ?? [])].sort(
    (a, b) => toNumber(a.fator_conversao) - toNumber(b.fator_conversao),
  );
  if (units.length < 2) {
    // The single unit gives the label only if it is the one on the line; otherwise the line's own
    // code is shown.
    const only = units[0];
    return (
      <output className={styles.readOnly} aria-label="Unidade">
        {only && only.unidade_id === item.unidadeId ? unitLabel(only) : item.unidadeCodigo || 'UN'}
      </output>
    );
  }
  if (compact && units.length <= MOST_BUTTONS) {
    return (
      <div className={styles.units} role="radiogroup" aria-label="Unidade">
        {units.map((unit) => (
          <UnstyledButton
            key={unit.unidade_id}
            role="radio"
            aria-checked={unit.unidade_id === item.unidadeId}
            className={styles.unit}
            onClick={() => onChoose(unit.unidade_id)}
          >
            {unitLabel(unit)}
          </UnstyledButton>
        ))}
      </div>
    );
  }
  // A line without a unit id gets an extra "UN" option that matches the select's value; without it
  // the first unit would look chosen.
  return (
    <NativeSelect
      aria-label="Unidade"
      size="sm"
      value={item.unidadeId ?? ''}
      data={[
        ...(item.unidadeId ? [] : [{ value: '', label: 'UN' }]),
        ...units.map((unit) => ({ value: unit.unidade_id, label: unitLabel(unit) })),
      ]}
      onChange={(event) => onChoose(event.currentTarget.value)}
    />
  );
}
