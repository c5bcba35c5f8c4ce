import type { PostgrestClient } from '@supabase/postgrest-js';
import type { Database } from './types';

/**
 * The backend answers at most 1000 rows a request. A plain list read, which names no window of its own, is
 * fetched page by page and reaches its caller as one answer.
 */
const PAGE_SIZE = 1_000;
const MARKER = '__brisatoAutoPaginationPatched';

/** What the client library keeps in a request and these rules look at. */
export type ReadRequest = {
  method: string;
  url: URL;
  headers: Headers | Record<string, string>;
  isMaybeSingle?: boolean;
};

export type ReadAnswer = {
  data: unknown;
  error: unknown;
  count?: number | null;
  status?: number;
  statusText?: string;
};

const NOT_A_LIST = [
  'application/vnd.pgrst.object+json',
  'text/csv',
  'application/vnd.pgrst.plan+text',
] as const;

const acceptOf = ({ headers }: ReadRequest) => new Headers(headers).get('Accept') ?? '';

export function needsAutoPagination(request: ReadRequest | null | undefined): request is ReadRequest {
  if (request?.method !== 'GET' || request.isMaybeSingle || !(request.url instanceof URL)) return false;
  const accept = acceptOf(request);
  if (NOT_A_LIST.some((format) => accept.includes(format))) return false;
  const { searchParams } = request.url;
  return searchParams.has('select') && !searchParams.has('limit') && !searchParams.has('offset');
}

/** A copy of its own address and headers: the caller's request stays as it was and can be awaited again. */
function pageOf<Request extends ReadRequest>(request: Request, offset: number): Request {
  const page: Request = Object.assign(Object.create(Object.getPrototypeOf(request)), request);
  page.url = new URL(request.url);
  page.headers = new Headers(request.headers);
  page.url.searchParams.set('offset', String(offset));
  page.url.searchParams.set('limit', String(PAGE_SIZE));
  return page;
}

export async function autoPaginateRequest<Request extends ReadRequest>(
  request: Request,
  send: (page: Request) => PromiseLike<ReadAnswer>,
): Promise<ReadAnswer> {
  const first = await send(pageOf(request, 0));
  if (first.error || !Array.isArray(first.data)) return first;
  const rows: unknown[] = [...first.data];
  let lastPageSize = rows.length;
  while (lastPageSize === PAGE_SIZE) {
    const answer = await send(pageOf(request, rows.length));
    if (answer.error) return { ...answer, data: rows };
    if (!Array.isArray(answer.data)) break;
    for (const row of answer.data) rows.push(row);
    lastPageSize = answer.data.length;
  }
  return { ...first, data: rows, count: first.count ?? rows.length };
}

type Then = (onSuccess?: unknown, onFailure?: unknown) => Promise<ReadAnswer>;
type Executable = ReadRequest & { then: Then; [MARKER]?: boolean };

/** Once, before the first read. */
export function installAutoPagination(client: Pick<PostgrestClient<Database>, 'from'>) {
  // Every request is executed by the `then` that the library's builders share; a request never sent leads there.
  let shared = client.from('profiles').select('id') as unknown as Executable;
  while (!Object.hasOwn(shared, 'then')) shared = Object.getPrototypeOf(shared);
  if (shared[MARKER]) return;
  const execute = shared.then;
  // biome-ignore lint/suspicious/noThenProperty: awaiting a request is what executes it
  shared.then = function (this: Executable, onSuccess, onFailure) {
    if (!needsAutoPagination(this)) return execute.call(this, onSuccess, onFailure);
    const answer = autoPaginateRequest(this, (page) => execute.call(page));
    return answer.then(onSuccess as never, onFailure as never);
  };
  shared[MARKER] = true;
}
