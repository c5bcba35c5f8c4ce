/** A field of a form, for the question that names it: `RecordField` has all of it. */
type NamedField = { name: string; label: string; options?: readonly { value: string; label: string }[] };

export type AboutColumns = {
  /** They name the columns in a question about them. */
  fields?: readonly NamedField[];
  /** Columns that are one decision, such as shares of 100 %: one changed, all go. */
  together?: readonly string[];
  /** Asked for where the question would not tell which of several records it means. */
  recordName?: () => Promise<string | undefined>;
};

/** What the user had before him as he changed it. */
export type Seen = AboutColumns & { values: { readonly [Column: string]: unknown } };

/** Spread and rest take it along, requests leave it out. */
const SEEN = Symbol('seen');

export const seenWith = (changes: object): Seen | undefined => (changes as { [SEEN]?: Seen })[SEEN];

/**
 * What an edit sends: only what differs from the record as it was loaded. Somebody else may have changed the rest
 * in the meantime. The loaded values go along unseen: where somebody has changed the same column, `updateRow` and
 * `upsertRow` find it out by them, and ask. A form may show less than its table holds, such as the day of a moment:
 * `seenRow` has the table's own values then, or the difference would pass for somebody's change.
 */
export function changedColumns<Columns extends object>(
  loaded: { readonly [Name in keyof Columns]?: unknown },
  columns: Columns,
  { seenRow, ...about }: AboutColumns & { seenRow?: object | null } = {},
): Partial<Columns> {
  const isChanged = ([name, value]: [string, unknown]) =>
    JSON.stringify(value ?? null) !== JSON.stringify(loaded[name as keyof Columns] ?? null);
  const differing = Object.entries(columns).filter(isChanged);
  const isTogether = differing.some(([name]) => about.together?.includes(name));
  const changed = isTogether
    ? Object.entries(columns).filter((entry) => isChanged(entry) || about.together?.includes(entry[0]))
    : differing;
  const held: Seen['values'] = { ...loaded, ...seenRow };
  const values = Object.fromEntries(changed.map(([name]) => [name, held[name] ?? null]));
  return { ...Object.fromEntries(changed), [SEEN]: { ...about, values } } as unknown as Partial<Columns>;
}
