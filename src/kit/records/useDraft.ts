import { useMemo, useState } from 'react';
import { useAskBeforeLeaving } from '../dialogs/useAskBeforeLeaving';

type Edited<Stored, Draft> = { draft: Draft; seen: Draft; of: Stored; isChanged: boolean };

/**
 * A whole that is edited on the page, such as a list of rows: it follows what is stored until somebody changes it,
 * then stays as typed until it is saved. `draftOf` stands outside of the component. Mount it anew for another record.
 */
export function useDraft<Stored, Draft>(stored: Stored, draftOf: (stored: Stored) => Draft) {
  const [edited, setEdited] = useState<Edited<Stored, Draft> | null>(null);
  const begun = useMemo(() => draftOf(stored), [draftOf, stored]);
  const isChanged = edited?.isChanged === true;
  const current = edited && (isChanged || edited.of === stored) ? edited : { draft: begun, seen: begun };
  useAskBeforeLeaving(isChanged);
  return {
    draft: current.draft,
    isChanged,
    /** As it was when the first change was made: what others have changed since then is found out by it. */
    seen: current.seen,
    replace: (draft: Draft) => setEdited({ draft, seen: current.seen, of: stored, isChanged: true }),
    /** What was changed while this was on its way stays to be saved. */
    markSaved: (saved: Draft) =>
      setEdited((now) =>
        now?.draft === saved
          ? { ...now, seen: saved, of: stored, isChanged: false }
          : now && { ...now, seen: saved },
      ),
  };
}
