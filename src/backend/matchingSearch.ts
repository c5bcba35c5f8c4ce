import { searchWords } from '@/shared/text';

type Filtered = { like(column: 'busca', pattern: string): unknown };

/**
 * Narrows the read of a table that has the column `busca` to the rows that fit what was typed. The words bring no
 * sign along that means anything in a pattern, and each is sent as a value of its own.
 */
export const matchingSearch = <Query extends Filtered>(query: Query, typed: string): Query =>
  searchWords(typed).reduce((narrowed, word) => narrowed.like('busca', `%${word}%`) as Query, query);
