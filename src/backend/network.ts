import { recordConnectionSample } from '@/offline/connection/monitor';
import { isAskingUser } from '@/shared/bothChanged';
import { errorMessageOf } from '@/shared/errors';

const DEFAULT_WAIT_MS = 8_000;
const PAGE_SIZE = 1_000;
const PAGES_AT_ONCE = 4;

const NETWORK_WORDS = ['network', 'fetch', 'timeout', 'aborted', 'tempo limite', 'load failed'];

/** The client library tells network failures by text only, and each browser has its own. */
export function isNetworkErrorMessage(text: string): boolean {
  const lower = text.toLowerCase();
  return NETWORK_WORDS.some((word) => lower.includes(word));
}

export class NetworkTimeoutError extends Error {
  override name = 'NetworkTimeoutError';
  constructor(waitMs: number) {
    super(`Tempo limite de rede excedido (${waitMs}ms)`);
  }
}

/**
 * Gives up waiting after a while and tells the connection monitor how the call went. The call itself isn't
 * cancelled: what it writes may still arrive at the backend.
 */
export function withNetworkTimeout<T>(
  operation: PromiseLike<T> | T,
  waitMs = DEFAULT_WAIT_MS,
): Promise<Awaited<T>> {
  return new Promise((resolve, reject) => {
    let isSettled = false;
    const settleOnce = (settle: () => void) => {
      if (isSettled) return;
      isSettled = true;
      clearTimeout(timer);
      settle();
    };
    const giveUp = () => {
      if (isAskingUser()) {
        timer = setTimeout(giveUp, waitMs);
        return;
      }
      settleOnce(() => {
        recordConnectionSample(false, { timeout: true });
        reject(new NetworkTimeoutError(waitMs));
      });
    };
    let timer = setTimeout(giveUp, waitMs);
    Promise.resolve(operation).then(
      (value) =>
        settleOnce(() => {
          recordConnectionSample(true);
          resolve(value as Awaited<T>);
        }),
      (reason) =>
        settleOnce(() => {
          if (isNetworkErrorMessage(errorMessageOf(reason))) recordConnectionSample(false);
          reject(reason);
        }),
    );
  });
}

type Page<Row> = { data: Row[] | null; error: unknown };

/**
 * All rows of a query, 1000 at a time. `fetchRange` runs the query for rows from..to, both included, and the
 * query needs a full order, or rows are skipped and doubled between pages. `parallel` asks for several pages at
 * once as soon as the first one was full: most tables end there, and their other pages would only cost a request.
 */
export async function fetchAllPages<Row>(
  fetchRange: (from: number, to: number) => PromiseLike<Page<Row>>,
  { parallel = false }: { parallel?: boolean } = {},
): Promise<Row[]> {
  const rows: Row[] = [];
  let firstPage = 0;
  let pagesAtOnce = 1;
  while (true) {
    const pages = await Promise.all(
      Array.from({ length: pagesAtOnce }, async (_, index) => {
        const from = (firstPage + index) * PAGE_SIZE;
        const { data, error } = await fetchRange(from, from + PAGE_SIZE - 1);
        if (error) throw error;
        return data ?? [];
      }),
    );
    for (const page of pages) for (const row of page) rows.push(row);
    if (pages.some((page) => page.length < PAGE_SIZE)) return rows;
    firstPage += pagesAtOnce;
    if (parallel) pagesAtOnce = PAGES_AT_ONCE;
  }
}
