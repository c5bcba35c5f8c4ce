/*
 * Shows one fixed combo with its contents and its saving, and lets its quantity be changed. The
 * box shows the order's number unless something is being typed. What is typed is reported at once
 * through `onCount`, and leaving the box brings the order's number back.
 */
import { ActionIcon, TextInput } from '@mantine/core';
import { IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import parts from '@/kit/look/parts.module.css';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import type { ComboSummary } from '../../rules/combos/records';
import styles from './combos.module.css';

/**
 * `onCount` gets whole numbers from 1 up. A typed 0 becomes 1, so a combo is taken out through
 * `onRemove` alone.
 */
type Props = { combo: ComboSummary; onCount: (count: number) => void; onRemove: () => void };

/** One fixed combo of the order: so many of it, or none. */
export function FixedComboCard({ combo, onCount, onRemove }: Props) {
  // Empty while the old number is being replaced.
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <div className={styles.combo}>
      <div className={parts.line}>
        <b className={styles.text}>{combo.comboOrigem}</b>
        <span className={styles.count}>
          Qtd:
          <TextInput
            className={styles.quantity}
            aria-label={`Quantidade de ${combo.comboOrigem}`}
            inputMode="numeric"
            autoComplete="off"
            value={typed ?? combo.comboQuantidade}
            onFocus={(event) => event.currentTarget.select()}
            onBlur={() => setTyped(null)}
            onChange={(event) => {
              const { value } = event.currentTarget;
              setTyped(value);
              // An empty box reports nothing, so the order keeps its old number meanwhile.
              // Otherwise "12" gives 12, while "0", "-3" and "abc" all give 1; the box still shows
              // the text as typed until it loses focus.
              if (value !== '') onCount(Math.max(1, Number.parseInt(value, 10) || 1));
            }}
          />
        </span>
        <ActionIcon aria-label={`Remover ${combo.comboOrigem}`} onClick={onRemove}>
          <IconTrash size={20} aria-hidden />
        </ActionIcon>
      </div>
      <ul className={styles.contents} data-figures>
        {combo.itens.map((item, index) => (
          <li key={index}>
            <span>
              {item.productCode} - {item.productName}
            </span>
            <span>{formatNumber(item.quantity, 3)}x</span>
          </li>
        ))}
        {combo.economia > 0 && (
          <li data-good>
            <span>Economia do combo</span>
            <span>-{formatMoney(combo.economia)}</span>
          </li>
        )}
      </ul>
    </div>
  );
}
