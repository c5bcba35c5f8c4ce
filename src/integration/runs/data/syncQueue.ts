/*
 * Gives components the job queue of the current company, and the writes that add, start and delete
 * jobs. Polling every five seconds and a live table subscription keep the list current. The writes
 * are separate hooks except for adding, which needs the tenant that useSyncQueue already holds.
 */
import { useCallback } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow } from '@/backend/answers';
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow } from '@/backend/rowWrites';
import { useLiveTable } from '@/backend/useLiveTable';
import { useWrite } from '@/backend/useWrite';
import type { SyncJob } from '../rules/syncRun';

/**
 * A single shared array: a fresh [] on each render would change jobs while there is no data, and
 * with it the identity of getJobForSource.
 */
const NONE: SyncJob[] = [];

type NewJob = Pick<SyncJob, 'source_type' | 'source_id' | 'source_name'> &
  Partial<Pick<SyncJob, 'target_table' | 'priority'>>;

/** The newest jobs of the company, and how to add one. */
export function useSyncQueue() {
  const { tenantId, withTenant } = useTenant();
  const query = useQuery({
    queryKey: ['sync-queue', tenantId],
    reads: ['sync_queue'],
    enabled: tenantId !== null,
    refetchInterval: 5_000,
    // Just the 50 newest jobs are loaded, so the derived lists and getJobForSource know nothing of
    // older ones.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('sync_queue')
          .select('*')
          .order('created_at', { ascending: false })
          .order('id')
          .limit(50),
      ),
  });
  useLiveTable({ table: 'sync_queue', enabled: tenantId !== null });
  const enqueue = useWrite({
    // The defaults fill in undefined values: without a priority the job gets 5, while an explicit
    // 0 stays 0.
    write: ({ target_table = null, priority = 5, ...source }: NewJob, ids) =>
      insertRow('sync_queue', { ...withTenant({ ...source, target_table, priority }), id: ids() } as never),
    success: 'Sincronização adicionada à fila',
    failure: 'Erro ao enfileirar',
    changes: ['sync_queue'],
  });
  const jobs = query.data ?? NONE;
  // Finds a job still open for the source, the newest if there are several. Completed and failed
  // jobs don't count, so the result is then undefined.
  const getJobForSource = useCallback(
    (sourceId: string) =>
      jobs.find(
        ({ source_id, status }) => source_id === sourceId && ['pending', 'processing'].includes(status),
      ),
    [jobs],
  );
  return {
    query,
    enqueue,
    getJobForSource,
    activeJobs: jobs.filter(({ status }) => status === 'processing'),
    pendingJobs: jobs.filter(({ status }) => status === 'pending'),
  };
}

export const useProcessJob = () =>
  useWrite({
    // The function can answer without an error and still report success as false; throwing turns
    // that into a failed write. A null reply or one without the field passes as done.
    write: async (job_id: string) => {
      const reply = await callFunction<{ success?: boolean } | null>('process-sync-queue', { job_id });
      if (reply?.success === false) throw new Error('Erro desconhecido');
    },
    success: 'Job processado!',
    failure: 'Erro',
    changes: ['sync_queue', 'sync_logs'],
  });

export const useDeleteJobs = () =>
  useWrite({
    // Returns the number of rows really deleted, which the success text shows; it can be lower
    // than the number of ids sent.
    write: async (ids: readonly string[]) => {
      const deleted = await changeRows(
        supabase.from('sync_queue').delete().in('id', ids).select('id'),
        1,
        'Nenhum job foi excluído. Verifique sua permissão de administrador neste tenant.',
      );
      return deleted.length;
    },
    success: (count) => `${count} job(s) excluído(s)`,
    failure: 'Erro ao excluir',
    changes: ['sync_queue'],
  });
