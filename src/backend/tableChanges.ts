import { REALTIME_SUBSCRIBE_STATES } from '@supabase/supabase-js';
import { enteredCompany } from '@/shared/enteredCompany';
import { supabase } from './client';

type Subscription = { channel: string; table: string; filter?: string };

/** How often a screen asks where nothing tells it of changes. */
const ASK_EVERY_MS = 30_000;

type Shared = { listeners: Set<() => void>; stop: () => void };

const open = new Map<string, Shared>();

/**
 * Calls back at every change of a table that the user may read, and when the line is back after a break, since nobody
 * repeats what was missed; returns what ends it. Screens that ask for the same channel share one, since the backend
 * refuses a second subscription under a name still in use.
 */
export function onTableChange({ channel, table, filter }: Subscription, listener: () => void): () => void {
  // The channel carries no pass: it would tell of changes in the operator's own company.
  if (enteredCompany) {
    const timer = setInterval(() => document.hidden || listener(), ASK_EVERY_MS);
    return () => clearInterval(timer);
  }
  let shared = open.get(channel);
  if (!shared) {
    const listeners: Shared['listeners'] = new Set();
    const tell = () => {
      for (const each of listeners) each();
    };
    let wasOpen = false;
    // A name of its own for each opening: the former one of the same name may still be closing.
    const opened = supabase
      .channel(`${channel}-${crypto.randomUUID()}`)
      .on('postgres_changes', { event: '*', schema: 'public', table, filter }, tell)
      .subscribe((state) => {
        if (state !== REALTIME_SUBSCRIBE_STATES.SUBSCRIBED) return;
        if (wasOpen) tell();
        wasOpen = true;
      });
    shared = { listeners, stop: () => void supabase.removeChannel(opened) };
    open.set(channel, shared);
  }
  const { listeners, stop } = shared;
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0 || open.get(channel)?.listeners !== listeners) return;
    open.delete(channel);
    stop();
  };
}
