import { useState } from 'react';
import { useOnOpen } from '../dialogs/useOnOpen';

/**
 * The fields of a dialog that draws them itself. What was typed lies over the record as its list has it now: read
 * anew in the meantime, it shows through wherever nobody typed. `stored` is what an edit is compared with.
 */
export function useDialogForm<Form extends object>(open: boolean, stored: Form) {
  const [changes, setChanges] = useState<Partial<Form>>({});
  const newId = useOnOpen(open, () => setChanges({}));
  return {
    form: { ...stored, ...changes },
    change: (more: Partial<Form>) => setChanges((before) => ({ ...before, ...more })),
    newId,
  };
}

/** The row of a list as it is now, for a dialog that is opened with one of its rows. */
export const newestOf = <Row extends { id: string }>(
  rows: readonly Row[] | undefined,
  chosen: Row | null,
): Row | null => chosen && (rows?.find(({ id }) => id === chosen.id) ?? chosen);
