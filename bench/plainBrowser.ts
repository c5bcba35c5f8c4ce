import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { WebSocket } from 'ws';

type Send = (method: string, params?: object) => Promise<Record<string, unknown>>;

const LOOKS = 100;
const LOOK_EVERY_MS = 100;

async function until<T>(look: () => Promise<T | undefined>, what: string): Promise<T> {
  for (let n = 0; n < LOOKS; n++) {
    const found = await look();
    if (found !== undefined) return found;
    await pause(LOOK_EVERY_MS);
  }
  throw new Error(`${what} did not happen.`);
}

export type ThinLine = { latency: number; bytesPerSecond: number };

/**
 * A browser without the test tool. That one listens to the console and the debugger, for which the browser reads
 * the whole program a second time at every start: on a slow phone half a second that no user waits for.
 */
export async function openPlainBrowser(executable: string, profile: string) {
  const portFile = join(profile, 'DevToolsActivePort');
  await rm(portFile, { force: true });
  const flags = ['--headless=new', '--no-sandbox', '--remote-debugging-port=0', `--user-data-dir=${profile}`];
  const process = spawn(executable, [...flags, 'about:blank'], { stdio: 'ignore' });
  // Also where a measure breaks off.
  globalThis.process.once('exit', () => process.kill());
  const [port, path] = await until(
    () =>
      readFile(portFile, 'utf8').then(
        (text) => text.split('\n'),
        () => undefined,
      ),
    'The start of the browser',
  );
  const socket = new WebSocket(`ws://127.0.0.1:${port}${path}`);
  await once(socket, 'open');

  let lastId = 0;
  const waiting = new Map<number, (answer: { result?: object; error?: { message: string } }) => void>();
  socket.on('message', (data) => {
    const message = JSON.parse(String(data));
    waiting.get(message.id)?.(message);
    waiting.delete(message.id);
  });
  const sendTo =
    (sessionId?: string): Send =>
    (method, params = {}) =>
      new Promise((resolve, reject) => {
        lastId += 1;
        waiting.set(lastId, ({ result, error }) =>
          error
            ? reject(new Error(`${method}: ${error.message}`))
            : resolve(result as Record<string, unknown>),
        );
        socket.send(JSON.stringify({ id: lastId, method, params, sessionId }));
      });
  const send = sendTo();

  return {
    /**
     * Opens an address in a new tab and gives what the expression is worth there once it is a number: without a
     * network, or over a thin line with nothing stored from before.
     */
    async numberOnPage(
      address: string,
      options: { slowed: number; firstScript: string; expression: string; line?: ThinLine },
    ): Promise<number> {
      const { targetId } = await send('Target.createTarget', { url: 'about:blank' });
      const { sessionId } = await send('Target.attachToTarget', { targetId, flatten: true });
      const page = sendTo(sessionId as string);
      await page('Emulation.setCPUThrottlingRate', { rate: options.slowed });
      const { latency = 0, bytesPerSecond = 0 } = options.line ?? {};
      // Without it a line is only cut, never thinned.
      if (options.line) await page('Network.enable');
      await page('Network.emulateNetworkConditions', {
        offline: !options.line,
        latency,
        downloadThroughput: bytesPerSecond,
        uploadThroughput: bytesPerSecond,
      });
      if (options.line) await page('Network.clearBrowserCache');
      const phone = { width: 360, height: 780, deviceScaleFactor: 1, mobile: true };
      await page('Emulation.setDeviceMetricsOverride', phone);
      await page('Page.enable');
      await page('Page.addScriptToEvaluateOnNewDocument', { source: options.firstScript });
      await page('Page.navigate', { url: address });
      const number = await until(async () => {
        const { result } = await page('Runtime.evaluate', { expression: options.expression });
        const { value } = result as { value?: unknown };
        return typeof value === 'number' ? value : undefined;
      }, options.expression);
      await send('Target.closeTarget', { targetId });
      return number;
    },
    async close() {
      const ended = once(process, 'exit');
      await send('Browser.close').catch(() => {});
      await ended;
    },
  };
}
