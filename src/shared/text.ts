import { formatNumber } from './numbers';
import { onFirstUse } from './onFirstUse';

const collator = onFirstUse(() => new Intl.Collator('pt-BR'));

/** As a dictionary has them: "Água" stands among the A's. */
export const compareTexts = (a: string, b: string) => collator().compare(a, b);

export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '');

/** Lower case without accents, so that "acucar" finds "Açúcar". */
export const normalizeText = (text: string) => withoutAccents(text).toLowerCase();

/** One text, or the fields of a record that may be searched. */
export type Searched = string | readonly (string | number | null | undefined)[];

/** Signs that people write or leave out: "12.345.678/0001-95", "S/A", "D'Ávila". */
const OPTIONAL_SIGNS = /[-./()+'"*%_\\]/g;

/** "5 kg" and "(19) 99999-1234" are found without their spaces, too; "tipo 1 25" stays apart. */
const SPACES_IN_NUMBERS = /(\d) (?=[a-z]|\d[\d ]{3})/g;

/** What searches look through. `private.search_text` in the database does the same. */
export const searchableText = (text: Searched) =>
  // Fields are kept apart by a sign that nobody types, so that no word runs over from one into the next.
  normalizeText(typeof text === 'string' ? text : text.join('\n'))
    .replace(OPTIONAL_SIGNS, '')
    .replace(SPACES_IN_NUMBERS, '$1');

export const searchWords = (search: string) =>
  normalizeText(search).replace(OPTIONAL_SIGNS, '').split(/\s+/).filter(Boolean);

/** Every word of the search stands somewhere in the text, which comes from `searchableText`. */
export const hasAllWords = (searchable: string, words: readonly string[]) =>
  words.every((word) => searchable.includes(word));

/** No accents, words in any order, numbers with or without their signs. For thousands of rows take `textFinder`. */
export function matchesSearch(text: Searched, search: string): boolean {
  const words = searchWords(search);
  return words.length === 0 || hasAllWords(searchableText(text), words);
}

/** `matchesSearch` over a long list: its texts are prepared once, not with every letter typed. */
export function textFinder<Item>(items: readonly Item[], textOf: (item: Item) => Searched) {
  let texts: string[] | undefined;
  return (search: string): readonly Item[] => {
    const words = searchWords(search);
    if (words.length === 0) return items;
    texts ??= items.map((item) => searchableText(textOf(item)));
    return items.filter((_, index) => hasAllWords(texts![index]!, words));
  };
}

/** "Maria da Silva" → "MD" */
export const initialsOf = (name: string) =>
  name
    .split(/\s+/)
    .map((word) => [...word][0] ?? '')
    .slice(0, 2)
    .join('')
    .toUpperCase();

/** "1 pedido", "3 pedidos" */
export const countOf = (count: number, one: string, many: string) =>
  `${formatNumber(count)} ${count === 1 ? one : many}`;

export const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Leaves out what is missing, and its separator with it. */
export const joinFilled = (parts: readonly (string | 0 | false | null | undefined)[], separator: string) =>
  parts.filter(Boolean).join(separator);

/** A stored value as text, lists and objects as JSON. */
export const valueText = (value: unknown) =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);
