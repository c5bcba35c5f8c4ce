/**
 * On a thin line everything that is read at once keeps an order waiting for minutes. An order that is still on its
 * way after a moment therefore goes alone: reads under way are broken off and asked again behind it. Equal reads
 * share one answer.
 */
const ORDER_PATHS = ['/rpc/create_pedido_com_itens', '/rpc/update_pedido_com_itens'];
/** On a good line an order has arrived by then, and nobody notices anything. */
const PATIENCE_MS = 1_500;
/** A line that carries nothing at all must not keep the screens waiting for ever. */
const LONGEST_PRIORITY_MS = 30_000;

type Fetch = typeof fetch;

let aloneUntil: Promise<void> | null = null;
const readsUnderWay = new Set<AbortController>();
const answers = new Map<string, Promise<() => Response>>();

/** Something has changed: what was asked before may not answer what is asked from now on. */
export const forgetReadsUnderWay = () => answers.clear();

async function sendOrder(send: () => Promise<Response>): Promise<Response> {
  let end = () => {};
  const begin = setTimeout(() => {
    const mine = new Promise<void>((resolve) => {
      end = resolve;
    });
    const limit = setTimeout(end, LONGEST_PRIORITY_MS);
    aloneUntil = Promise.all([aloneUntil, mine]).then(() => clearTimeout(limit));
    for (const read of readsUnderWay) read.abort();
  }, PATIENCE_MS);
  try {
    return await send();
  } finally {
    clearTimeout(begin);
    end();
  }
}

async function waitForOrders() {
  while (aloneUntil) {
    const waited = aloneUntil;
    await waited;
    if (aloneUntil === waited) aloneUntil = null;
  }
}

/**
 * With its whole body: one that is broken off halfway must be asked again without anybody noticing. Each who asked gets
 * a response of his own over the same bytes; clones of one would hand large bodies on piece by piece.
 */
async function readBehindOrders(ask: (signal: AbortSignal) => Promise<Response>): Promise<() => Response> {
  for (;;) {
    await waitForOrders();
    const interruption = new AbortController();
    readsUnderWay.add(interruption);
    try {
      const response = await ask(interruption.signal);
      const body = await response.arrayBuffer();
      const { status, statusText, headers } = response;
      return () => new Response(body.byteLength > 0 ? body : null, { status, statusText, headers });
    } catch (error) {
      if (!interruption.signal.aborted) throw error;
    } finally {
      readsUnderWay.delete(interruption);
    }
  }
}

/** `send` makes the request itself, ended by the signal it is given as well as by its own limits. */
export function inOrderOfWeight(
  address: string,
  init: RequestInit | undefined,
  send: (signal?: AbortSignal) => Promise<Response>,
): ReturnType<Fetch> {
  if (ORDER_PATHS.some((path) => address.includes(path))) {
    forgetReadsUnderWay();
    return sendOrder(send).finally(forgetReadsUnderWay);
  }
  if ((init?.method ?? 'GET') !== 'GET') {
    forgetReadsUnderWay();
    return send().finally(forgetReadsUnderWay);
  }
  // Who may lose interest by himself asks alone, and so does the sender of an order that looks for it.
  if (init?.signal || !address.includes('/rest/v1/')) return send();
  const key = JSON.stringify([address, [...new Headers(init?.headers)]]);
  let answer = answers.get(key);
  if (!answer) {
    const asked = readBehindOrders(send).finally(() => {
      if (answers.get(key) === asked) answers.delete(key);
    });
    answers.set(key, asked);
    answer = asked;
  }
  return answer.then((respond) => respond());
}
