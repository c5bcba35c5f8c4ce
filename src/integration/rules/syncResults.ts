/** What an import did to one table. */
export type SyncTableResult = {
  table: string;
  inserted: number;
  updated: number;
  /**
   * A part without it counts as 0 once two parts are added up.
   */
  deactivated?: number;
  errors: string[];
  totalSourceRecords?: number;
};

/** A long import comes in parts: those of one table are one result. */
export function mergeSyncResults(
  merged: readonly SyncTableResult[],
  part: readonly SyncTableResult[],
): SyncTableResult[] {
  // A Map keeps the order of first entry, so a table stays in its place when later parts add to
  // it. Parts with 500 and 200 inserted rows give 700, and their errors are joined in order.
  // `totalSourceRecords` stays as the first part gave it.
  const byTable = new Map(merged.map((result) => [result.table, result]));
  for (const result of part) {
    const before = byTable.get(result.table);
    byTable.set(
      result.table,
      before
        ? {
            ...before,
            inserted: before.inserted + result.inserted,
            updated: before.updated + result.updated,
            deactivated: (before.deactivated ?? 0) + (result.deactivated ?? 0),
            errors: [...before.errors, ...result.errors],
          }
        : result,
    );
  }
  return [...byTable.values()];
}

/**
 * With 500 done of 1200 the text reads "Processando: clientes: 500/1200". A total that is missing
 * or 0 shows as "?".
 */
export const syncProgress = (
  offsets: { readonly [table: string]: number },
  results: readonly SyncTableResult[],
): string =>
  `Processando: ${Object.entries(offsets)
    .map(
      ([table, done]) =>
        `${table}: ${done}/${results.find((result) => result.table === table)?.totalSourceRecords || '?'}`,
    )
    .join(', ')}`;
