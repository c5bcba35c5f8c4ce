/*
 * Carries row changes from the database to the listeners that subscribed to them. Subscribing
 * prepares the table once, with a trigger, and then adds the listener; a notification later starts
 * a run that empties `local_backend.changes` and goes through the changes by id. For each change,
 * the listeners of its table are grouped by claims and filter, and one question per group decides
 * who gets the message. The subscriptions, the known columns of each table and the chain of runs
 * are the state that these steps share.
 */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Claims } from './claims';
import type { Database } from './database';
import { quoteName } from './rest/sql';

export type ChangeType = 'INSERT' | 'UPDATE' | 'DELETE';
type Row = Record<string, unknown>;
type StoredChange = {
  table_name: string;
  type: ChangeType;
  record: Row | null;
  old_record: Row | null;
  commit_timestamp: string;
};
type Column = { name: string; type: string; is_key: boolean; is_generated: boolean };

/** What the client library hands on to the listener. */
export type ChangeMessage = {
  schema: 'public';
  table: string;
  type: ChangeType;
  commit_timestamp: string;
  columns: { name: string; type: string }[];
  record?: Row;
  old_record?: Row;
  errors: null;
};

export type Subscription = {
  table: string;
  event: ChangeType | '*';
  filter?: ChangeFilter;
  /** Asked at each change, because a connection renews its token while it stays open. */
  claims: () => Claims;
  deliver: (message: ChangeMessage) => void;
};

/**
 * These go into the SQL text as they stand, while the values travel as parameters. `in` is absent
 * because it takes a list.
 */
const OPERATORS = { eq: '=', neq: '<>', lt: '<', lte: '<=', gt: '>', gte: '>=' } as const;
export type ChangeFilter = { column: string; operator: string; values: string[] };

/** Reads `column=eq.value` and `column=in.(a,b)`; null when it is neither. */
export function parseFilter(text: string): ChangeFilter | null {
  // The column ends at the first `=`, and the `s` flag lets a value hold line breaks. An empty
  // value counts: `name=eq.` gives one value, the empty text.
  const [, column, operator, value] = /^([^=]+)=([a-z]+)\.(.*)$/s.exec(text) ?? [];
  if (!column || !operator || value === undefined) return null;
  const unquote = (part: string) =>
    /^".*"$/s.test(part) ? part.slice(1, -1).replace(/\\(.)/gs, '$1') : part;
  if (operator in OPERATORS) return { column, operator, values: [unquote(value)] };
  if (operator !== 'in' || !/^\(.*\)$/s.test(value)) return null;
  // Quoted parts are matched first, so a comma inside them does not split: `in.(1,"a,b")` gives
  // `1` and `a,b`.
  const parts = value.slice(1, -1).match(/"(?:\\.|[^"\\])*"|[^,]+/gs) ?? [];
  return { column, operator, values: parts.map((part) => unquote(part.trim())) };
}

const pick = (row: Row, names: string[]): Row => Object.fromEntries(names.map((name) => [name, row[name]]));

/**
 * Tells listeners of changed rows, also of those that procedures and triggers change. Each listener gets only
 * the rows that row security lets him read.
 */
export async function createChangeFeed(db: Database) {
  await db.exec(readFileSync(fileURLToPath(new URL('./changeCapture.sql', import.meta.url)), 'utf8'));
  const subscriptions = new Set<Subscription>();
  const columnsOf = new Map<string, Column[]>();
  let isClosed = false;
  let work = Promise.resolve();

  const stopListening = await db.listen('local_backend_changes', () => {
    // Runs queue one behind the other, so changes are handed on in order. The catch keeps the
    // chain resolved: after a rejection, `then` would skip the later runs.
    work = work.then(deliverChanges).catch((error) => {
      if (!isClosed) console.error(error);
    });
  });

  async function watch(table: string): Promise<void> {
    const { rows } = await db.query<Column>(
      `select a.attname as name, t.typname as type, a.attgenerated <> '' as is_generated,
         coalesce(a.attnum = any (k.conkey), false) as is_key
       from pg_attribute a
       join pg_type t on t.oid = a.atttypid
       left join pg_constraint k on k.conrelid = a.attrelid and k.contype = 'p'
       where a.attrelid = to_regclass('public.' || quote_ident($1)) and a.attnum > 0 and not a.attisdropped
       order by a.attnum`,
      [table],
    );
    // An unknown table gives no rows and ends here too. The key is needed later, to find a changed
    // row again and to name a deleted one.
    if (!rows.some((column) => column.is_key)) throw new Error(`No table with a key: public.${table}`);
    const published = await db.query(
      `select from pg_publication_tables
       where pubname = 'supabase_realtime' and schemaname = 'public' and tablename = $1`,
      [table],
    );
    if (published.rows.length === 0) {
      throw new Error(
        `public.${table} is not in the publication supabase_realtime, so nobody can listen to it`,
      );
    }
    // `or replace` lets this run on a table that still has the trigger from an earlier start.
    await db.exec(
      `create or replace trigger zz_note_change after insert or update or delete on public.${quoteName(table)}
       for each row execute function local_backend.note_change()`,
    );
    // Remembered last, so that after a failure above the next subscription tries all the steps
    // again.
    columnsOf.set(table, rows);
  }

  async function deliverChanges(): Promise<void> {
    if (isClosed) return;
    // Deleting and reading in one statement takes each change once. A run can take the rows of
    // several notifications; the runs queued for those then find nothing. `to_json` gives the time
    // as ISO 8601 text.
    const taken = await db.query<StoredChange>(
      `with taken as (delete from local_backend.changes returning *)
       select table_name, type, record, old_record, to_json(commit_timestamp) #>> '{}' as commit_timestamp
       from taken order by id`,
    );
    for (const change of taken.rows) {
      const listeners = [...subscriptions].filter(
        ({ table, event }) => table === change.table_name && (event === '*' || event === change.type),
      );
      // One question for all listeners with the same rights and the same filter.
      const audiences = new Map<string, Subscription[]>();
      for (const listener of listeners) {
        // Two listeners with equal claims and the filter `id=eq.1` share a key and cost one
        // transaction; a third without a filter gets a key of its own.
        const key = JSON.stringify([listener.claims(), listener.filter]);
        audiences.set(key, [...(audiences.get(key) ?? []), listener]);
      }
      for (const audience of audiences.values()) {
        const { claims, filter } = audience[0]!;
        try {
          if (!(await isFor(change, claims(), filter))) continue;
        } catch (error) {
          // One question that fails must not keep the change from everybody else.
          console.error(error);
          continue;
        }
        const message = toMessage(change);
        for (const listener of audience) listener.deliver(message);
      }
    }
  }

  async function isWithin(table: string, row: Row, { column, operator, values }: ChangeFilter) {
    // `$1` is the row, so the values start at `$2`: two values for `in` become `in ($2, $3)`.
    // Populating a record first gives the row its column types, so numbers compare as numbers. A
    // null column matches no comparison.
    const places = values.map((_, index) => `$${index + 2}`).join(', ');
    const comparison = OPERATORS[operator as keyof typeof OPERATORS];
    const { rows } = await db.query(
      `select from jsonb_populate_record(null::public.${quoteName(table)}, $1) as changed
       where changed.${quoteName(column)} ${comparison ? `${comparison} ${places}` : `in (${places})`}`,
      [row, ...values],
    );
    return rows.length > 0;
  }

  async function isFor(change: StoredChange, claims: Claims, filter?: ChangeFilter): Promise<boolean> {
    // `exp` counts seconds and `Date.now()` milliseconds. Claims without a numeric `exp` do not
    // run out here.
    if (typeof claims.exp === 'number' && claims.exp < Date.now() / 1000) return false;
    const table = `public.${quoteName(change.table_name)}`;
    const columns = columnsOf.get(change.table_name)!;
    // The new state decides where there is one; a deleted row is judged by its full old state,
    // although its message carries only the key.
    const row = change.record ?? change.old_record;

    if (filter && !(await isWithin(change.table_name, row!, filter))) return false;

    // Row security can only judge a row that is there: one that has gone since is put back for the question.
    const keys = columns.filter((column) => column.is_key).map((column) => quoteName(column.name));
    // PostgreSQL refuses explicit values for generated columns, so the insert leaves them out and
    // they are computed anew.
    const names = columns.filter((column) => !column.is_generated).map((column) => quoteName(column.name));
    return db.transaction(async (tx) => {
      // In this mode ordinary triggers and foreign key checks do not fire: putting a row back
      // records no new change and needs no referenced rows.
      await tx.exec('set local session_replication_role = replica');
      await tx.query(
        `insert into ${table} (${names}) overriding system value
         select ${names} from jsonb_populate_record(null::${table}, $1) on conflict do nothing`,
        [row],
      );
      // Only after the insert, which the listener's own rights could forbid. From here on the
      // transaction acts as his role, with his claims.
      await tx.query(`select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)`, [
        JSON.stringify(claims),
        claims.role,
      ]);
      // Row security hides what the listener may not read, so no match means no delivery. For the
      // keys `a` and `b` the condition compares the pairs (current.a, current.b) and (changed.a,
      // changed.b).
      const found = await tx.query(
        `select from ${table} as current, jsonb_populate_record(null::${table}, $1) as changed
         where (${keys.map((key) => `current.${key}`)}) = (${keys.map((key) => `changed.${key}`)})`,
        [row],
      );
      // Takes back the inserted row; the role and the settings were local to the transaction and
      // end with it.
      await tx.rollback();
      return found.rows.length > 0;
    });
  }

  function toMessage({
    table_name,
    type,
    record,
    old_record,
    commit_timestamp,
  }: StoredChange): ChangeMessage {
    const columns = columnsOf.get(table_name)!;
    const keys = columns.filter((column) => column.is_key).map((column) => column.name);
    return {
      schema: 'public',
      table: table_name,
      type,
      commit_timestamp,
      columns: columns.map(({ name, type }) => ({ name, type })),
      ...(record && { record }),
      // As on a hosted project, the old row is told by its key only.
      ...(old_record && { old_record: pick(old_record, keys) }),
      errors: null,
    };
  }

  return {
    /** Throws when the table, the column or the value can't be listened to. Gives back what ends the subscription. */
    async subscribe(subscription: Subscription): Promise<() => void> {
      const { table, filter } = subscription;
      if (!columnsOf.has(table)) await watch(table);
      if (filter && !columnsOf.get(table)!.some((column) => column.name === filter.column)) {
        throw new Error(`No column ${filter.column} in public.${table}`);
      }
      // Tried on an empty row: "undefined" as an id is told at once, not at the first change.
      if (filter) await isWithin(table, {}, filter);
      // Added only after every check has passed, so a subscription that throws leaves no listener
      // behind.
      subscriptions.add(subscription);
      return () => subscriptions.delete(subscription);
    },
    async close(): Promise<void> {
      // The flag makes queued runs return at once, and the emptied set leaves a running one no
      // listeners for its next change. Waiting for `work` lets that run finish before listening
      // ends.
      isClosed = true;
      subscriptions.clear();
      await work;
      await stopListening();
    },
  };
}

export type ChangeFeed = Awaited<ReturnType<typeof createChangeFeed>>;
