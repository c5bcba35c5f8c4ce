/** Older programs still write their files in the code page of Windows: read as UTF-8, every accent would be lost. */
export function decodeText(bytes: ArrayBuffer): string {
  const [first, second] = new Uint8Array(bytes, 0, Math.min(2, bytes.byteLength));
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}

const LOST_LETTER = '\uFFFD';

/** An earlier program has put this mark in the place of letters that it could not read. */
export const hasLostLetters = (value: unknown): boolean =>
  JSON.stringify(value ?? null).includes(LOST_LETTER);
