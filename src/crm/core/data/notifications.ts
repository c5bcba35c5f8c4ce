/*
 * Collects the company's open activities and tickets for the notifications and reads them again
 * every minute. Both lists are fetched side by side and go through notificationsOf together with
 * the time of the read.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { notificationsOf } from '../rules/notifications';
import { useCrmCompanyId } from './catalogs';

const WEEK_MS = 7 * 86_400_000;

/** What waits in the whole company, whoever it is assigned to. */
export function useCrmNotifications() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-notifications', companyId],
    reads: ['crm_activities', 'crm_tickets'],
    enabled: companyId !== '',
    refetchInterval: 60_000,
    queryFn: async () => {
      // One moment serves both the query's limit and notificationsOf, so the two cannot disagree
      // about what is due.
      const now = new Date();
      // The due date has an upper limit but no lower one, so overdue activities come along. Sorted
      // ascending, the cuts at 20 and 10 keep the earliest due dates and the oldest tickets.
      const [activities, tickets] = await Promise.all([
        supabase
          .from('crm_activities')
          .select('id, title, due_date, type')
          .eq('company_id', companyId)
          .is('completed_at', null)
          .not('due_date', 'is', null)
          .lte('due_date', new Date(now.getTime() + WEEK_MS).toISOString())
          .order('due_date')
          .order('id')
          .limit(20),
        supabase
          .from('crm_tickets')
          .select('id, titulo, prioridade, created_at')
          .eq('company_id', companyId)
          .in('status', ['aberto', 'em_andamento'])
          .order('created_at')
          .order('id')
          .limit(10),
      ]);
      return notificationsOf(dataOrThrow(activities), dataOrThrow(tickets), now);
    },
  });
}
