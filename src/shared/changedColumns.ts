/**
 * What an edit sends: only what differs from the record as it was loaded. Somebody else may have changed the rest
 * in the meantime.
 */
export function changedColumns<Columns extends object>(
  loaded: { readonly [Name in keyof Columns]?: unknown },
  columns: Columns,
): Partial<Columns> {
  const isChanged = ([name, value]: [string, unknown]) =>
    JSON.stringify(value ?? null) !== JSON.stringify(loaded[name as keyof Columns] ?? null);
  return Object.fromEntries(Object.entries(columns).filter(isChanged)) as Partial<Columns>;
}
