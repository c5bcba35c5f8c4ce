import { forgetStoredSession, supabase } from '@/backend/client';
import { isNetworkErrorMessage, withNetworkTimeout } from '@/backend/network';

export type AuthOutcome = { error: Error | null };

/** A dead line must not keep a person waiting: signing out goes on without an answer, signing in says so. */
const SIGN_OUT_CALL_MS = 3000;
const SIGN_IN_CALL_MS = 20_000;

export async function logActivity(action: 'login' | 'logout', details: { email: string } | null) {
  try {
    await withNetworkTimeout(
      supabase.rpc('log_user_activity', {
        p_action: action,
        p_entity_type: 'session',
        p_entity_id: null,
        p_entity_name: null,
        p_details: details,
      }),
      SIGN_OUT_CALL_MS,
    );
  } catch {
    // The log is a courtesy to the administrator; it never stands between a person and the app.
  }
}

export async function signIn(email: string, password: string): Promise<AuthOutcome> {
  try {
    const { data, error } = await withNetworkTimeout(
      supabase.auth.signInWithPassword({ email, password }),
      SIGN_IN_CALL_MS,
    );
    if (!error && data.user) void logActivity('login', { email });
    return { error };
  } catch (error) {
    return { error: error as Error };
  }
}

/** A login with which nobody has entered yet: no answer told of it, or its e-mail was still to be confirmed. */
let openSignUp: string | null = null;

export async function signUp(email: string, password: string, nome: string): Promise<AuthOutcome> {
  const { data, error: refusal } = await supabase.auth.signUp({
    email,
    password,
    options: { emailRedirectTo: `${window.location.origin}/`, data: { nome } },
  });
  // Where e-mails are confirmed, a taken address is answered like a new one, only without an identity.
  const isTaken = data.user?.identities?.length === 0;
  const error = isTaken ? new Error('User already registered') : refusal;
  if (error && openSignUp === email && /already registered/i.test(error.message)) {
    // The first try had arrived, and may be confirmed by now. Turned away, the person would never get to join the company.
    const entered = await signIn(email, password);
    if (entered.error) return { error };
    openSignUp = null;
    return entered;
  }
  const isOpen = error ? isNetworkErrorMessage(error.message) : !data.session;
  openSignUp = isOpen ? email : null;
  return { error };
}

export async function endBackendSession() {
  try {
    // This device only: leaving the office computer must not stop the phone's orders from being sent.
    const { error } = await withNetworkTimeout(supabase.auth.signOut({ scope: 'local' }), SIGN_OUT_CALL_MS);
    if (!error) return;
  } catch {
    // Handled below, like an answer with an error.
  }
  // The client keeps its session when the server could not be told; the next start would be signed in again.
  forgetStoredSession();
}
