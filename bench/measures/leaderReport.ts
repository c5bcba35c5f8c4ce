/*
 * Opens the reports five times as a leader and takes the quickest time until the last figures
 * stand and no placeholder is left. It relies on the team and orders that `startBenchApp` puts
 * into the backend.
 */
import { signIn } from '../app.ts';
import type { Measure } from '../measure.ts';

const OPENINGS = 5;
const DAY_MS = 24 * 60 * 60_000;

export const measure: Measure = {
  what: 'reports of a leader with 50 people and 50,000 orders in the period, to the last figure',
  aim: 1_000,
  unit: ' ms',
  async take({ app, browser }) {
    const { address } = await app();
    const context = await browser.newContext({
      viewport: { width: 1440, height: 900 },
      locale: 'pt-BR',
      timezoneId: 'America/Sao_Paulo',
    });
    const page = await signIn(context, address, 'lider@exemplo.com.br');
    const times: number[] = [];
    for (let opening = 0; opening < OPENINGS; opening++) {
      // Another first day each time, or the device would show what it kept.
      const inicio = new Date(Date.now() - (30 + opening) * DAY_MS).toISOString().slice(0, 10);
      const filters = encodeURIComponent(JSON.stringify({ periodo: 'custom', inicio }));
      await page.goto(`${address}/relatorios?filtros=${filters}`, { waitUntil: 'commit' });
      // Looked for with each frame: the test tool's own waiting looks only every half second after a while.
      const end = await page.waitForFunction(() => {
        const text = document.querySelector('main')?.textContent ?? '';
        const isWhole = text.includes('Total Vendas') && text.includes('Top 10 Clientes por LTV');
        const isWaiting = document.querySelector('main :is(.mantine-Skeleton-root, .mantine-Loader-root)');
        // False keeps the wait going. Otherwise the page's clock comes back, which has run since
        // this navigation began.
        return isWhole && !isWaiting && performance.now();
      });
      times.push(Number(await end.jsonValue()));
    }
    await context.close();
    times.sort((a, b) => a - b);
    return {
      value: times[0]!,
      detail: `the quickest of ${times.map((ms) => ms.toFixed(0)).join(', ')} ms`,
    };
  },
};
