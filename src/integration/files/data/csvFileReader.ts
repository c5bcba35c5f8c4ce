import type { CsvDeeds } from './csvWorker';
// Part of the page's own script: a file of its own would be gone once a new version is published.
import CsvWorker from './csvWorker?worker&inline';

export type ReadCsv = Awaited<ReturnType<CsvDeeds['read']>>;

type Waiting = { resolve: (result: never) => void; reject: (error: Error) => void };

/**
 * Reads and checks a file beside the page, which goes on answering whatever its size. The rows stay there and come
 * a batch at a time.
 */
export function csvFileReader(): CsvDeeds & { close: () => void } {
  let worker: Worker | null = null;
  const waiting = new Map<number, Waiting>();
  let calls = 0;

  function started() {
    if (worker) return worker;
    worker = new CsvWorker();
    worker.onmessage = ({ data: { id, result, error } }) => {
      const call = waiting.get(id);
      waiting.delete(id);
      if (error) call?.reject(new Error(error));
      else call?.resolve(result as never);
    };
    // It could not be loaded, or ran out of memory.
    worker.onerror = () => {
      for (const { reject } of waiting.values()) reject(new Error('Erro ao ler arquivo CSV'));
      waiting.clear();
      worker = null;
    };
    return worker;
  }

  const ask =
    <Deed extends keyof CsvDeeds>(deed: Deed) =>
    (...given: Parameters<CsvDeeds[Deed]>) =>
      new Promise((resolve, reject) => {
        calls += 1;
        waiting.set(calls, { resolve, reject });
        started().postMessage({ id: calls, deed, given });
      }) as ReturnType<CsvDeeds[Deed]>;

  return {
    read: ask('read'),
    check: ask('check'),
    batch: ask('batch'),
    keys: ask('keys'),
    close: () => worker?.terminate(),
  };
}
