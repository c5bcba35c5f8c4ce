/*
 * Sorts table rows by a value read from each, leaving the given array untouched.
 */
import { onFirstUse } from '@/shared/onFirstUse';

export type SortValue = string | number | Date | boolean | null | undefined;
export type TableSort = { key: string; descending: boolean };

/**
 * Base sensitivity treats "água" and "Agua" as equal.
 */
const collator = onFirstUse(() => new Intl.Collator('pt-BR', { numeric: true, sensitivity: 'base' }));

/** Rows without a value come last, whichever way the column is sorted. */
export function sortRows<Row>(
  rows: readonly Row[],
  readValue: ((row: Row) => SortValue) | undefined,
  descending: boolean,
): readonly Row[] {
  if (!readValue) return rows;
  const direction = descending ? -1 : 1;
  const isEmpty = (value: SortValue) => value === null || value === undefined || value === '';
  return rows
    .map((row) => ({ row, value: readValue(row) }))
    .sort((a, b) => {
      // Returns before `direction` is applied, which keeps empty cells last both ways. Two empty
      // ones give 0 and stay in their given order.
      if (isEmpty(a.value) || isEmpty(b.value)) return Number(isEmpty(a.value)) - Number(isEmpty(b.value));
      if (typeof a.value === 'string' && typeof b.value === 'string') {
        return direction * collator().compare(a.value, b.value);
      }
      // Dates compare by their milliseconds, and false (0) comes before true (1).
      return direction * (Number(a.value) - Number(b.value));
    })
    .map(({ row }) => row);
}
