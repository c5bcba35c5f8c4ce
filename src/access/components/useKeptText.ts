import { useSyncExternalStore } from 'react';
import { storedUserId } from '@/backend/client';
import { useUnsavedWork } from '@/kit/dialogs/useUnsavedWork';
import { createListeners } from '@/shared/listeners';

const texts = new Map<string, string>();
const listeners = createListeners<null>();

function keep(key: string, text: string) {
  if (text) texts.set(key, text);
  else texts.delete(key);
  listeners.notify(null);
}

/**
 * A few words typed beside a record, such as a comment, until they are sent: closed before, the record has them again
 * when it is opened the next time. `place` names the record and the field.
 */
export function useKeptText(place: string) {
  const key = `${storedUserId()} ${place}`;
  const text = useSyncExternalStore(listeners.add, () => texts.get(key) ?? '');
  useUnsavedWork(text !== '');
  return {
    text,
    change: (typed: string) => keep(key, typed),
    /** What was typed since stays. */
    markSent: (sent: string) => texts.get(key) === sent && keep(key, ''),
  };
}
