/*
 * Reads the single schedule row and writes the on/off switch back to it. The write looks at the
 * row the query returned to choose between updating it and inserting the first one, and each
 * switch also sets the time of the next run.
 */
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';

const HOUR_MS = 60 * 60_000;

/** The company's hourly synchronisation of everything that is mapped. */
export function useSyncSchedule() {
  const query = useQuery({
    queryKey: ['sync-schedule'],
    reads: ['sync_schedule_config'],
    queryFn: async () => {
      const { data, error } = await supabase.from('sync_schedule_config').select('*').limit(1).maybeSingle();
      if (error) throw error;
      return data;
    },
  });
  const config = query.data ?? null;
  const write = useWrite({
    write: (enabled: boolean, ids) => {
      // Switching on at 10:15 UTC stores 11:15 UTC as the next run; switching off stores null, so
      // no stale time stays in the row.
      const next_sync_at = enabled ? new Date(Date.now() + HOUR_MS).toISOString() : null;
      return config
        ? updateRow('sync_schedule_config', config.id, { enabled, next_sync_at })
        : insertRow('sync_schedule_config', { id: ids(), enabled, frequency: 'hourly', next_sync_at });
    },
    success: (_, enabled) =>
      enabled ? 'Sincronização automática ativada' : 'Sincronização automática desativada',
    failure: 'Erro',
    changes: ['sync_schedule_config'],
  });
  return {
    query,
    config,
    isLoading: query.isLoading,
    error: query.error,
    setEnabled: write.mutate,
    toggleEnabled: () => write.mutate(!config?.enabled),
    isUpdating: write.isPending,
  };
}
