import { useState } from 'react';

/**
 * Runs `reset` as a dialog opens, before it is drawn: a draft left from last time is never seen, and a list that
 * refreshes behind the dialog does not touch what is being typed.
 */
export function useOnOpen(open: boolean, reset: () => void) {
  const [wasOpen, setWasOpen] = useState(false);
  if (open === wasOpen) return;
  setWasOpen(open);
  if (open) reset();
}
