import { useState } from 'react';
import { useUnsavedWork } from '../dialogs/useUnsavedWork';

/**
 * What was changed in a form that lies over stored values: a refreshed record shows through wherever nobody typed,
 * and only the changes are saved.
 */
export function useChanges<Values extends object>() {
  const [changes, setChanges] = useState<Partial<Values>>({});
  useUnsavedWork(Object.keys(changes).length > 0);
  return {
    changes,
    change: (more: Partial<Values>) => setChanges((current) => ({ ...current, ...more })),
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
