/*
 * Runs an import as a series of requests: each reply brings results and may bring offsets, which
 * the next request sends back to continue from there. Results are merged and shown after each
 * part. A run that ends with offsets left, by a failure or by reaching the limit of parts, is
 * remembered for a while, and the same request made again picks it up.
 */
import { useRef, useState } from 'react';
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

/**
 * Bounds the loop for one call of sync; a resumed run counts from 1 again.
 */
const MOST_PARTS = 100;
/** Later the source has moved on, and is read from the begin. */
const RESUMED_WITHIN_MS = 15 * 60_000;

/** An import that was broken off: asked for once more, it goes on from there. */
type Stopped = {
  at: number;
  asked: string;
  results: SyncTableResult[];
  resumeOffsets: NonNullable<Part['resumeOffsets']>;
};

/** Fills tables from the external database, in parts that continue where the last one ended. */
export function useExternalDbSync() {
  const [loading, setLoading] = useState(false);
  const [results, setResults] = useState<SyncTableResult[]>([]);
  const [error, setError] = useState<string | null>(null);
  const [progress, setProgress] = useState<string | null>(null);
  // A ref, because nothing on screen depends on it; it is gone when the component unmounts.
  const stopped = useRef<Stopped | null>(null);

  async function sync(
    tables: readonly string[],
    mappings: { readonly [table: string]: SyncFieldMapping },
  ): Promise<Outcome> {
    setLoading(true);
    setError(null);
    // Compared as text, so the same tables in another order count as a different import and start
    // afresh.
    const asked = JSON.stringify([tables, mappings]);
    const before =
      stopped.current?.asked === asked && Date.now() - stopped.current.at < RESUMED_WITHIN_MS
        ? stopped.current
        : null;
    // Forgotten at the start; the finally block stores it again if offsets are still left.
    stopped.current = null;
    let merged = before?.results ?? [];
    let resumeOffsets = before?.resumeOffsets;
    setResults(merged);
    beginLongOperation();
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
        // A partial reply without offsets, or with an empty set, ends the loop, since there is
        // nothing to continue from.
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
      // Both variables change only after a good reply. If part 3 fails, the results and offsets of
      // part 2 are kept; if the very first part of a fresh run fails, there are no offsets and
      // nothing is remembered.
      if (resumeOffsets) stopped.current = { at: Date.now(), asked, results: merged, resumeOffsets };
      setProgress(null);
      setLoading(false);
      endLongOperation();
    }
  }
  return { loading, results, error, progress, sync };
}
