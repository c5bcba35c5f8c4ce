/*
 * Lists the dashboards, creates and removes them, and saves their settings. The list and the two
 * simple writes come from one hook, while saving has a hook of its own, because it first reads the
 * stored row and merges the caller's changes into it. The merged settings then go to a database
 * function together with a version.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { overNewestRecord } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow } from '@/backend/rowWrites';
import { saveOverNewest } from '@/backend/saveOverNewest';
import { useWrite } from '@/backend/useWrite';
import { seenWith } from '@/shared/changedColumns';
import type { BiDashboard } from '../rules/records';

type NewDashboard = { name: string; description: string; is_public?: boolean };

/** Those that the backend shows to the caller, the last changed first. */
export function useBiDashboards() {
  const { user } = useAuth();
  // Without a user the query stays disabled. Dashboards with the same updated_at are ordered by
  // id, which keeps the list steady.
  const query = useQuery({
    queryKey: ['bi-dashboards'],
    reads: ['bi_dashboards'],
    enabled: !!user,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('bi_dashboards')
          .select('*')
          .order('updated_at', { ascending: false })
          .order('id'),
      ),
  });
  const create = useWrite({
    write: (input: NewDashboard, ids) => insertRow('bi_dashboards', { id: ids(), ...input }),
    success: 'Dashboard criado com sucesso',
    failure: 'Erro ao criar dashboard',
    changes: ['bi_dashboards'],
  });
  const remove = useWrite({
    write: (id: string) => deleteRow('bi_dashboards', id),
    success: 'Dashboard removido com sucesso',
    failure: 'Erro ao remover dashboard',
    changes: ['bi_dashboards'],
  });
  return { query, create, remove };
}

/**
 * The description is added apart from the picked columns because it is always a text here, while
 * the stored one may be null.
 */
export type DashboardSettings = Pick<
  BiDashboard,
  'name' | 'is_public' | 'allowed_cargos' | 'allowed_user_ids'
> & { description: string };

/** Answers whether the caller still sees the dashboard. */
export const useUpdateBiDashboard = () =>
  useWrite({
    write: async ({ id, ...changes }: Partial<DashboardSettings> & { id: string }) => {
      // When seenWith has nothing to give, both seen and about become empty objects. Whatever it
      // returns besides values is kept in about for the merge.
      const { values: seen = {}, ...about } = seenWith(changes) ?? {};
      const { answer } = await saveOverNewest({
        rows: { table: 'bi_dashboards', column: 'id', owner: id },
        // Only what was changed; the stored ones fill in the rest.
        seen: seen as DashboardSettings,
        mine: changes as DashboardSettings,
        read: async () => {
          // single makes a missing row an error, unlike maybeSingle: there must be a stored row to
          // merge into. A null description becomes an empty text, as DashboardSettings demands.
          const stored = dataOrThrow(await supabase.from('bi_dashboards').select('*').eq('id', id).single());
          return { ...stored, description: stored.description ?? '' };
        },
        merge: (before, mine, now) => overNewestRecord(before, mine, now as DashboardSettings, about),
        // The function is given every setting, not just the changed ones, so it needs the merged
        // record.
        write: (settings, version) =>
          supabase.rpc('salvar_bi_dashboard', {
            p_id: id,
            p_name: settings.name,
            p_description: settings.description,
            p_is_public: settings.is_public,
            p_allowed_cargos: settings.allowed_cargos,
            p_allowed_user_ids: settings.allowed_user_ids,
            p_versao: version,
          }),
      });
      return answer;
    },
    // A save can succeed and still shut the caller out, for example by changing the allowed users,
    // so the message depends on the answer.
    success: (isVisible) =>
      isVisible
        ? 'Configurações salvas'
        : 'Configurações salvas. Você não está entre quem pode ver este dashboard.',
    failure: 'Erro ao atualizar dashboard',
    changes: ['salvar_bi_dashboard'],
  });
