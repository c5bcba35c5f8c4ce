/** A large table is compared with the backend in this many slices, by the first digits of a uuid. */
const SLICES = 1024;

/** What the backend said of each slice when its rows were read; null where the device has changed one since. */
export type CatalogMarks = {
  /** Whose rows they are, and how they were chosen. */
  scope: string;
  column: string;
  slices: (number | null)[];
};

export const sliceOf = (id: unknown) => Number.parseInt(String(id).slice(0, 3), 16) >> 2;

const firstIdOf = (slice: number) =>
  `${(slice << 2).toString(16).padStart(3, '0')}00000-0000-0000-0000-000000000000`;

/** The ids of these slices as conditions for `or`; neighbours share one. */
export function conditionsFor(column: string, slices: readonly number[]): string[] {
  const conditions: string[] = [];
  for (let at = 0; at < slices.length; at += 1) {
    const first = slices[at]!;
    while (slices[at + 1] === slices[at]! + 1) at += 1;
    const end = slices[at]! + 1;
    const from = `${column}.gte.${firstIdOf(first)}`;
    conditions.push(end < SLICES ? `and(${from},${column}.lt.${firstIdOf(end)})` : from);
  }
  return conditions;
}

export const changedSlices = (known: CatalogMarks['slices'], present: readonly number[]) =>
  present.flatMap((mark, slice) => (known[slice] === mark ? [] : [slice]));

/** Rows in a slice that is said to be empty were chosen in another way, so its mark would hide their changes. */
export function marksFor(
  rows: readonly Record<string, unknown>[],
  { scope, column, slices }: CatalogMarks,
): CatalogMarks {
  const trusted = [...slices];
  for (const row of rows) {
    const slice = sliceOf(row[column]);
    if (trusted[slice] === 0) trusted[slice] = null;
  }
  return { scope, column, slices: trusted };
}
