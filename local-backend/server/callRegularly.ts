const PAUSE_MS = 5_000;

/** What no request begins, here and for hosted projects. */
const regular = ['run-automations', 'run-due-syncs', 'run-erp-exports', 'run-night-analyses'];

type Caller = { fetch: (request: Request) => Response | Promise<Response>; url: string; key: string };

/** Calls these functions for as long as the server runs. Answers how to end it. */
export function callRegularly(caller: Caller): () => void {
  const ends = regular.map((name) => repeat(name, caller));
  return () => {
    for (const end of ends) end();
  };
}

/** One call after the other. */
function repeat(name: string, { fetch, url, key }: Caller): () => void {
  const headers = { apikey: key, authorization: `Bearer ${key}` };
  let timer: NodeJS.Timeout;
  const wait = () => {
    timer = setTimeout(async () => {
      try {
        await fetch(new Request(`${url}/functions/v1/${name}`, { method: 'POST', headers }));
      } catch (error) {
        console.error(`[${name}]`, error);
      }
      if (!isOver) wait();
    }, PAUSE_MS);
    timer.unref();
  };
  let isOver = false;
  wait();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
