/** The query with a limit, unless the word stands anywhere in it. On a line of its own: a comment may end the text. */
export function withLimit(sql: string, rows: number): string {
  const text = sql.trim();
  return /limit/i.test(text) ? text : `${text.replace(/[;\s]+$/, '')}\nLIMIT ${rows}`;
}
