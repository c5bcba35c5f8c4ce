/*
 * Reads what the CRM dashboard shows, one hook for each block: deal figures, monthly goal,
 * counters and the next activities. Each query belongs to the current company, has its id in the
 * key and stays disabled while that id is empty. Deals and goals pass through the pure functions
 * of the rules before they are cached, so the screen receives finished figures and not rows.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { todayKey } from '@/shared/dates';
import { useCrmCompanyId } from '../../data/catalogs';
import { dealFigures, monthlyGoal } from '../rules/figures';

export function useDealFigures() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-pipeline-stats', companyId],
    reads: ['crm_opportunities'],
    enabled: companyId !== '',
    queryFn: async () =>
      dealFigures(
        dataOrThrow(
          await supabase
            .from('crm_opportunities')
            .select('value, probability, status')
            .eq('company_id', companyId)
            .order('id'),
        ),
      ),
  });
}

/** The goals are those that the reports set and follow. */
export function useMonthlyGoal() {
  const companyId = useCrmCompanyId();
  // Year and month, as in "2025-03". It is part of the key, so a new month does not show the goal
  // cached for the last one.
  const month = todayKey().slice(0, 7);
  return useQuery({
    queryKey: ['crm-monthly-goal', companyId, month],
    reads: ['get_crm_target_progress'],
    enabled: companyId !== '',
    queryFn: async () =>
      monthlyGoal(
        dataOrThrow(await supabase.rpc('get_crm_target_progress', { p_company_id: companyId })),
        month,
      ),
  });
}

/**
 * A failed count has to throw, or it would be shown as a true zero; the message is kept and the
 * answer hangs on as cause.
 */
function counted({ count, error }: { count: number | null; error: { message: string } | null }): number {
  if (error) throw new Error(error.message, { cause: error });
  return count ?? 0;
}

export function useCrmCounters() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-counters', companyId],
    reads: ['crm_contacts', 'crm_conversations', 'crm_activities'],
    enabled: companyId !== '',
    queryFn: async () => {
      // Asks for the exact count with head, so no rows travel. The cast lets one builder type
      // serve three tables, which is why the status column below needs a cast as well.
      const rowsOf = (table: 'crm_contacts' | 'crm_conversations' | 'crm_activities') =>
        supabase
          .from(table as 'crm_activities')
          .select('id', { count: 'exact', head: true })
          .eq('company_id', companyId);
      // Sent side by side, as none needs another's answer. One failure fails all three counters.
      const [contacts, conversations, activities] = await Promise.all([
        rowsOf('crm_contacts'),
        rowsOf('crm_conversations').eq('status' as 'type', 'open'),
        rowsOf('crm_activities').is('completed_at', null),
      ]);
      return {
        contacts: counted(contacts),
        conversations: counted(conversations),
        activities: counted(activities),
      };
    },
  });
}

export function useUpcomingActivities() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-upcoming-activities', companyId],
    reads: ['crm_activities'],
    enabled: companyId !== '',
    // Undated activities come last and the id settles ties, so the five are the same on each read.
    // There is no lower limit on the date: unfinished ones from the past come first.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_activities')
          .select('id, title, type, due_date')
          .eq('company_id', companyId)
          .is('completed_at', null)
          .order('due_date', { nullsFirst: false })
          .order('id')
          .limit(5),
      ),
  });
}
