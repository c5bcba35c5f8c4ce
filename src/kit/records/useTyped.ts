import { useState } from 'react';

/**
 * What was typed lies over the stored values: read anew in the meantime, they show through wherever nobody typed.
 * `seen` is what to compare with at the end: in a changed field still the value that the user had before him.
 * `seenRow` is what `row`, from which `stored` was made, held in those fields at that moment.
 */
export function useTyped<Values extends object>(stored: Values, row?: object | null) {
  const [typed, setTyped] = useState<{ changes: Partial<Values>; seen: Partial<Values>; seenRow: object }>({
    changes: {},
    seen: {},
    seenRow: {},
  });
  return {
    values: { ...stored, ...typed.changes },
    seen: { ...stored, ...typed.seen },
    seenRow: typed.seenRow,
    changes: typed.changes,
    change: (more: Partial<Values>) =>
      setTyped(({ changes, seen, seenRow }) => ({
        changes: { ...changes, ...more },
        seen: { ...only(stored, more), ...seen },
        seenRow: { ...only(row ?? {}, more), ...seenRow },
      })),
    /** All of it, or what is saved: what was changed while that was on its way stays. */
    forget: (saved?: Partial<Values>) =>
      setTyped(({ changes, seen }) => {
        const isLeft = ([name, value]: [string, unknown]) =>
          saved !== undefined && value !== saved[name as keyof Values];
        const left = Object.fromEntries(Object.entries(changes).filter(isLeft)) as Partial<Values>;
        return { changes: left, seen: only({ ...seen, ...saved }, left), seenRow: {} };
      }),
  };
}

const only = <Values extends object>(values: Partial<Values>, names: object) =>
  Object.fromEntries(Object.entries(values).filter(([name]) => name in names)) as Partial<Values>;
