import { PostgrestClient } from '@supabase/postgrest-js';
import { anonKey, backendUrl } from './env';
import type { Database } from './types';

/** Reads and writes as a stranger, also on the device of somebody who is signed in: for the pages of visitors. */
export const publicClient = new PostgrestClient<Database>(`${backendUrl}/rest/v1`, {
  headers: { apikey: anonKey, Authorization: `Bearer ${anonKey}` },
  // Queries try again by themselves; with both, a lost signal is told after half a minute only.
  retry: false,
});
