/*
 * Reads, clears and cancels sync runs. The list is polled every ten seconds and passes through
 * withoutStaleRuns before anyone sees it. Cancelling touches two tables one after the other, first
 * the log and then the queue, without a common transaction, so its errors tell which part didn't
 * happen.
 */
import { dataOrThrow } from '@/backend/answers';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import { queueSourceType, type SyncRun, withoutStaleRuns } from '../rules/syncRun';

export const useSyncLogs = () =>
  useQuery({
    queryKey: ['sync-logs'],
    reads: ['sync_logs'],
    refetchInterval: 10_000,
    meta: { keptOnDevice: false },
    // The limit applies before stale runs are dropped, so fewer than 100 may remain. The second
    // order by id keeps runs with the same start time in a steady sequence between polls.
    queryFn: async () =>
      withoutStaleRuns(
        dataOrThrow(
          await supabase
            .from('sync_logs')
            .select('*')
            .order('started_at', { ascending: false })
            .order('id')
            .limit(100),
        ),
      ),
  });

export const useClearLogs = () =>
  useWrite({
    // Running runs are spared, so clearing can't remove the log of a sync still at work.
    write: () =>
      changeRows(
        supabase.from('sync_logs').delete().neq('status', 'running').select('id'),
        1,
        'Nenhum log foi excluído.',
      ),
    success: 'Logs de sincronização limpos',
    failure: 'Erro ao limpar logs',
    changes: ['sync_logs'],
  });

export type CancelledRun = Pick<SyncRun, 'id' | 'source_id' | 'source_name' | 'source_type'>;

/** Marks the run as ended, and with it whatever of its source still waits in the queue. */
export async function cancelRun({ id, source_id, source_name, source_type }: CancelledRun) {
  // One timestamp for both updates, so the run and its jobs end at the same moment.
  const finished_at = new Date().toISOString();
  const cancelled = await changeRows(
    supabase
      .from('sync_logs')
      .update({
        status: 'error',
        finished_at,
        error_details: ['Processo cancelado manualmente pelo usuário'],
      })
      .eq('id', id)
      // One that has ended meanwhile keeps its result.
      .eq('status', 'running')
      .select('id'),
    'any',
  );
  // A source_id is matched when there is one; otherwise name and translated type must both fit.
  await changeRows(
    supabase
      .from('sync_queue')
      .update({ status: 'failed', finished_at, error_message: 'Cancelado manualmente pelo usuário' })
      .in('status', ['pending', 'processing'])
      .match(source_id ? { source_id } : { source_name, source_type: queueSourceType(source_type) })
      .select('id'),
    'any',
  ).catch((error) => {
    throw new Error(`os jobs da fila continuam: ${explainFailure(error)}`, { cause: error });
  });
  // Tested last, so the queue jobs are ended even if the run had finished before the update
  // reached it.
  if (cancelled.length === 0) throw new Error('ele já havia terminado');
}

export const useCancelRun = () =>
  useWrite({
    write: cancelRun,
    success: 'Processo cancelado',
    failure: 'Erro ao cancelar processo',
    changes: ['sync_logs', 'sync_queue'],
  });
