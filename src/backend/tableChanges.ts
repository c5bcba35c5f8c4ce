import type { RealtimePostgresChangesPayload } from '@supabase/supabase-js';
import { supabase } from './client';

type Change = RealtimePostgresChangesPayload<Record<string, unknown>>;

type Subscription = {
  channel: string;
  table: string;
  event?: 'INSERT' | 'UPDATE' | 'DELETE' | '*';
  filter?: string;
};

type Shared = { listeners: Set<(change: Change) => void>; stop: () => void };

const open = new Map<string, Shared>();

/**
 * Calls back at every change of a table that the user may read; returns what ends it. Screens that ask for the
 * same channel share one, since the backend refuses a second subscription under a name still in use.
 */
export function onTableChange(
  { channel, table, event = '*', filter }: Subscription,
  listener: (change: Change) => void,
): () => void {
  let shared = open.get(channel);
  if (!shared) {
    const listeners: Shared['listeners'] = new Set();
    const tell = (change: Change) => {
      for (const each of listeners) each(change);
    };
    // A name of its own for each opening: the former one of the same name may still be closing.
    const opened = supabase
      .channel(`${channel}-${crypto.randomUUID()}`)
      .on('postgres_changes', { event: event as '*', schema: 'public', table, filter }, tell)
      .subscribe();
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
