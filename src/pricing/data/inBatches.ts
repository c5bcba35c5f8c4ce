import { useState } from 'react';
import { chunksOf } from '@/shared/chunks';

export type Progress = { done: number; total: number };

/** What one request carries: thousands of rows show how far they are, and a lost one costs little. */
const ROWS_PER_REQUEST = 100;

/** Writes many rows, one request after the other. The first refused one ends it. */
export async function inBatches<T>(
  rows: readonly T[],
  write: (batch: T[]) => Promise<unknown>,
  onProgress: (progress: Progress) => void,
) {
  let done = 0;
  onProgress({ done, total: rows.length });
  for (const batch of chunksOf(rows, ROWS_PER_REQUEST)) {
    await write(batch);
    done += batch.length;
    onProgress({ done, total: rows.length });
  }
}

/** How far a write is; null while none runs. */
export function useProgress() {
  const [progress, setProgress] = useState<Progress | null>(null);
  const tracked = async <Result>(work: (onProgress: typeof setProgress) => Promise<Result>) => {
    try {
      return await work(setProgress);
    } finally {
      setProgress(null);
    }
  };
  return { progress, tracked };
}
