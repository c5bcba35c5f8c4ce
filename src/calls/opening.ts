import { useSyncExternalStore } from 'react';
import { createListeners } from '@/shared/listeners';

/** A dialog that is mounted once, above all pages, and opened by a call from any of them. */
export function createOpening<Request>() {
  let request: Request | null = null;
  const listeners = createListeners<null>();
  const set = (next: Request | null) => {
    request = next;
    listeners.notify(null);
  };
  return {
    /** Does nothing while it is open: what is being typed there comes first. */
    open: (wanted: Request) => {
      if (request === null) set(wanted);
    },
    close: () => set(null),
    useRequest: () => useSyncExternalStore(listeners.add, () => request),
  };
}
