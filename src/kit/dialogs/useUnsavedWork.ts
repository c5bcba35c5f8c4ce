import { useEffect } from 'react';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';

/** A new version of the app waits while the page holds changes that were not saved yet. */
export const useUnsavedWork = (isChanged: boolean) =>
  useEffect(() => {
    if (!isChanged) return;
    beginLongOperation();
    return endLongOperation;
  }, [isChanged]);
