import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';

const folder = process.env.DATA_DIR ?? '.data/e2e';

const run = (...args: string[]): ChildProcess =>
  fork(fileURLToPath(new URL('copies.ts', import.meta.url)), [folder, ...args], {
    execArgv: ['--import', 'tsx'],
  });

export async function prepareCompany() {
  const [code] = await once(run(), 'exit');
  if (code !== 0) throw new Error('The site or its sample company could not be made.');
}

/** A sample company of one's own; answers where its app is served. */
export async function startCompany(name: string) {
  const server = run(name);
  const [address] = await Promise.race([
    once(server, 'message') as Promise<[string]>,
    once(server, 'exit').then(([code]) => Promise.reject(new Error(`The company ended with ${code}.`))),
  ]);
  return {
    address,
    close: async () => {
      const ended = once(server, 'exit');
      server.disconnect();
      await ended;
    },
  };
}

/** With PORT set, an app that is already served there is walked as it is, which is quicker while writing a walk. */
export async function runningApp(): Promise<string | null> {
  if (!process.env.PORT || process.env.CI) return null;
  const address = `http://localhost:${process.env.PORT}`;
  const answer = await fetch(`${address}/version.json`).catch(() => null);
  return answer?.ok ? address : null;
}
