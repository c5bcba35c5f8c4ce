import { type AboutColumns, changedColumns } from '@/shared/changedColumns';
import { useAskBeforeLeaving } from '../dialogs/useAskBeforeLeaving';
import { useTyped } from './useTyped';

/**
 * A form on the page that lies over stored values: a refreshed record shows through wherever nobody typed, and the
 * page asks before changes are left. `changesOf(settled)` is what to save, `markSaved` takes the `changes` from before.
 */
export function useChanges<Values extends object>(stored: Values) {
  const { values, seen, changes, change, forget } = useTyped(stored);
  const isChanged = Object.keys(changes).length > 0;
  useAskBeforeLeaving(isChanged);
  return {
    values,
    changes,
    isChanged,
    change,
    discard: () => forget(),
    changesOf: (settled: Partial<Values> = values, about?: AboutColumns) =>
      changedColumns<Partial<Values>>(seen, settled, about),
    markSaved: (saved: Partial<Values>) => forget(saved),
  };
}
