import { useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { explainFailure } from '@/shared/errors';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import type { SyncFieldMapping } from '../rules/mapping';
import { mergeSyncResults, type SyncTableResult, syncProgress } from '../rules/syncResults';

type Part = {
  success: boolean;
  error?: string;
  results?: SyncTableResult[];
  partial?: boolean;
  resumeOffsets?: { [table: string]: number };
};
type Outcome =
  | {
      success: true;
      results: SyncTableResult[] /** What was left when the parts ran out. */;
      unfinished?: string[];
    }
  | { success: false; error: string };

const MOST_PARTS = 100;

/** Fills tables from the external database, in parts that continue where the last one ended. */
export function useExternalDbSync() {
  const [loading, setLoading] = useState(false);
  const [results, setResults] = useState<SyncTableResult[]>([]);
  const [error, setError] = useState<string | null>(null);
  const [progress, setProgress] = useState<string | null>(null);

  async function sync(
    tables: readonly string[],
    mappings: { readonly [table: string]: SyncFieldMapping },
  ): Promise<Outcome> {
    setLoading(true);
    setError(null);
    setResults([]);
    beginLongOperation();
    let merged: SyncTableResult[] = [];
    let resumeOffsets: Part['resumeOffsets'];
    let part = 0;
    try {
      do {
        part += 1;
        setProgress(
          resumeOffsets
            ? `Continuando sincronização (parte ${part})... ${syncProgress(resumeOffsets, merged)}`
            : 'Sincronizando...',
        );
        const reply = await callFunction<Part>('sync-external-db', { tables, mappings, resumeOffsets });
        if (!reply.success) throw new Error(reply.error || 'Sync failed');
        merged = mergeSyncResults(merged, reply.results ?? []);
        setResults(merged);
        const left = reply.partial ? (reply.resumeOffsets ?? {}) : {};
        resumeOffsets = Object.keys(left).length > 0 ? left : undefined;
      } while (resumeOffsets && part < MOST_PARTS);
      return {
        success: true,
        results: merged,
        ...(resumeOffsets && { unfinished: Object.keys(resumeOffsets) }),
      };
    } catch (failure) {
      const message = explainFailure(failure) || 'Failed to sync';
      setError(message);
      return { success: false, error: message };
    } finally {
      setProgress(null);
      setLoading(false);
      endLongOperation();
    }
  }
  return { loading, results, error, progress, sync };
}
