import { useState } from 'react';
import { useAskBeforeLeaving } from '../dialogs/useAskBeforeLeaving';

/**
 * What was changed in a form on the page that lies over stored values: a refreshed record shows through wherever
 * nobody typed, only the changes are saved, and the page asks before they are left.
 */
export function useChanges<Values extends object>() {
  const [changes, setChanges] = useState<Partial<Values>>({});
  const isChanged = Object.keys(changes).length > 0;
  useAskBeforeLeaving(isChanged);
  return {
    changes,
    isChanged,
    change: (more: Partial<Values>) => setChanges((current) => ({ ...current, ...more })),
    discard: () => setChanges({}),
    /** What was changed while these were on their way stays to be saved. */
    markSaved: (saved: Partial<Values>) =>
      setChanges(
        (current) =>
          Object.fromEntries(
            Object.entries(current).filter(([name, value]) => value !== saved[name as keyof Values]),
          ) as Partial<Values>,
      ),
  };
}
