import { supabase } from '@/backend/client';

const LONGEST_WAIT_MS = 3_000;

/** Without an answer the pass still ends, together with the console's day: nobody waits for that. */
export async function endCompanyPass(): Promise<void> {
  await supabase.rpc('leave_entered_company').abortSignal(AbortSignal.timeout(LONGEST_WAIT_MS));
}
