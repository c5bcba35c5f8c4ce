/*
 * Reads and writes the automation rules of the current company, together with their actions, and
 * reads their logs and the members who may receive deals. A rule loaded by the list query comes
 * back to the save as `stored`, where it is the base for telling what to insert, update or delete.
 * Saving, toggling and deleting share one list of changed tables, the same two tables the list
 * query reads. Queries by company wait until the company id is no longer empty.
 */
import { fetchProfiles } from '@/access/data/profiles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Json, Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { changedColumns } from '@/shared/changedColumns';

export function useCrmAutomations() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-automations', companyId],
    reads: ['crm_automations', 'crm_automation_actions'],
    enabled: companyId !== '',
    // The nested actions come without a requested order, so they are sorted by `position` here.
    // Ordering by `id` after `created_at` keeps rules created at the same moment in a steady
    // order.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_automations')
          .select('*, actions:crm_automation_actions(*)')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ).map((rule) => ({ ...rule, actions: rule.actions.sort((a, b) => a.position - b.position) })),
  });
}
/**
 * Taken from the query result, so it follows the select, nested actions included.
 */
export type Automation = NonNullable<ReturnType<typeof useCrmAutomations>['data']>[number];

export type Config = { [name: string]: Json | undefined };
export type AutomationAction = Pick<Row<'crm_automation_actions'>, 'id' | 'action_type' | 'delay_minutes'> & {
  action_config: Config;
};
/**
 * `stored` is null for a new rule, and that alone decides between insert and update. `columns`
 * leaves out the company and the active state, because the insert adds both itself.
 */
type Saved = {
  id: string;
  stored: Automation | null;
  columns: { name: string; description: string | null; trigger_type: string; trigger_config: Config };
  actions: AutomationAction[];
};

const changes = ['crm_automations', 'crm_automation_actions'] as const;

/** Rule and actions have their ids from the start: saved again after a failure, nothing stands twice. */
export function useSaveCrmAutomation() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, stored, columns, actions }: Saved) => {
      if (!company_id) throw new Error('Empresa não encontrada');
      // The rule is written before its actions, since their rows refer to it by `automation_id`. A
      // new rule starts inactive and has to be switched on separately.
      await (stored
        ? updateRow('crm_automations', id, changedColumns(stored, columns))
        : insertRow('crm_automations', { ...columns, id, company_id, is_active: false }));
      // The place in the list becomes `position`: moving the third action to the front gives it 0
      // and the former first one 1. Writes run one after another, and a failure stops those that
      // follow.
      for (const [position, action] of actions.entries()) {
        const row = { ...action, automation_id: id, position };
        const before = stored?.actions.find((one) => one.id === action.id);
        if (!before) await insertRow('crm_automation_actions', row);
        else await updateRow('crm_automation_actions', action.id, changedColumns(before, row));
      }
      const kept = new Set(actions.map((action) => action.id));
      // With a, b and c stored and a, c and d kept, this yields b. A new rule has nothing stored,
      // so the list is empty and no delete is sent.
      const removed = stored?.actions.flatMap((action) => (kept.has(action.id) ? [] : action.id)) ?? [];
      if (removed.length > 0)
        // Gone already where the answer to the first try was lost.
        await changeRows(
          supabase.from('crm_automation_actions').delete().in('id', removed).select('id'),
          'any',
        );
    },
    success: (_, { stored }) => (stored ? 'Automação atualizada!' : 'Automação criada com sucesso!'),
    failure: 'Erro ao salvar automação',
    changes,
  });
}

export const useToggleCrmAutomation = () =>
  useWrite({
    // `is_active` is the state wanted, not the present one.
    write: ({ id, is_active }: { id: string; is_active: boolean }) =>
      updateRow('crm_automations', id, { is_active }),
    success: ({ is_active }) => (is_active ? 'Automação ativada!' : 'Automação desativada!'),
    failure: 'Erro ao alterar status',
    changes,
  });

export const useDeleteCrmAutomation = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_automations', id),
    success: 'Automação removida!',
    failure: 'Erro ao remover automação',
    changes,
  });

export const useCrmAutomationLogs = (id: string) =>
  useQuery({
    queryKey: ['crm-automation-logs', id],
    reads: ['crm_automation_logs'],
    staleTime: 0,
    // At most the 100 newest entries; older ones are not fetched.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_automation_logs')
          .select('*')
          .eq('automation_id', id)
          .order('executed_at', { ascending: false })
          .order('id')
          .limit(100),
      ),
  });

/** To whom a rule may give its deals. */
export function useCompanyMembers() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-automation-members', companyId],
    reads: ['crm_company_members', 'profiles'],
    enabled: companyId !== '',
    // Two steps: the membership rows give the user ids, then the profiles are fetched for those
    // ids.
    queryFn: async () => {
      const members = dataOrThrow(
        await supabase
          .from('crm_company_members')
          .select('user_id')
          .eq('company_id', companyId)
          .order('created_at')
          .order('id'),
      );
      return fetchProfiles(members.map(({ user_id }) => user_id));
    },
  });
}
