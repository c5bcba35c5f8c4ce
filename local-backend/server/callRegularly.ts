const PAUSE_MS = 5_000;

/** Calls a function that nobody's request begins, one call after the other. Answers how to end it. */
export function callRegularly(
  name: string,
  {
    fetch,
    url,
    key,
  }: { fetch: (request: Request) => Response | Promise<Response>; url: string; key: string },
): () => void {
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
