/** The column whose value the database refused, as far as its message tells: by the rule's name, or by the value. */
export function refusedColumn(
  message: string,
  row: Readonly<Record<string, unknown>>,
  table: string,
): string | null {
  const rule = /check constraint "([^"]+)"/.exec(message)?.[1];
  const value = /: "(.*)"$/.exec(message)?.[1];
  const found = Object.keys(row).find((column) =>
    rule ? rule.startsWith(`${table}_${column}_check`) : value !== undefined && String(row[column]) === value,
  );
  return found ?? null;
}
