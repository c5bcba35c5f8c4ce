/** Kinds that browsers draw and that carry no code, with a text of their own and where it stands in the file. */
const KINDS: readonly [type: string, at: number, mark: string][] = [
  ['image/png', 0, '\u0089PNG\r\n'],
  ['image/jpeg', 0, '\u00ff\u00d8\u00ff'],
  ['image/gif', 0, 'GIF8'],
  ['image/webp', 8, 'WEBP'],
  ['image/avif', 4, 'ftypavi'],
];
export const PICTURE_START_BYTES = 16;

/** What the content itself says that it is: names and declared types prove nothing. Null for anything else. */
export function pictureTypeOf(content: Uint8Array): string | null {
  const start = String.fromCharCode(...content.subarray(0, PICTURE_START_BYTES));
  return KINDS.find(([, at, mark]) => start.startsWith(mark, at))?.[0] ?? null;
}
