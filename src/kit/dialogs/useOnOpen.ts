import { useState } from 'react';
import { newId } from '@/shared/ids';

/**
 * Runs `reset` as a dialog opens, before it is drawn: a draft left from last time is never seen, and a list that
 * refreshes behind the dialog does not touch what is being typed. Answers the id of the record that this opening
 * may create: saved again after a lost answer, with fields changed in between, it is still one.
 */
export function useOnOpen(open: boolean, reset: () => void): string {
  const [wasOpen, setWasOpen] = useState(false);
  const [recordId, setRecordId] = useState(newId);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) {
      setRecordId(newId());
      reset();
    }
  }
  return recordId;
}
