import { test as base } from '@playwright/test';
import { runningApp, startCompany } from './company/start';

/** Every worker has a company of its own, so that walks never meet. */
export const test = base.extend<object, { company: string }>({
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
});
