const textOf = (value: unknown) => JSON.stringify(value);
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Emptied in a form, or never filled. */
export const isEmpty = (value: unknown) =>
  value === null || value === undefined || (typeof value === 'string' && value.trim() === '');

/** A form leaves the seconds out. */
const withoutSeconds = (text: string) => text.replace(/^(\d\d:\d\d):00$/, '$1');
const MOMENT = /^\d{4}-\d\d-\d\dT/;

/** A form holds some values otherwise than the table does: trimmed, as text, in another time zone. */
export function isSameValue(one: unknown, other: unknown): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other);
  if (typeof one === 'object' || typeof other === 'object') return textOf(one) === textOf(other);
  const [a, b] = [one, other].map((value) => withoutSeconds(String(value).trim())) as [string, string];
  return a === b || (MOMENT.test(a) && MOMENT.test(b) && Date.parse(a) === Date.parse(b));
}

/** Entries with an id stay the same entry while their fields change; others are what they say. */
const keyOf = (item: unknown) => (isObject(item) && item.id !== undefined ? `id ${item.id}` : textOf(item));
const byKey = <Item>(list: readonly Item[]) => new Map(list.map((item) => [keyOf(item), item]));

/**
 * What was added to a list, taken out of it and changed in it, done again on the list as it is now. `undefined` where
 * somebody has to decide.
 */
export function mergeList<Item>(
  seen: readonly Item[],
  mine: readonly Item[],
  now: readonly Item[],
): Item[] | undefined {
  const [before, after, current] = [byKey(seen), byKey(mine), byKey(now)];
  const added = mine.filter((item) => !before.has(keyOf(item)));
  const removed = seen.filter((item) => !after.has(keyOf(item)));
  const changed = mine.filter((item) => {
    const stored = before.get(keyOf(item));
    return stored !== undefined && textOf(stored) !== textOf(item);
  });
  // Only put into another order, or two versions of one entry: neither can be told from the lists.
  const isEntryChangedTwice =
    added.some((item) => typeof item === 'object') && removed.some((item) => !current.has(keyOf(item)));
  if (added.length + removed.length + changed.length === 0 || isEntryChangedTwice) return undefined;
  for (const item of changed) {
    const key = keyOf(item);
    const merged = current.has(key) ? mergeValue(before.get(key), item, current.get(key)) : item;
    if (merged === undefined) return undefined;
    current.set(key, merged as Item);
  }
  for (const item of removed) current.delete(keyOf(item));
  for (const item of added) current.set(keyOf(item), item);
  return [...current.values()];
}

/**
 * A change made to `seen`, done again on the value as it is now: lists by what was added and removed, objects by
 * their fields. `undefined` where both changed the same thing, and somebody has to decide.
 */
export function mergeValue(seen: unknown, mine: unknown, now: unknown): unknown {
  // Nothing would be overwritten, and forms fill in what is missing.
  if (isEmpty(now) || isSameValue(seen, now) || isSameValue(mine, now)) return mine;
  if (Array.isArray(mine) && Array.isArray(now)) return mergeList(Array.isArray(seen) ? seen : [], mine, now);
  if (!isObject(mine) || !isObject(now)) return undefined;
  const before = isObject(seen) ? seen : {};
  const merged = { ...now };
  for (const name of new Set([...Object.keys(before), ...Object.keys(mine)])) {
    if (textOf(before[name]) === textOf(mine[name])) continue;
    if (!(name in mine)) delete merged[name];
    else {
      merged[name] = mergeValue(before[name], mine[name], now[name]);
      if (merged[name] === undefined) return undefined;
    }
  }
  return merged;
}
