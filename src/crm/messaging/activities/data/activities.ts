/*
 * Reads and writes the activities of the current CRM company. The hooks wrap the table calls in
 * the shared useQuery and useWrite, naming the tables they read or change. Activity, the row type
 * used across the screens, is derived from the query itself, so a change to the select changes
 * that type as well.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { useCrmCompanyId } from '../../../core/data/catalogs';
import { activityColumns } from '../../../core/rules/activityColumns';
import type { ActivityForm } from '../rules/activities';

export type ActivityState = 'all' | 'pending' | 'completed';

/**
 * Rows come by due date, earliest first, with undated ones at the end. The order by id settles
 * ties, so that activities due at the same moment don't swap places between reads.
 */
async function fetchActivities(companyId: string, state: ActivityState) {
  const all = supabase
    .from('crm_activities')
    .select('*, contact:crm_contacts(name, phone), opportunity:crm_opportunities(title)')
    .eq('company_id', companyId)
    .order('due_date', { nullsFirst: false })
    .order('id');
  // The query is sent only when awaited, so the filter can still be added after the ordering.
  // Pending means completed_at is null, completed means it is not.
  return dataOrThrow(
    await (state === 'pending'
      ? all.is('completed_at', null)
      : state === 'completed'
        ? all.not('completed_at', 'is', null)
        : all),
  );
}
export type Activity = Awaited<ReturnType<typeof fetchActivities>>[number];

/**
 * The state is part of the key, so each filter has its own cached result. `reads` names the
 * contact and opportunity tables too, because the select embeds columns from both.
 */
export function useCrmActivities(state: ActivityState) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-activities', companyId, state],
    reads: ['crm_activities', 'crm_contacts', 'crm_opportunities'],
    enabled: companyId !== '',
    queryFn: () => fetchActivities(companyId, state),
  });
}

/**
 * Only deals with status 'open' are offered. One that has since closed is not in this list, though
 * an activity may still point to it.
 */
export function useOpenDeals(enabled: boolean) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-opportunities-select', companyId],
    reads: ['crm_opportunities'],
    enabled: enabled && companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_opportunities')
          .select('id, title')
          .eq('company_id', companyId)
          .eq('status', 'open')
          .order('title')
          .order('id'),
      ),
  });
}

const changes = ['crm_activities', 'crm_timeline'] as const;

/**
 * `seen` decides the kind of write: null inserts a new row, anything else updates the row with
 * this id.
 */
type Save = { id: string; seen: ActivityForm | null; seenRow: object; form: ActivityForm };

export function useSaveActivity() {
  const company_id = useCrmCompanyId();
  const userId = useAuth().user?.id ?? null;
  return useWrite({
    write: ({ id, seen, seenRow, form }: Save) => {
      // The form and the seen values both pass through activityColumns, so the two are compared in
      // the same shape.
      const columns = activityColumns(form);
      // In the insert the id, company and assignee come after the form's columns and so win over
      // them. A new activity is assigned to whoever creates it, or to nobody when no user is
      // known.
      return seen
        ? updateRow('crm_activities', id, changedColumns(activityColumns(seen), columns, { seenRow }))
        : insertRow('crm_activities', { ...columns, id, company_id, assigned_to: userId });
    },
    success: (_, { seen }) => (seen ? 'Atividade atualizada!' : 'Atividade criada!'),
    failure: '',
    changes,
  });
}

export const useCompleteActivity = () =>
  useWrite({
    // Completing stores the present moment by this device's clock; unticking clears it back to
    // null.
    write: ({ id, isDone }: { id: string; isDone: boolean }) =>
      updateRow('crm_activities', id, { completed_at: isDone ? new Date().toISOString() : null }),
    failure: '',
    changes,
  });

/**
 * Deletes at once. The question to the user is asked by the caller, before this runs.
 */
export const useDeleteActivity = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_activities', id),
    success: 'Atividade excluída!',
    failure: '',
    changes,
  });
