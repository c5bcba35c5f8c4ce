/*
 * Posts a named action for one company to the workspace function and returns its reply. Failures
 * are thrown, so callers need to handle only a reply or null.
 */
import { supabase } from '@/backend/client';
import { anonKey, functionsUrl } from '@/backend/env';
import { parseJsonLeniently } from '@/shared/json';
import { getSuperAdminToken } from './consoleSession';

const PATIENCE_MS = 60_000;

/** One deed in one company; null where there is nothing to answer. */
export async function callWorkspaceAction<Reply = unknown>(
  action: string,
  tenantId: string,
  data?: object,
): Promise<Reply | null> {
  const token = getSuperAdminToken();
  if (!token) throw new Error('Super Admin session expired. Please sign in again.');
  // The console token is required, the ordinary login is not: without a session the spread adds no
  // Authorization header.
  const { session } = (await supabase.auth.getSession()).data;
  const answer = await fetch(`${functionsUrl}/super-admin-workspace`, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      'x-super-admin-token': token,
      apikey: anonKey,
      ...(session && { Authorization: `Bearer ${session.access_token}` }),
    },
    body: JSON.stringify({ action, tenant_id: tenantId, data }),
    // An import of all tables answers only when it is through.
    signal: action === 'trigger_sync' ? undefined : AbortSignal.timeout(PATIENCE_MS),
  });
  const reply = parseJsonLeniently<Reply & { error?: unknown }>(await answer.text());
  // A reply with an `error` counts as failed even under status 200. Without such a text the
  // message names the status, as in "Edge function returned 500".
  if (!answer.ok || reply?.error) {
    throw new Error(String(reply?.error || `Edge function returned ${answer.status}`));
  }
  return reply;
}
