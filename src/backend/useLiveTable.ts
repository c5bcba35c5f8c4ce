import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { refreshTables } from './queries';
import { onTableChange } from './tableChanges';
import type { TableName } from './tableEffects';

/** One deed often changes several rows, a moment apart. */
const SETTLE_MS = 500;
/** A whole company writes; a list need not be read anew for each of its changes. */
const SHORTEST_PAUSE_MS = 4_000;

type Live = {
  table: TableName;
  /** Only these rows, as in `chamado_id=eq.…`. */
  filter?: string;
  enabled?: boolean;
};

/** While a screen shows it, what others write to a table appears in every query that rests on it. */
export function useLiveTable({ table, filter, enabled = true }: Live) {
  const queryClient = useQueryClient();
  useEffect(() => {
    if (!enabled) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let last = 0;
    const refresh = () => {
      timer = undefined;
      last = Date.now();
      void refreshTables(queryClient, table);
    };
    const stop = onTableChange({ channel: `${table}:${filter ?? ''}`, table, filter }, () => {
      timer ??= setTimeout(refresh, Math.max(SETTLE_MS, last + SHORTEST_PAUSE_MS - Date.now()));
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [queryClient, table, filter, enabled]);
}
