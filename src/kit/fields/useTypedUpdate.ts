import { startTransition, useCallback, useRef } from 'react';
import { flushSync } from 'react-dom';

/** With more work than this a letter might miss the frame that it would otherwise appear in. */
const FITS_IN_FRAME_MS = 9;
/** A single slow update may have been the machine's doing: after so many letters the list gets another chance. */
const LETTERS_APART = 6;

/**
 * For a field whose text filters a list. A quick list changes in the same frame as the letter, not in the one after
 * it; a heavy one, or any on a slow phone, follows when there is time, so that typing never waits.
 */
export function useTypedUpdate() {
  const lettersApart = useRef(0);
  return useCallback((showLetter: () => void, updateList: () => void) => {
    if (lettersApart.current > 0) {
      lettersApart.current -= 1;
      showLetter();
      startTransition(updateList);
      return;
    }
    const start = performance.now();
    flushSync(() => {
      showLetter();
      updateList();
    });
    if (performance.now() - start > FITS_IN_FRAME_MS) lettersApart.current = LETTERS_APART;
  }, []);
}
