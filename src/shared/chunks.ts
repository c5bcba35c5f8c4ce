/** Longer lists of ids no longer fit into an address. */
export const IDS_PER_REQUEST = 200;

export function chunksOf<T>(items: readonly T[], size: number): T[][] {
  const chunks: T[][] = [];
  for (let start = 0; start < items.length; start += size) chunks.push(items.slice(start, start + size));
  return chunks;
}
