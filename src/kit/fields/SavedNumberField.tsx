import { type ComponentType, type FocusEvent, useRef, useState } from 'react';
import type { DecimalFieldProps } from './DecimalField';
import { isRefused } from './refusedField';

type Props = Omit<DecimalFieldProps, 'value' | 'onChange' | 'onBlur'> & {
  field: ComponentType<DecimalFieldProps>;
  stored: number | null;
  /** Called when the field is left with another value. */
  onSave: (value: number | null) => Promise<unknown>;
  /** Emptied means "no value"; otherwise an emptied field takes the stored one again. */
  canBeEmpty?: boolean;
};

/** A number in a list that is saved by itself as soon as its field is left. */
export function SavedNumberField({ field: Field, stored, onSave, canBeEmpty, ...input }: Props) {
  const [draft, setDraft] = useState<{ value: number | null } | null>(null);
  const saving = useRef<{ value: number | null } | null>(null);

  function leave({ currentTarget }: FocusEvent) {
    // It stands there with its fault, to be mended.
    if (!draft || isRefused(currentTarget)) return;
    const { value } = draft;
    const known = saving.current ? saving.current.value : stored;
    if (value === known || (value === null && !canBeEmpty)) {
      // What is on its way stays in sight until it is stored.
      return setDraft(saving.current);
    }
    const mine = { value };
    saving.current = mine;
    setDraft(mine);
    onSave(value)
      .catch(() => {
        // Told by the write; the field shows what is stored.
      })
      .finally(() => {
        if (saving.current === mine) saving.current = null;
        // On a slow line the next value may be typed by now.
        setDraft((now) => (now === mine ? null : now));
      });
  }

  return (
    <Field
      {...input}
      value={draft ? draft.value : stored}
      onChange={(value) => setDraft({ value })}
      onBlur={leave}
    />
  );
}
