import { useOnOpen } from '../dialogs/useOnOpen';
import { useTyped } from './useTyped';

/**
 * The fields of a dialog that draws them itself. What was typed lies over the record as its list has it now: read
 * anew in the meantime, it shows through wherever nobody typed. `seen` is what an edit is compared with;
 * where the form shows less than its `row` holds, `seenRow` goes to `changedColumns` with it.
 */
export function useDialogForm<Form extends object>(open: boolean, stored: Form, row?: object | null) {
  const { values, seen, seenRow, change, forget } = useTyped(stored, row);
  const newId = useOnOpen(open, () => forget());
  return { form: values, seen, seenRow, change, newId };
}

/** The row of a list as it is now, for a dialog that is opened with one of its rows. */
export const newestOf = <Row extends { id: string }>(
  rows: readonly Row[] | undefined,
  chosen: Row | null,
): Row | null => chosen && (rows?.find(({ id }) => id === chosen.id) ?? chosen);
