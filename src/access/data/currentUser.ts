import { supabase } from '@/backend/client';

/** Asks the server, so that a session which has ended there is noticed. */
export async function fetchCurrentUserId(): Promise<string> {
  const { data } = await supabase.auth.getUser();
  if (!data.user) throw new Error('Sessão ainda não disponível');
  return data.user.id;
}
