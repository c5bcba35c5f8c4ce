import { useMemo, useState } from 'react';
import { useAskBeforeLeaving } from '../dialogs/useAskBeforeLeaving';

type Edited<Stored, Draft> = { draft: Draft; of: Stored; isChanged: boolean };

/**
 * A whole that is edited on the page, such as a list of rows: it follows what is stored until somebody changes it,
 * then stays as typed until it is saved. `draftOf` stands outside of the component. Mount it anew for another record.
 */
export function useDraft<Stored, Draft>(stored: Stored, draftOf: (stored: Stored) => Draft) {
  const [edited, setEdited] = useState<Edited<Stored, Draft> | null>(null);
  const begun = useMemo(() => draftOf(stored), [draftOf, stored]);
  const isChanged = edited?.isChanged === true;
  useAskBeforeLeaving(isChanged);
  return {
    draft: edited && (isChanged || edited.of === stored) ? edited.draft : begun,
    isChanged,
    replace: (draft: Draft) => setEdited({ draft, of: stored, isChanged: true }),
    /** What was changed while this was on its way stays to be saved. */
    markSaved: (saved: Draft) =>
      setEdited((now) => (now?.draft === saved ? { ...now, of: stored, isChanged: false } : now)),
  };
}
