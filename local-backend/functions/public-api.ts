/*
 * Answers read-only requests from outside systems that identify themselves with an API key. The
 * handler has the database look up the key's hash, which yields the company, the tables open to
 * the key and a log entry to complete. answer then picks the action, and for rows or counts it
 * builds the SQL from the table's real columns and the caller's filters. Refusals inside answer
 * and its helpers are thrown as Refused and turned into replies in one place, so that the log
 * entry gets their status too.
 */
import { createHash } from 'node:crypto';
import { apiKeyTables } from '../../src/integration/rules/tables';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';

/** Outside systems have none of the project's keys, but one that their company gave them. */
export const isOpen = true;

const MOST_ROWS = 10_000;
const USUAL_ROWS = 1_000;

/**
 * Its message is meant for the caller and goes out with the status, whereas other errors are
 * answered in general words.
 */
class Refused extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

const comparisons: { [operator: string]: string } = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
};
const states: { [word: string]: string } = {
  null: 'is null',
  not_null: 'is not null',
  true: 'is true',
  false: 'is false',
};

type Column = { column_name: string; data_type: string };

/**
 * Leaves out tenant_id and busca, so they can be neither shown nor filtered by. The type comes
 * without its length, as "character varying" and not "character varying(40)", because a cast to
 * the latter would cut a longer filter value. A table that doesn't exist gives an empty list.
 */
async function columnsOf({ asService }: FunctionContext, table: string): Promise<Column[]> {
  return asService<Column>(
    `select a.attname::text as column_name, format_type(a.atttypid, null) as data_type
     from pg_attribute a
     where a.attrelid = to_regclass('public.' || quote_ident($1)) and a.attnum > 0 and not a.attisdropped
       and a.attname not in ('tenant_id', 'busca') order by a.attnum`,
    [table],
  );
}

/** All must hold. They come one by one, or in one parameter with commas between them. */
function conditionsOf(params: URLSearchParams, columns: readonly Column[]) {
  const conditions: string[] = [];
  const values: string[] = [];
  // A comma separates filters only where a field and an operator follow, so values may contain
  // commas: "nome:eq:Silva, Ana,cidade:eq:Recife" gives two filters, the first with the value
  // "Silva, Ana".
  const filters = params.getAll('filters').flatMap((text) => text.split(/,(?=\w+:\w+:)/));
  for (const filter of filters.filter(Boolean)) {
    // The value is all that follows the second colon, further colons and line breaks included.
    // Without a match the field is undefined and the filter is refused below.
    const [, field, operator = '', value = ''] = /^(\w+):(\w+):(.*)$/s.exec(filter) ?? [];
    const column = columns.find(({ column_name }) => column_name === field);
    if (!field) throw new Refused(400, `Filtro inválido: "${filter}". Use campo:operador:valor`);
    if (!column) throw new Refused(400, `A coluna "${field}" não existe nesta tabela`);
    // push returns the new length, so the first value becomes $2, as $1 is the company. It is a
    // function because "is" filters need no value, and PostgreSQL refuses a parameter that the
    // statement doesn't use. Text there can't hold zero signs either.
    const place = () => `$${values.push(value.replaceAll('\0', '')) + 1}::text`;
    if (comparisons[operator])
      conditions.push(`"${field}" ${comparisons[operator]} ${place()}::${column.data_type}`);
    else if (operator === 'like' || operator === 'ilike')
      conditions.push(`"${field}"::text ${operator} replace(${place()}, '*', '%')`);
    else if (operator === 'is' && states[value]) {
      if (value !== 'null' && value !== 'not_null' && column.data_type !== 'boolean')
        throw new Refused(400, `A coluna "${field}" não é verdadeira nem falsa`);
      conditions.push(`"${field}" ${states[value]}`);
    } else throw new Refused(400, `Filtro inválido: "${filter}"`);
  }
  // The company's condition comes first and the rest are joined by "and", so a filter can only
  // narrow its rows.
  return { where: ['tenant_id = $1', ...conditions].join(' and '), values };
}

function wholeNumber(params: URLSearchParams, name: string, usual: number): number {
  const text = params.get(name);
  if (!text) return usual;
  // Digits alone rule out negative numbers, and nine of them still fit a PostgreSQL integer.
  if (!/^\d{1,9}$/.test(text)) throw new Refused(400, `"${name}" deve ser um número inteiro`);
  return Number(text);
}

async function answer(
  context: FunctionContext,
  params: URLSearchParams,
  tenant: string,
  open: readonly string[],
): Promise<string> {
  const action = params.get('action') ?? 'query';
  if (action === 'tables')
    return JSON.stringify({
      data: apiKeyTables
        .filter(({ key }) => open.includes(key))
        .map(({ key, label }) => ({ table: key, label })),
    });
  if (!['query', 'count', 'columns'].includes(action))
    throw new Refused(400, 'Ação desconhecida. Use tables, query, count ou columns');
  const table = params.get('table');
  if (!table) throw new Refused(400, 'Informe a tabela em "table"');
  // The name goes into the SQL text below, so it must be one of the known tables as well as one
  // opened to this key.
  if (!apiKeyTables.some(({ key }) => key === table) || !open.includes(table))
    throw new Refused(403, `Esta chave não lê a tabela "${table}"`);
  const columns = await columnsOf(context, table);
  if (action === 'columns') return JSON.stringify({ data: columns });

  const { where, values } = conditionsOf(params, columns);
  const [counted] = await context.asService<{ total: number }>(
    `select count(*)::integer as total from "${table}" where ${where}`,
    [tenant, ...values],
  );
  const total = counted?.total ?? 0;
  if (action === 'count') return JSON.stringify({ count: total });
  // A larger wish is cut without an error: 50000 gives 10000, and the reply's pagination shows the
  // limit used.
  const limit = Math.min(MOST_ROWS, wholeNumber(params, 'limit', USUAL_ROWS));
  const offset = wholeNumber(params, 'offset', 0);
  const names = columns.map(({ column_name }) => `"${column_name}"`).join(', ');
  // Ordering by id gives the pages a fixed sequence; without it, the same row could turn up under
  // two offsets.
  const [page] = await context.asService<{ data: string }>(
    `select coalesce(json_agg(row), '[]')::text as data from (
       select ${names} from "${table}" where ${where} order by id limit ${limit} offset ${offset}) row`,
    [tenant, ...values],
  );
  // The rows arrive as finished JSON text and are put in as they are, without parsing them again.
  return `{"data":${page?.data ?? '[]'},"pagination":${JSON.stringify({ total, limit, offset })}}`;
}

const refusals: { [reason: string]: [number, string] } = {
  inactive: [403, 'Esta chave está desativada'],
  expired: [403, 'Esta chave expirou'],
  limit: [429, 'Limite de requisições por minuto atingido. Aguarde um pouco'],
};

const json = (body: string, status = 200) =>
  new Response(body, {
    status,
    headers: {
      'Content-Type': 'application/json; charset=utf-8',
      'Cache-Control': 'no-store',
      ...(status === 429 && { 'Retry-After': '60' }),
    },
  });
const refuse = (status: number, error: string) => json(JSON.stringify({ error }), status);

/** Reads a company's tables for whoever has a key of it, within the key's rights and limit. */
const publicApi: EdgeFunction = async (request, context) => {
  if (request.method !== 'GET') return refuse(405, 'A API é somente leitura: use GET');
  const key = request.headers.get('x-api-key');
  if (!key) return refuse(401, 'Informe a chave no header X-API-Key');
  const startedAt = performance.now();
  const params = new URL(request.url).searchParams;
  const endpoint = [params.get('action') ?? 'query', params.get('table')].filter(Boolean).join(' ');
  const [begun] = await context.asService<{
    tenant: string | null;
    tables: string[] | null;
    refused: string | null;
    /**
     * The database is asked with the SHA-256 hash, so the key itself isn't sent to it.
     */
    request: string | null;
  }>('select * from private.begin_api_request($1, $2)', [
    createHash('sha256').update(key).digest('hex'),
    endpoint.replaceAll('\0', ''),
  ]);
  if (!begun?.tenant) return refuse(401, 'Chave inválida');
  if (begun.refused) return refuse(...refusals[begun.refused]!);

  let reply: Response;
  try {
    reply = json(await answer(context, params, begun.tenant, begun.tables ?? []));
  } catch (error) {
    // SQLSTATE codes starting with 22 stand for bad data, such as letters for a number; 42883
    // means that no operator fits the type, as with "=" on a json column.
    const code = String((error as { code?: unknown }).code ?? '');
    if (error instanceof Refused) reply = refuse(error.status, error.message);
    // A value that the column's type doesn't know, or one outside its range.
    else if (/^22|^42883$/.test(code))
      reply = refuse(400, 'O valor de um filtro não serve para a sua coluna');
    else {
      console.error('[public-api]', error);
      reply = refuse(500, 'Não foi possível ler os dados');
    }
  }
  // Reached after failures as well, since the catch sets a reply instead of throwing. Very quick
  // answers are recorded as 1 ms, not 0.
  await context.asService(
    'update api_access_logs set status_code = $2, response_time_ms = $3 where id = $1',
    [begun.request, reply.status, Math.max(1, Math.round(performance.now() - startedAt))],
  );
  return reply;
};
export default publicApi;
