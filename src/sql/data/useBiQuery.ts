/*
 * Sends actions to the 'bi-query' function and tracks their progress and last failure for the
 * component using it.
 */
import { useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { explainFailure } from '@/shared/errors';
import type { BiQueryReply, TableColumn } from '../rules/biReply';

/**
 * A null reply or one without success becomes 'Query failed'; a thrown error becomes its
 * explanation, or a fixed text if there is none.
 */
async function ask(body: object): Promise<BiQueryReply> {
  try {
    const reply = await callFunction<BiQueryReply | null>('bi-query', body);
    return reply?.success ? reply : { success: false, error: 'Query failed' };
  } catch (error) {
    return { success: false, error: explainFailure(error) || 'Failed to execute query' };
  }
}

/** The company's own tables, listed and queried. No call throws: a failure comes back as a reply, and as `error`. */
export function useBiQuery() {
  // A count, since calls may overlap: when one of two ends it drops to 1 and loading stays true.
  const [running, setRunning] = useState(0);
  const [error, setError] = useState<string | null>(null);
  // Made once in the state initializer, so the functions keep their identity between renders.
  const [calls] = useState(() => {
    async function call(body: object): Promise<BiQueryReply> {
      setRunning((count) => count + 1);
      setError(null);
      const reply = await ask(body);
      if (!reply.success) setError(reply.error ?? null);
      setRunning((count) => count - 1);
      return reply;
    }
    return {
      // A failed call also gives an empty list; only the error tells the two apart.
      listTables: async () => ((await call({ action: 'tables' })).data ?? []) as { table_name: string }[],
      getColumns: async (table: string) =>
        ((await call({ action: 'columns', table })).data ?? []) as TableColumn[],
      previewTable: (table: string, limit = 100) => call({ action: 'preview', table, limit }),
      executeQuery: (query: string) => call({ action: 'query', query }),
    };
  });
  return { ...calls, loading: running > 0, error };
}
