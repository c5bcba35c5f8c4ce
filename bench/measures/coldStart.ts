/*
 * Fills a phone's profile by signing in once, takes the site away, then starts a browser on that
 * profile eight times and takes the median time to a usable home screen. The profile folder
 * carries the app and its data from the first part to the second, so the first browser must be
 * closed before the other opens it.
 */
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { createSiteServer } from '../../scripts/siteServer.ts';
import { phone, signIn } from '../app.ts';
import type { Measure } from '../measure.ts';
import { openPlainBrowser } from '../plainBrowser.ts';

const STARTS = 8;
const SLOWED = 4;
/** The first day's results are written to the device in idle moments. */
const SAVING_MS = 6_000;

/**
 * Looks every 10 ms for the greeting, a price and the order button together, and notes the page's
 * own clock once. The doubled backslash leaves `\$` in the script, a plain dollar sign to the
 * pattern.
 */
const NOTE_WHEN_USABLE = `{
  const timer = setInterval(() => {
    const text = document.body?.textContent ?? '';
    if (!/Olá, /.test(text) || !/R\\$/.test(text) || !/Novo Pedido/.test(text)) return;
    clearInterval(timer);
    globalThis.usableAt = performance.now();
  }, 10);
}`;

export const measure: Measure = {
  what: 'start without a network to a usable home screen, processor slowed four times',
  aim: 1000,
  unit: ' ms',
  async take({ app, executable }) {
    // A site of its own, which is gone when the phone starts again.
    const site = createSiteServer((await app()).site);
    await once(site.listen(0, 'localhost'), 'listening');
    const address = `http://localhost:${(site.address() as AddressInfo).port}`;
    const profile = await mkdtemp(join(tmpdir(), 'bench-phone-'));
    const context = await chromium.launchPersistentContext(profile, {
      ...phone,
      executablePath: executable,
    });
    const page = await signIn(context, address, 'vendedor@exemplo.com.br');
    await page.waitForTimeout(SAVING_MS);
    await context.close();
    // From here nothing listens at the address, so the starts below depend on what the profile
    // holds.
    site.closeAllConnections();
    site.close();

    const browser = await openPlainBrowser(executable ?? chromium.executablePath(), profile);
    const times: number[] = [];
    for (let start = 0; start < STARTS; start++) {
      times.push(
        await browser.numberOnPage(address, {
          slowed: SLOWED,
          firstScript: NOTE_WHEN_USABLE,
          expression: 'globalThis.usableAt',
        }),
      );
    }
    await browser.close();
    await rm(profile, { recursive: true, force: true });
    times.sort((a, b) => a - b);
    // With an even number of starts the median lies between two: the mean of the fourth and fifth
    // of eight.
    return {
      value: (times[STARTS / 2 - 1]! + times[STARTS / 2]!) / 2,
      detail: `the median of ${times.map((ms) => ms.toFixed(0)).join(', ')} ms`,
    };
  },
};
