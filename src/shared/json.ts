/** For records kept on the device: a missing or damaged text counts as no record. */
export function parseJsonLeniently<T>(text: string | null | undefined): T | null {
  if (!text) return null;
  try {
    return JSON.parse(text) as T;
  } catch {
    return null;
  }
}
