import { compareTexts, valueText } from '@/shared/text';
import type { SqlRow } from './biReply';

const isMissing = (value: unknown) => value === null || value === undefined;

export type ResultSort = { column: string; descending: boolean };

/**
 * Answers which rows to show, by their places in the result. The stored values are searched, not their looks; what
 * each step needs is prepared once, so that a key pressed only looks through finished texts.
 */
export function resultView(rows: readonly SqlRow[], columns: readonly string[]) {
  const asCame = rows.map((_, place) => place);
  let texts: string[] | undefined;
  const textAt = (place: number) => {
    texts ??= rows.map((row) =>
      // A word must not be found across two cells.
      columns
        .map((column) => (isMissing(row[column]) ? '' : valueText(row[column]).toLowerCase()))
        .join('\u0000'),
    );
    return texts[place]!;
  };
  let lastSort: ResultSort | null = null;
  let order = asCame;
  return (typed: string, sort: ResultSort | null): readonly number[] => {
    if (sort !== lastSort) order = sort ? sortedPlaces(rows, sort) : asCame;
    lastSort = sort;
    const wanted = typed.toLowerCase();
    return wanted ? order.filter((place) => textAt(place).includes(wanted)) : order;
  };
}

/** Numbers by value, anything else as text; what is missing stays last in both directions. */
function sortedPlaces(rows: readonly SqlRow[], { column, descending }: ResultSort): number[] {
  const sign = descending ? -1 : 1;
  const values = rows.map((row) => row[column]);
  const texts = values.map((value) => (isMissing(value) ? null : valueText(value)));
  return rows
    .map((_, place) => place)
    .sort((a, b) => {
      const [first, second] = [values[a], values[b]];
      if (texts[a] === null || texts[b] === null)
        return Number(texts[a] === null) - Number(texts[b] === null);
      if (typeof first === 'number' && typeof second === 'number') return sign * (first - second);
      return sign * compareTexts(texts[a]!, texts[b]!);
    });
}
