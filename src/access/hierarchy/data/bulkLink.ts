/*
 * Creates the links from many people to one superior in batches, reporting progress on the way. A
 * batch starts only after the one before has settled and a short pause has passed, which limits
 * how many requests run together.
 */
import { linkSuperior } from '@/access/data/hierarchyWrites';
import { chunksOf } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';

/**
 * Upper limit of requests in flight from one run.
 */
const AT_ONCE = 10;
/** Lets the progress be drawn and the backend breathe. */
const PAUSE_MS = 50;

/**
 * current counts the settled requests, failed ones included, so it reaches total even when some
 * links fail.
 */
export type BulkProgress = { current: number; total: number };
type BulkLink = { superiorId: VendedorId; tipoVinculo: string; vendedorIds: readonly VendedorId[] };

/** One failure doesn't stop the others; the answer counts both. */
export async function linkMany(
  { superiorId, tipoVinculo, vendedorIds }: BulkLink,
  onProgress: (progress: BulkProgress) => void,
): Promise<{ successes: number; failures: number }> {
  const total = vendedorIds.length;
  const outcomes: PromiseSettledResult<void>[] = [];
  onProgress({ current: 0, total });
  // 25 ids make batches of 10, 10 and 5, and the reports read 0, 10, 20 and 25.
  for (const batch of chunksOf(vendedorIds, AT_ONCE)) {
    outcomes.push(
      ...(await Promise.allSettled(
        batch.map((vendedorId) => linkSuperior({ vendedorId, superiorId, tipoVinculo })),
      )),
    );
    onProgress({ current: outcomes.length, total });
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  const successes = outcomes.filter(({ status }) => status === 'fulfilled').length;
  return { successes, failures: total - successes };
}
