import type { Seen } from '@/shared/changedColumns';
import { isEmpty, isSameValue } from '@/shared/mergeChanges';
import { dataOrThrow, supabase } from './client';
import { overNewest } from './overNewest';
import type { Json } from './types';

type Columns = Record<string, unknown>;

const MOST_ATTEMPTS = 4;
/** Addresses have a limit, and a change may carry many columns. */
const LONGEST_IN_ADDRESS = 200;
/** Addresses end up in logs. The address of an outside service may hold its key, too. */
const SECRET = /token|secret|password|senha|key|url/;

const fitsAddress = ([name, value]: [string, unknown]) =>
  typeof value === 'string'
    ? value.length <= LONGEST_IN_ADDRESS && !SECRET.test(name)
    : typeof value !== 'object' || value === null;

/** A value that its column could not hold, such as an emptied date, matches nothing. */
const isUncomparable = (error: { code?: string } | null) => error?.code?.startsWith('22');

/** What this device itself has written or tried to: a list that is not read again yet makes it look like news. */
const ownWrites = new Map<string, Columns>();

export function rememberOwnWrite(table: string, match: object, changes: object) {
  const row = `${table} ${JSON.stringify(match)}`;
  ownWrites.set(row, { ...ownWrites.get(row), ...changes });
}

const ownWriteOf = (table: string, match: object) => ownWrites.get(`${table} ${JSON.stringify(match)}`) ?? {};

/** Writes while the row still holds `held`; nothing where it doesn't. */
async function writeWhile(
  table: string,
  match: Columns,
  changes: Columns,
  held: Columns,
): Promise<Columns[]> {
  if (!Object.entries(held).every(fitsAddress)) {
    const written = await supabase.rpc('alterar_se_igual', {
      p_tabela: table,
      p_onde: match as Json,
      p_colunas: changes as Json,
      p_lidas: held as Json,
    });
    return dataOrThrow(written) as Columns[];
  }
  let update = supabase
    .from(table as 'produtos')
    .update(changes as never)
    .match(match);
  for (const [name, value] of Object.entries(held))
    update = value === null ? update.is(name as 'id', null) : update.eq(name as 'id', value as string);
  const written = await update.select();
  return isUncomparable(written.error) && Object.keys(held).length > 0 ? [] : dataOrThrow(written);
}

/**
 * Changes the row that `match` names, as long as the changed columns still hold what the user had seen; otherwise
 * his changes are brought over what they hold now, and tried again. Gives the written row, if there is one.
 */
export async function writeOverSeen(table: string, match: Columns, given: Columns, seen: Seen) {
  let changes = Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined));
  // An emptied field of a form is a missing value in the table.
  let before: Columns = Object.fromEntries(
    Object.entries(seen.values).map(([name, value]) => [name, isEmpty(value) ? null : value]),
  );
  const own = ownWriteOf(table, match);
  let isRead = false;
  /** What was just read and is there still does not count as the same, such as a number with too many digits. */
  let isHeldInVain = false;
  for (let attempt = 1; attempt <= MOST_ATTEMPTS; attempt++) {
    if (Object.keys(changes).length > 0) {
      rememberOwnWrite(table, match, changes);
      const held = Object.entries(before).filter(([name]) => name in changes && !isHeldInVain);
      const written = await writeWhile(table, match, changes, Object.fromEntries(held));
      if (written.length > 0) return written;
    }
    const rows = dataOrThrow(
      await supabase
        .from(table as 'produtos')
        .select()
        .match(match),
    );
    const [now] = rows as Columns[];
    // Written whatever it holds, and still unchanged: it may only be read.
    if (!now || isHeldInVain) return [];
    // Lists and objects are merged anyway, and an own one may hold what a colleague had put in.
    const isOwn = (name: string) =>
      !isRead && name in own && typeof now[name] !== 'object' && isSameValue(own[name], now[name]);
    const values = Object.fromEntries(
      Object.entries(before).map(([name, value]) => [name, isOwn(name) ? now[name] : value]),
    );
    changes = await overNewest(changes, { ...seen, values }, now);
    if (Object.keys(changes).length === 0) return rows;
    const newest = Object.fromEntries(Object.keys(before).map((name) => [name, now[name] ?? null]));
    isHeldInVain = isRead && JSON.stringify(newest) === JSON.stringify(before);
    before = newest;
    isRead = true;
  }
  throw new Error('Outra pessoa está salvando o mesmo registro. Salve de novo em alguns segundos.');
}
