export const withoutAccents = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '');

/** Lower case without accents, so that "acucar" finds "Açúcar". */
export const normalizeText = (text: string) => withoutAccents(text).toLowerCase();

export const searchWords = (search: string) => normalizeText(search).split(/\s+/).filter(Boolean);

/** Every word of the search stands somewhere in the text; `normalizedText` comes from `normalizeText`. */
export const hasAllWords = (normalizedText: string, words: readonly string[]) =>
  words.every((word) => normalizedText.includes(word));

export const matchesSearch = (text: string, search: string) =>
  hasAllWords(normalizeText(text), searchWords(search));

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
  `${count.toLocaleString('pt-BR')} ${count === 1 ? one : many}`;

export const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Leaves out what is missing, and its separator with it. */
export const joinFilled = (parts: readonly (string | 0 | false | null | undefined)[], separator: string) =>
  parts.filter(Boolean).join(separator);
