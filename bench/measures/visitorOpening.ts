/*
 * Opens a shop's public link five times in one plain browser with a slowed processor and a thin
 * line, and takes the median time to the first price. No one signs in: the profile is a new, empty
 * folder, removed at the end. The site must stay up until the last visit, unlike in the cold
 * start.
 */
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { createSiteServer } from '../../scripts/siteServer.ts';
import type { Measure } from '../measure.ts';
import { openPlainBrowser } from '../plainBrowser.ts';

const VISITS = 5;
/**
 * Counted from 0, the third of five sorted times; it must change along with `VISITS`.
 */
const MIDDLE = 2;

/**
 * Looks every 10 ms until the first price element inside an article holds a sum in R$, then notes
 * the page's clock and stops looking.
 */
const NOTE_WHEN_PRICED = `{
  const timer = setInterval(() => {
    if (!/R\\$/.test(document.querySelector('article [class*=price]')?.textContent ?? '')) return;
    clearInterval(timer);
    globalThis.pricedAt = performance.now();
  }, 10);
}`;

export const measure: Measure = {
  what: 'a shop of 200 products, from its link to their prices, on an old phone and a thin line',
  aim: 3_000,
  unit: ' ms',
  async take({ app, executable }) {
    const site = createSiteServer((await app()).site, { compressed: true });
    await once(site.listen(0, 'localhost'), 'listening');
    const address = `http://localhost:${(site.address() as AddressInfo).port}/loja/emporio-da-praca`;
    const profile = await mkdtemp(join(tmpdir(), 'bench-shopper-'));
    const browser = await openPlainBrowser(executable ?? chromium.executablePath(), profile);
    const times: number[] = [];
    for (let visit = 0; visit < VISITS; visit++) {
      times.push(
        await browser.numberOnPage(address, {
          slowed: 4,
          firstScript: NOTE_WHEN_PRICED,
          expression: 'globalThis.pricedAt',
          line: { latency: 150, bytesPerSecond: 200_000 },
        }),
      );
    }
    await browser.close();
    site.closeAllConnections();
    site.close();
    await rm(profile, { recursive: true, force: true });
    // Without the comparison numbers would be sorted as text, with 1000 before 900.
    times.sort((a, b) => a - b);
    return {
      value: times[MIDDLE]!,
      detail: `the median of ${times.map((ms) => ms.toFixed(0)).join(', ')} ms`,
    };
  },
};
