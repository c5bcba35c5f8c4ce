import type { SqlRow } from './biReply';

const isMissing = (value: unknown) => value === null || value === undefined;
const textOf = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

/** The stored values are searched, not their looks. Made once a result, so that each key finds quickly. */
export function rowSearch(rows: readonly SqlRow[], columns: readonly string[]) {
  let texts: string[] | undefined;
  return (typed: string): readonly SqlRow[] => {
    const wanted = typed.toLowerCase();
    if (!wanted) return rows;
    texts ??= rows.map((row) =>
      columns
        .map((column) => (isMissing(row[column]) ? '' : textOf(row[column]).toLowerCase()))
        // A word must not be found across two cells.
        .join('\u0000'),
    );
    return rows.filter((_, index) => texts![index]!.includes(wanted));
  };
}

const collator = new Intl.Collator('pt-BR');

/** Numbers by value, anything else as text; what is missing stays last in both directions. */
export function sortResult(rows: readonly SqlRow[], column: string, descending: boolean): SqlRow[] {
  const sign = descending ? -1 : 1;
  return rows
    .map((row) => ({ row, value: row[column] }))
    .sort(({ value: a }, { value: b }) => {
      if (isMissing(a) || isMissing(b)) return Number(isMissing(a)) - Number(isMissing(b));
      if (typeof a === 'number' && typeof b === 'number') return sign * (a - b);
      return sign * collator.compare(textOf(a), textOf(b));
    })
    .map(({ row }) => row);
}
