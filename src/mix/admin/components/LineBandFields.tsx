/*
 * Edits the lower and upper share of one product line, saving each bound by itself. Both fields go
 * through `change`, which checks the resulting band and queues the request behind the one still
 * running.
 */
import { useRef } from 'react';
import { PercentField } from '@/kit/fields/PercentField';
import { SavedNumberField } from '@/kit/fields/SavedNumberField';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { type LineBand, useSaveMixComercialLinhaConfig } from '../data/productLines';
import styles from './mixAdmin.module.css';

type Props = { line: { id: string; nome: string }; band: LineBand | undefined };

type Bounds = Omit<LineBand, 'linha_produto_id'>;

const about = {
  fields: [
    { name: 'percentual_minimo', label: 'Mínimo do mix (%)' },
    { name: 'percentual_maximo', label: 'Máximo do mix (%)' },
  ],
};

/** The share of sales that a line should have. */
export function LineBandFields({ line, band }: Props) {
  const save = useSaveMixComercialLinhaConfig();
  // A line without a stored band gets the full range of 0 to 100.
  const stored = {
    percentual_minimo: band?.percentual_minimo ?? 0,
    percentual_maximo: band?.percentual_maximo ?? 100,
  };
  // One after the other: the second of two quick changes is compared with what the first one has left.
  const pending = useRef<{ band: Bounds; last: Promise<unknown> } | null>(null);

  function change(changed: Partial<Bounds>) {
    // With 10 to 40 stored, setting the minimum to 20 and at once the maximum to 50 compares 20–40
    // with 20–50 in the second call, not 10–40 with 10–50.
    const seen = pending.current?.band ?? stored;
    const next = { ...seen, ...changed };
    // Equal bounds pass. A refused band returns before `pending` is touched, so later changes do
    // not build on it.
    if (next.percentual_minimo > next.percentual_maximo) {
      notice.error('O mínimo da faixa não pode passar do máximo');
      return Promise.reject(new Error('band'));
    }
    const before = pending.current?.last ?? Promise.resolve();
    // An earlier failure is swallowed here only so that this save still runs; the earlier caller
    // gets the rejection through its own promise.
    const saving = before
      .catch(() => {})
      .then(() => save.mutateAsync({ linha_produto_id: line.id, ...changedColumns(seen, next, about) }));
    // Compared by identity when the save ends: a finished save must not clear the entry of a newer
    // one still waiting.
    const mine = { band: next, last: saving };
    pending.current = mine;
    return saving.finally(() => {
      if (pending.current === mine) pending.current = null;
    });
  }

  return (
    <span className={styles.band}>
      <span>Mix:</span>
      <SavedNumberField
        field={PercentField}
        aria-label={`Mínimo de ${line.nome}`}
        canBeEmpty
        rightSection={null}
        stored={stored.percentual_minimo}
        onSave={(value) => change({ percentual_minimo: value ?? 0 })}
      />
      <span>-</span>
      <SavedNumberField
        field={PercentField}
        aria-label={`Máximo de ${line.nome}`}
        canBeEmpty
        rightSection={null}
        stored={stored.percentual_maximo}
        onSave={(value) => change({ percentual_maximo: value ?? 0 })}
      />
      <span>%</span>
    </span>
  );
}
