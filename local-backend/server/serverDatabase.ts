/*
 * Makes a PostgreSQL server reached through pg answer the way PGlite does, by using PGlite's own
 * serializers and parsers. connectServer first reads which type ids are arrays, and its sessions
 * share that table. A query, an exec or a whole transaction borrows one pooled client until it
 * ends. Parameters go through a query object that may ask the server for their types before it
 * binds them.
 */
import { types } from '@electric-sql/pglite';
import pg from 'pg';
import type { Database, Transaction } from './database';

type Value = string | null;
type Parse = (text: string) => unknown;
/**
 * From the id of an array type to that of its elements, e.g. 1007 (int4 array) to 23 (int4).
 */
type TypeTable = { elementOf: Map<number, number> };
type Connection = {
  parse(message: object): void;
  describe(message: object): void;
  bind(message: object): void;
  flush(): void;
  sync(): void;
  once(event: 'parameterDescription', listen: (message: { dataTypeIDs: number[] }) => void): void;
  removeListener(event: 'parameterDescription', listen: unknown): void;
};

/** Results and values look as they do with the database inside this process, whatever their type. */
function resultTypes({ elementOf }: TypeTable) {
  return {
    getTypeParser: (id: number): Parse => {
      const element = elementOf.get(id);
      if (element === undefined) return types.parsers[id] ?? ((text) => text);
      return (text) => types.arrayParser(text, types.parsers[element] ?? ((each) => each), id);
    },
  };
}

function asText(value: unknown, id: number, { elementOf }: TypeTable): Value {
  if (value === null || value === undefined) return null;
  const element = elementOf.get(id);
  if (element !== undefined) return types.arraySerializer(value, types.serializers[element], id);
  return (types.serializers[id] ?? String)(value);
}

const needsItsType = (value: unknown) => typeof value === 'object' && value !== null;

/**
 * An object may be meant as a list or as JSON: only the statement tells. So it is first described, and its values
 * follow in a second step.
 */
class DescribedQuery extends pg.Query {
  /**
   * Set only while the parameter types are awaited, so handleError can tell a failure before
   * binding from a later one.
   */
  private unbound: ((message: { dataTypeIDs: number[] }) => void) | null = null;
  constructor(
    private readonly statement: { text: string; values: unknown[]; rowMode?: 'array' },
    private readonly known: TypeTable,
    done: (error: Error | null, result: pg.QueryResult) => void,
  ) {
    // 'extended' makes pg call prepare even for a statement without values, which it would
    // otherwise send as a simple query.
    super({ ...statement, types: resultTypes(known), queryMode: 'extended' } as never, done as never);
  }

  prepare(connection: Connection) {
    const { text, values } = this.statement;
    const bind = (ids: number[]) => {
      this.unbound = null;
      connection.bind({ values: values.map((value, index) => asText(value, ids[index] ?? 0, this.known)) });
      connection.describe({ type: 'P', name: '' });
      (this as unknown as { _getRows(to: Connection): void })._getRows(connection);
    };
    connection.parse({ text });
    // With ['x'] everything goes out in one step. With [['a', 'b']] the bind waits until the
    // server has named the parameter's type, and asText then writes a list or JSON accordingly.
    if (!values.some(needsItsType)) return bind([]);
    this.unbound = ({ dataTypeIDs }) => bind(dataTypeIDs);
    connection.once('parameterDescription', this.unbound);
    connection.describe({ type: 'S', name: '' });
    // Flush, not sync: a sync would bring the ready message, which pg takes as the end of this
    // query.
    connection.flush();
  }

  handleError(error: Error, connection: Connection) {
    // The statement failed before binding, so no sync is on its way, and the server ignores all
    // messages until it gets one. The listener must go as well, or it would fire for the next
    // statement described on this connection.
    if (this.unbound) {
      connection.removeListener('parameterDescription', this.unbound);
      connection.sync();
    }
    (pg.Query.prototype as unknown as { handleError(error: Error, from: Connection): void }).handleError.call(
      this,
      error,
      connection,
    );
  }
}

type Session = Pick<pg.ClientBase, 'query'>;

function answersOf(session: Session, known: TypeTable): Transaction {
  const toResults = (result: pg.QueryResult) => ({
    rows: result.rows,
    fields: result.fields.map(({ name, dataTypeID }) => ({ name, dataTypeID })),
    affectedRows: /^(INSERT|UPDATE|DELETE|MERGE)$/.test(result.command) ? (result.rowCount ?? 0) : 0,
  });
  const exec = async (text: string) => {
    // Several statements in one text give an array of results, a single one gives a bare object;
    // flat makes a list of either.
    const results = await session.query({ text, types: resultTypes(known) } as pg.QueryConfig);
    return [results].flat().map(toResults);
  };
  return {
    exec,
    // What follows has nothing left to commit, which is no error.
    rollback: () => exec('rollback'),
    query: (text: string, values: unknown[] = [], { rowMode }: { rowMode?: 'array' | 'object' } = {}) =>
      new Promise((resolve, reject) => {
        const mode = rowMode === 'array' ? { rowMode } : {};
        session.query(
          new DescribedQuery({ text, values, ...mode }, known, (error, result) =>
            error ? reject(error) : resolve(toResults(result)),
          ),
        );
      }),
  } as unknown as Transaction;
}

/**
 * A database on a server of its own, by its address. It answers the same calls as the one inside this process; several
 * at a time, unless `sessions` is 1.
 */
export async function connectServer(address: string, { sessions = 10 } = {}): Promise<Database> {
  const pool = new pg.Pool({
    connectionString: address,
    max: sessions,
    idleTimeoutMillis: sessions === 1 ? 0 : 10_000,
  });
  // A session that breaks while nobody uses it is replaced by the next one.
  pool.on('error', (error) => console.error(`[banco de dados] ${error.message}`));
  const prepared = new WeakSet<pg.PoolClient>();
  const known: TypeTable = { elementOf: new Map() };
  try {
    const { rows } = await pool.query<{ list: number; element: number }>(
      'select typarray::int as list, oid::int as element from pg_type where typarray <> 0',
    );
    for (const { list, element } of rows) known.elementOf.set(list, element);
  } catch (error) {
    await pool.end();
    throw error;
  }

  // Inside run, use only the session it is given. A call on the database itself borrows a second
  // client, and with `sessions` at 1 it would wait for the one held here.
  async function inSession<T>(run: (session: Transaction) => Promise<T>): Promise<T> {
    const client = await pool.connect();
    try {
      if (!prepared.has(client)) {
        await client.query(`set timezone = 'America/Sao_Paulo'; set search_path = public, extensions`);
        prepared.add(client);
      }
      // Without this await the client would go back to the pool while run is still using it.
      return await run(answersOf(client, known));
    } finally {
      client.release();
    }
  }
  let closing: Promise<void> | undefined;
  return {
    query: (text: string, values?: unknown[], options?: object) =>
      inSession((session) => session.query(text, values, options)),
    exec: (text: string) => inSession((session) => session.exec(text)),
    transaction: (run: (tx: Transaction) => Promise<unknown>) =>
      inSession(async (session) => {
        await session.exec('begin');
        try {
          const answer = await run(session);
          await session.exec('commit');
          return answer;
        } catch (error) {
          await session.exec('rollback').catch(() => undefined); // The first failure tells more.
          throw error;
        }
      }),
    listen: async (channel: string, hear: (payload: string) => void) => {
      // Notifications reach only the session that asked for them, so this one stays outside the
      // pool. The handler is attached before `listen` so that nothing is missed, and the channel
      // is escaped because an identifier cannot be a parameter.
      const client = new pg.Client({ connectionString: address });
      client.on('notification', ({ payload }) => hear(payload ?? ''));
      await client.connect();
      await client.query(`listen ${pg.escapeIdentifier(channel)}`);
      return () => client.end();
    },
    close: () => {
      // A pool refuses to be ended twice, so later calls get the first promise.
      closing ??= pool.end();
      return closing;
    },
  } as unknown as Database;
}
