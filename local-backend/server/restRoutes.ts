/*
 * Answers REST requests by turning each into one SQL statement and running it under the caller's
 * claims and role. A handler parses the address and headers, then builds the statement inside
 * `plan`, which supplies the catalog of tables and procedures. `run` executes it in a transaction,
 * and `runPage` does so for statements that answer with finished JSON text, which is passed on
 * without being parsed. The catalog is the one piece of state shared between requests: it is read
 * on first use and replaced when a name is unknown or the database reports an error of class 42.
 */
import { type Context as Call, Hono } from 'hono';
import type { BackendEnv, Context } from './context';
import { withClaims } from './database';
import { type Catalog, readCatalog, type Table } from './rest/catalog';
import { callSource, findProcedure } from './rest/procedureSql';
import { MOST_ROWS, ReadSql, sourceOf } from './rest/readSql';
import { errorAnswer, RequestError } from './rest/requestError';
import { parseAddress, parseList, type Read } from './rest/syntax';
import { deleteSql, insertSql, updateSql } from './rest/writeSql';
import { checkTokens } from './tokens';

type RestCall = Call<BackendEnv>;
type Statement = { text: string; values: (string | null)[] };
type Page = { body: string; length: number; total: number | null };

export function restRoutes(context: Context) {
  const { db } = context;
  let catalog: Catalog | undefined;

  /** A name that is not known may have been created since the catalog was read. */
  async function plan<T>(build: (catalog: Catalog) => T): Promise<T> {
    const wasFresh = !catalog;
    catalog ??= await readCatalog(db);
    try {
      return build(catalog);
    } catch (error) {
      // A catalog read just now cannot be stale, and an address with broken syntax (`PGRST100`)
      // fails the same way with a new one. The retry happens once; its error goes to the caller.
      if (wasFresh || !(error instanceof RequestError) || error.code === 'PGRST100') throw error;
      catalog = await readCatalog(db);
      return build(catalog);
    }
  }

  // `check` sees the rows while the transaction is open, so an error thrown there undoes the
  // statement. Callers with nothing to check pass an empty function.
  async function run<T>(c: RestCall, statement: Statement, check: (rows: T[], changed: number) => void) {
    const { claims } = c.var;
    return withClaims(db, claims, claims.role, async (tx) => {
      const result = await tx.query<T>(statement.text, statement.values);
      check(result.rows, result.affectedRows ?? 0);
      return result;
    });
  }

  async function runPage(c: RestCall, statement: Statement): Promise<Page> {
    // Checked before the end of the transaction: a write that answers with an error must not stay.
    const { rows } = await run<Page>(c, statement, ([page]) => {
      if (wantsObject(c) && page!.length !== 1) throw notOneRow(page!.length);
    });
    return rows[0]!;
  }

  async function read(c: RestCall) {
    const request = withPage(c, parseAddress(parametersOf(c)));
    const isCounted = preferences(c).count !== undefined;
    // A count without rows needs no JSON built by the database. A request for a single object is
    // left to the longer path, because there `runPage` must check the number of rows.
    if (c.req.method === 'HEAD' && isCounted && !wantsObject(c)) {
      const statement = await plan((known) => {
        const table = findTable(known, c.req.param('table')!);
        const sql = new ReadSql(known);
        return { text: sql.total(request, table, sourceOf(table)), values: sql.values.list };
      });
      const { rows } = await run<{ total: number }>(c, statement, () => undefined);
      const { total } = rows[0]!;
      // The length that the page would have had: with 4 rows, limit 2 and offset 3 it is 1. An
      // offset beyond the total would give a negative number, hence the 0.
      const length = Math.max(0, Math.min(request.limit!, total - (request.offset ?? 0)));
      return pageAnswer(c, request, { body: '', length, total });
    }
    const statement = await plan((known) => {
      const table = findTable(known, c.req.param('table')!);
      const sql = new ReadSql(known);
      return { text: sql.page(request, table, sourceOf(table), isCounted), values: sql.values.list };
    });
    return pageAnswer(c, request, await runPage(c, statement));
  }

  async function write(c: RestCall) {
    const { method } = c.req;
    const parameters = parametersOf(c);
    const request = parseAddress(parameters);
    const { return: wanted, resolution, missing, count } = preferences(c);
    const columns = namesOf(parameters.get('columns'));
    // Read before `plan`, because a request body can be consumed only once while the statement may
    // be built twice.
    const body = method === 'DELETE' ? null : await jsonBody(c);
    const returnsRows = wanted === 'representation';

    const statement = await plan((known) => {
      const table = findTable(known, c.req.param('table')!);
      const sql = new ReadSql(known);
      const change =
        method === 'POST'
          ? insertSql(sql, table, body, {
              columns,
              fillsDefaults: missing === 'default',
              onDuplicate: resolution ? (resolution === 'ignore-duplicates' ? 'ignore' : 'merge') : null,
              conflictColumns: namesOf(parameters.get('on_conflict')),
            })
          : method === 'PATCH'
            ? updateSql(sql, table, body, request.conditions, columns)
            : deleteSql(sql, table, request.conditions);
      if (!returnsRows) return { text: change, values: sql.values.list };
      // The filters have already chosen the rows to change. Applied again they would hide rows
      // that no longer match, such as one found by `observacao is null` and then given a text.
      // Limit and offset go too, and the order and selection stay.
      const answer = { ...request, conditions: [], limit: undefined, offset: undefined };
      const page = sql.page(answer, table, 'written');
      // The answer reads from `written`, because in Postgres the rest of such a statement still
      // sees the table as it was before the change.
      return { text: `with written as (${change} returning target.*) ${page}`, values: sql.values.list };
    });

    const status = method === 'POST' ? 201 : returnsRows ? 200 : 204;
    if (returnsRows) {
      const page = await runPage(c, statement);
      if (count) c.header('Content-Range', `*/${page.length}`);
      // `[{"id":1}]` becomes `{"id":1}`. `runPage` has already made sure that there is exactly one
      // row.
      return jsonAnswer(c, wantsObject(c) ? page.body.slice(1, -1) : page.body, status);
    }
    const { affectedRows } = await run(c, statement, () => undefined);
    if (count) c.header('Content-Range', `*/${affectedRows ?? 0}`);
    return c.body(null, status as 204);
  }

  async function call(c: RestCall) {
    const name = c.req.param('procedure')!;
    const isPost = c.req.method === 'POST';
    const parameters = parametersOf(c);
    const body = isPost ? await jsonBody(c) : null;

    const planned = await plan((known) => {
      const overloads = known.procedures.get(name) ?? [];
      // By GET, arguments and filters share the address. A key counts as an argument if any
      // overload has a parameter of that name; the overload is chosen afterwards from the keys
      // found. By POST the arguments come from the body, so address keys are left to the parser.
      const isArgument = (key: string) =>
        !isPost &&
        overloads.some((overload) => overload.parameters.some((parameter) => parameter.name === key));
      const given = isPost
        ? ((body ?? {}) as Record<string, unknown>)
        : Object.fromEntries([...parameters].filter(([key]) => isArgument(key)));
      const procedure = findProcedure(known, name, Object.keys(given));
      const request = withPage(c, parseAddress(parameters, isArgument));
      const sql = new ReadSql(known);
      const { call: called, from } = callSource(sql, procedure, given, !isPost);
      const { rows, returnsSet } = procedure;
      let text: string;
      if (rows) {
        const isCounted = preferences(c).count !== undefined;
        // Materialized: counting and reading must not run the procedure twice.
        const source = `with called as materialized (select reply.* from ${from}, lateral ${called} as reply)`;
        text = `${source} ${sql.page(request, rows, 'called', isCounted)}`;
      } else if (returnsSet) {
        // Limit and offset are numbers computed by `withPage`, so they can stand in the text.
        // There is no total, and `Content-Range` ends in `*`.
        const page = `limit ${request.limit} offset ${request.offset ?? 0}`;
        text = `select coalesce(json_agg(value), '[]')::text as body, count(*)::int as length, null::int as total
          from (select ${called} as value from ${from} ${page}) reply`;
      } else {
        const reply = procedure.returnsNothing ? `${called}::text` : `to_json(${called})::text`;
        text = `select ${reply} as body, 1 as length, null::int as total from ${from}`;
      }
      return { procedure, request, statement: { text, values: sql.values.list } };
    });

    const page = await runPage(c, planned.statement);
    const { rows, returnsSet, returnsNothing } = planned.procedure;
    if (returnsNothing) return c.body(null, 204);
    // A procedure that returns SQL null gives no text at all, but the caller must still get valid
    // JSON.
    if (!rows && !returnsSet) return jsonAnswer(c, page.body ?? 'null', 200);
    // One row was built as a list of one; without its brackets it is an object. If no row came
    // back, `[]` leaves an empty text, answered as `null`.
    if (!returnsSet) return jsonAnswer(c, page.body.slice(1, -1) || 'null', 200);
    return pageAnswer(c, planned.request, page);
  }

  const routes = new Hono<BackendEnv>({ strict: false });
  // Registered before the routes so that it runs ahead of them, even for the empty answer at `/`.
  routes.use(checkTokens(context));
  routes.get('/', (c) => c.json({}));
  routes.on(['GET', 'POST'], '/rpc/:procedure', call);
  // Hono also sends HEAD requests here, which is why `read` and `jsonAnswer` look at the method.
  routes.get('/:table', read);
  routes.on(['POST', 'PATCH', 'DELETE'], '/:table', write);
  routes.onError((error, c) => {
    // The tables may have changed under the names that were checked.
    if (/^42/.test((error as { code?: string }).code ?? '')) catalog = undefined;
    const { status, body } = errorAnswer(error, c.var.claims?.role === 'anon');
    return jsonAnswer(c, JSON.stringify(body), status);
  });
  return routes;
}

function findTable(catalog: Catalog, name: string): Table {
  const table = catalog.tables.get(name);
  if (table) return table;
  throw new RequestError(404, 'PGRST205', `Could not find the table 'public.${name}' in the schema cache`);
}

const parametersOf = (c: RestCall) => new URL(c.req.url).searchParams;

/** `Prefer: return=representation, count=exact` by name. */
function preferences(c: RestCall): { [name: string]: string | undefined } {
  // A part without `=` gets the value undefined and so counts as not given; of a repeated name the
  // last one holds.
  const pairs = (c.req.header('prefer') ?? '').split(',').map((part) => part.trim().split('='));
  return Object.fromEntries(pairs);
}

const wantsObject = (c: RestCall) => (c.req.header('accept') ?? '').includes('vnd.pgrst.object');

/** The page asked for in the address or in the header `Range`, never longer than the longest list. */
function withPage(c: RestCall, read: Read): Read {
  const range = /^(\d+)-(\d*)$/.exec(c.req.header('range') ?? '');
  const from = range ? Number(range[1]) : 0;
  // Both ends are included: `10-19` means 10 rows. With `10-` the end is open and the longest list
  // applies.
  const length = range?.[2] ? Number(range[2]) - from + 1 : undefined;
  // A limit in the address goes before the header. A page that asks for 5000 rows gets
  // `MOST_ROWS`.
  const limit = Math.min(read.limit ?? length ?? MOST_ROWS, MOST_ROWS);
  return { ...read, limit: Math.max(0, limit), offset: read.offset ?? from };
}

function pageAnswer(c: RestCall, { offset = 0 }: Read, { body, length, total }: Page) {
  // An offset equal to the total is allowed and gives an empty page, so an empty table can be read
  // from offset 0. Without a count the total is null and nothing is refused.
  if (total !== null && offset > total) {
    throw new RequestError(416, 'PGRST103', 'Requested range not satisfiable', {
      details: `An offset of ${offset} was requested, but there are only ${total} rows.`,
    });
  }
  c.header('Content-Range', `${length > 0 ? `${offset}-${offset + length - 1}` : '*'}/${total ?? '*'}`);
  const status = total !== null && length < total ? 206 : 200;
  return jsonAnswer(c, wantsObject(c) ? body.slice(1, -1) : body, status);
}

function jsonAnswer(c: RestCall, body: string, status: number) {
  // An error keeps the plain JSON type even when the caller asked for a single object.
  const type = wantsObject(c) && status < 300 ? 'application/vnd.pgrst.object+json' : 'application/json';
  return c.newResponse(c.req.method === 'HEAD' ? null : body, status as 200, {
    'Content-Type': `${type}; charset=utf-8`,
  });
}

function notOneRow(length: number): RequestError {
  return new RequestError(406, 'PGRST116', 'Cannot coerce the result to a single JSON object', {
    details: `The result contains ${length} rows`,
  });
}

async function jsonBody(c: RestCall): Promise<unknown> {
  const text = await c.req.text();
  // An empty body stands for no fields: a procedure is called without arguments, and an insert
  // takes the defaults.
  if (!text) return {};
  try {
    return JSON.parse(text);
  } catch {
    throw new RequestError(400, 'PGRST102', 'Empty or invalid json');
  }
}

/**
 * `parseList` expects parentheses, so they are added here. A missing or empty parameter gives
 * null, which lets the writers choose the columns themselves.
 */
const namesOf = (text: string | null) => (text ? parseList(`(${text})`).map((name) => name.trim()) : null);
