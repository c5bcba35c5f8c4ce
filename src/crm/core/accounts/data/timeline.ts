/*
 * Gathers the rows behind the unified timeline of an account, a contact or both. The hook drops
 * missing ids and asks fetchSources for the rows, which timelineOf then merges into one list.
 * Opportunities are read only with an account id, activities and messages only with a contact id.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useCrmCompanyId } from '../../data/catalogs';
import { type TimelineSources, timelineOf } from '../rules/timeline';

export type TimelineOf = { account_id?: string; contact_id?: string };

const newest = { ascending: false } as const;

/**
 * The queries are built first and sent when awaited, one after another; a failure in one rejects
 * the whole timeline.
 */
async function fetchSources(company_id: string, about: TimelineOf): Promise<TimelineSources> {
  // Both ids narrow the same query, so with both given an event must match both. Fifty rows are
  // enough, because timelineOf keeps no more than 50 in the end.
  const events = supabase
    .from('crm_timeline')
    .select('id, tipo, titulo, descricao, created_at, metadata')
    .match({ company_id, ...about })
    .order('created_at', newest)
    .order('id')
    .limit(50);
  const { account_id, contact_id } = about;
  const deals =
    account_id &&
    supabase
      .from('crm_opportunities')
      .select('id, title, value, status, created_at')
      .match({ company_id, account_id })
      .order('created_at', newest)
      .order('id')
      .limit(20);
  const activities =
    contact_id &&
    supabase
      .from('crm_activities')
      .select('id, title, description, type, completed_at, created_at')
      .match({ company_id, contact_id })
      .order('created_at', newest)
      .order('id')
      .limit(20);
  return {
    events: dataOrThrow(await events),
    deals: deals ? dataOrThrow(await deals) : [],
    activities: activities ? dataOrThrow(await activities) : [],
    messages: contact_id ? await fetchMessages(company_id, contact_id) : [],
  };
}

async function fetchMessages(company_id: string, contact_id: string) {
  // Just one conversation is used, the one with the latest message. Postgres puts nulls first in
  // descending order, so without nullsFirst: false a conversation with no message date would win.
  const latest = supabase
    .from('crm_conversations')
    .select('id')
    .match({ company_id, contact_id })
    .order('last_message_at', { ascending: false, nullsFirst: false })
    .order('id')
    .limit(1);
  const [conversation] = dataOrThrow(await latest);
  // A contact without a conversation has no messages, which is no error.
  if (!conversation) return [];
  return dataOrThrow(
    await supabase
      .from('crm_messages')
      .select('id, content, is_from_contact, created_at')
      .eq('conversation_id', conversation.id)
      .order('created_at', newest)
      .order('id')
      .limit(20),
  );
}

/** Of an account, a contact, or what concerns both. */
export function useUnifiedTimeline({ account_id, contact_id }: TimelineOf) {
  const companyId = useCrmCompanyId();
  // Leaves out undefined and empty ids, so they reach neither the filters nor the query key. With
  // neither id, about is {} and the query stays disabled; otherwise it would read the events of
  // the whole company.
  const about = { ...(account_id && { account_id }), ...(contact_id && { contact_id }) };
  return useQuery({
    queryKey: ['crm-unified-timeline', companyId, about],
    reads: ['crm_timeline', 'crm_activities', 'crm_opportunities', 'crm_conversations', 'crm_messages'],
    enabled: companyId !== '' && Object.keys(about).length > 0,
    queryFn: async () => timelineOf(await fetchSources(companyId, about)),
  });
}
