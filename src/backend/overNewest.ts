import { keepsOwnVersion } from '@/shared/bothChanged';
import { type AboutColumns, changedColumns, seenWith } from '@/shared/changedColumns';
import { describeChange } from '@/shared/columnNames';
import { isSameValue, mergeValue } from '@/shared/mergeChanges';

type Columns = { readonly [Name: string]: unknown };

/**
 * Changes that were made to `seen`, brought over the record as it is `now`. Columns changed there, too, are merged
 * where they can be; for the others the user decides, and those that he leaves to his colleague drop out, as does what
 * stands there already. A column without a seen value goes along as it is.
 */
export async function overNewest<Changes extends object>(
  changes: Changes,
  seen: AboutColumns & { values: Columns },
  now: object,
): Promise<Partial<Changes>> {
  const merged: Record<string, unknown> = {};
  const disputed: Record<string, unknown> = {};
  const newest = now as Columns;
  for (const [name, mine] of Object.entries(changes)) {
    const isKnown = name in seen.values && name in newest;
    if (isKnown && isSameValue(mine, newest[name])) continue;
    const value = isKnown ? mergeValue(seen.values[name], mine, newest[name]) : mine;
    if (value === undefined) disputed[name] = mine;
    else merged[name] = value;
  }
  const names = Object.keys(disputed);
  if (names.length > 0) {
    const record = await seen.recordName?.();
    const questions = names.map((name) => {
      const question = describeChange(name, disputed[name], newest[name], seen.fields);
      return record ? { ...question, label: `${record}: ${question.label}` } : question;
    });
    if (await keepsOwnVersion(questions)) Object.assign(merged, disputed);
    else if (names.some((name) => seen.together?.includes(name)))
      for (const name of seen.together ?? []) delete merged[name];
  }
  return merged as Partial<Changes>;
}

/**
 * For a record that is written in a way of its own: of what is to be sent, the changes are brought over the record as
 * `read` finds it; ids and the like go along. One that is gone is for the write to refuse.
 */
export async function overStored<Sent extends object>(
  sent: Sent,
  read: () => PromiseLike<object | null | undefined>,
): Promise<Partial<Sent>> {
  const seen = seenWith(sent);
  const now = seen && (await read());
  if (!now) return sent;
  const part = (isChange: boolean) =>
    Object.fromEntries(Object.entries(sent).filter(([name]) => name in seen.values === isChange));
  return { ...part(false), ...(await overNewest(part(true), seen, now)) } as Partial<Sent>;
}

/** The same for a record that is written whole: `mine` is `seen` with what its user has changed. */
export async function overNewestRecord<Columns extends object>(
  seen: Partial<Columns>,
  mine: Partial<Columns>,
  now: Columns,
  about: AboutColumns = {},
): Promise<Columns> {
  const changes = changedColumns<Partial<Columns>>(seen, mine);
  return { ...now, ...(await overNewest(changes, { ...about, values: seen }, now)) };
}

/** Equal keys count one by one: a list may hold the same product twice. */
function byKey<Line>(lines: readonly Line[], keyOf: (line: Line) => unknown) {
  const counts = new Map<unknown, number>();
  return new Map(
    lines.map((line) => {
      const key = keyOf(line);
      const count = (counts.get(key) ?? 0) + 1;
      counts.set(key, count);
      return [`${key} ${count}`, line];
    }),
  );
}

/** What both hold, in the order of the first. */
const orderOf = (lines: ReadonlyMap<string, unknown>, others: ReadonlyMap<string, unknown>) =>
  [...lines.keys()].filter((key) => others.has(key)).join();

/**
 * The lines of a record, such as the products of a combo: what was added to `seen`, taken out of it, changed in it and
 * put into another order, done again on the lines as they are `now`. Both carry the columns of `mine`.
 */
export async function overNewestLines<Line extends object>(
  seen: readonly Line[],
  mine: readonly Line[],
  now: readonly Line[],
  keyOf: (line: Line) => unknown,
  nameOf?: (line: Line) => Promise<string | undefined>,
): Promise<Line[]> {
  const isSame = (one: Line | undefined, other: Line) =>
    one !== undefined &&
    Object.entries(other).every(([name, value]) => isSameValue(one[name as keyof Line], value));
  // Nobody else has touched them: what was typed stands, with its order.
  if (seen.length === now.length && seen.every((line, place) => isSame(now[place], line))) return [...mine];
  const [before, after, newest] = [byKey(seen, keyOf), byKey(mine, keyOf), byKey(now, keyOf)];
  const merged = new Map<string, Line>();
  for (const [key, line] of newest) {
    const changed = after.get(key);
    const known = before.get(key);
    if (!changed && !known) merged.set(key, line);
    if (!changed) continue;
    const values = (known ?? {}) as Columns;
    const changes = changedColumns(values as Partial<Line>, changed);
    const recordName = nameOf && (() => nameOf(line));
    const about = { values: { ...emptyOf(changes), ...values }, recordName };
    merged.set(key, { ...line, ...(await overNewest(changes, about, line)) });
  }
  for (const [key, line] of after)
    if (!newest.has(key) && !isSame(before.get(key), line)) merged.set(key, line);
  if (orderOf(after, before) === orderOf(before, after)) return [...merged.values()];
  const keys = new Set([...after.keys(), ...merged.keys()]);
  return [...keys].flatMap((key) => merged.get(key) ?? []);
}

/** A line that both have added: what differs between them was nobody's before. */
const emptyOf = (columns: object) => Object.fromEntries(Object.keys(columns).map((name) => [name, null]));
