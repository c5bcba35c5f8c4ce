/** The ids travel in the address, and servers refuse one that is too long. */
export const IDS_PER_REQUEST = 150;

export function chunksOf<T>(items: readonly T[], size: number): T[][] {
  const chunks: T[][] = [];
  for (let start = 0; start < items.length; start += size) chunks.push(items.slice(start, start + size));
  return chunks;
}

/**
 * Asks for a long list of ids part by part. The rows arrive in the order in which the parts finish; a part that
 * fails fails the whole read.
 */
export async function fetchInChunks<Id, Row>(
  ids: readonly Id[],
  fetchChunk: (ids: Id[]) => Promise<readonly Row[]>,
  workers = 1,
): Promise<Row[]> {
  const chunks = chunksOf(ids, IDS_PER_REQUEST);
  const rows: Row[] = [];
  let next = 0;
  const work = async () => {
    while (next < chunks.length) {
      const chunk = chunks[next]!;
      next += 1;
      for (const row of await fetchChunk(chunk)) rows.push(row);
    }
  };
  await Promise.all(Array.from({ length: Math.max(1, Math.min(workers, chunks.length)) }, work));
  return rows;
}

/** `fetchInChunks` for a read that not everybody has narrowed by ids: `null` asks once, for all rows. */
export const fetchWithin = async <Id, Row>(
  ids: readonly Id[] | null,
  fetchPart: (ids: Id[] | null) => Promise<readonly Row[]>,
): Promise<Row[]> => (ids ? fetchInChunks(ids, fetchPart) : [...(await fetchPart(null))]);
