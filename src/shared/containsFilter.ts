/**
 * The text of an `or` filter that finds rows where any of the columns contains what the user typed. Everything
 * typed is text to find: no character of it can end the value, add a condition or act as a wildcard.
 */
export function containsFilter(columns: readonly string[], typed: string): string {
  const pattern = typed
    .replace(/[\\%_]/g, '\\$&')
    // The filter syntax reads a star as "any text" and knows no way to escape it; "any one character" is nearest.
    .replaceAll('*', '_');
  const quoted = `"%${pattern.replace(/[\\"]/g, '\\$&')}%"`;
  return columns.map((column) => `${column}.ilike.${quoted}`).join(',');
}
