import { test as base, expect } from '@playwright/test';
import { watchRepeats } from '../src/backend/testRepeats';
import { runningApp, startCompany } from './company/start';

/** The catalog that the device downloads is read by no form, and would take long to read along. */
const LONGEST_READ_BYTES = 200_000;

/** Every worker has a company of its own, so that walks never meet. */
export const test = base.extend<{ repeats: undefined }, { company: string }>({
  company: [
    // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names of what is needed from here
    async ({}, use, { parallelIndex }) => {
      const running = await runningApp();
      if (running) return use(running);
      const { address, close } = await startCompany(`empresa-${parallelIndex}`);
      await use(address);
      await close();
    },
    { scope: 'worker', timeout: 120_000 },
  ],
  baseURL: ({ company }, use) => use(company),
  /** A form sends what its user changed: whatever else it sends could take back a colleague's work. */
  repeats: [
    async ({ context }, use) => {
      const { read, repeatsOf } = watchRepeats();
      const repeated = new Set<string>();
      context.on('response', async (response) => {
        const length = Number(response.headers()['content-length'] ?? 0);
        if (response.ok() && response.url().includes('/rest/v1/') && length < LONGEST_READ_BYTES)
          read(await response.json().catch(() => null));
      });
      context.on('request', (request) => {
        if (!request.url().includes('/rest/v1/') || !/^[{[]/.test(request.postData() ?? '')) return;
        const found = repeatsOf(request.method(), request.url(), request.postDataJSON());
        for (const repeat of found) repeated.add(repeat);
      });
      await use(undefined);
      expect([...repeated], 'sent as it was read').toEqual([]);
    },
    { auto: true },
  ],
});
