import type { Measure } from '../measure.ts';

const STARTS = 5;
const SLOWED = 4;

/** Runs in the page from its first moment, so that nothing between the browser and this program counts. */
function noteWhenUsable() {
  const timer = setInterval(() => {
    const text = document.body?.textContent ?? '';
    if (!/Olá, /.test(text) || !/R\$/.test(text) || !/Novo Pedido/.test(text)) return;
    clearInterval(timer);
    document.documentElement.dataset.usableAt = String(performance.now());
  }, 10);
}

export const measure: Measure = {
  what: 'start without a network to a usable home screen, processor slowed four times',
  aim: 1500,
  unit: ' ms',
  async take({ app, browser }) {
    const { signIn, address } = await app();
    const first = await signIn(browser, 'vendedor@exemplo.com.br');
    const context = first.context();
    const isReady = async () =>
      localStorage.getItem('offline:catalogReadiness') !== null &&
      navigator.serviceWorker.controller !== null &&
      (await caches.match('/index.html')) !== undefined;
    await first.waitForFunction(isReady, null, { timeout: 180_000 });
    // The first day's results are saved in idle moments.
    await first.waitForTimeout(5_000);
    await first.close();
    await context.setOffline(true);

    const times: number[] = [];
    for (let start = 0; start < STARTS; start++) {
      const page = await context.newPage();
      await page.addInitScript(noteWhenUsable);
      const devtools = await context.newCDPSession(page);
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
      await page.goto(address);
      const usable = page.locator('html[data-usable-at]');
      times.push(Number(await usable.getAttribute('data-usable-at', { timeout: 30_000 })));
      await page.close();
    }
    await context.close();
    times.sort((a, b) => a - b);
    return {
      value: times[0]!,
      detail: `the quickest of ${times.map((ms) => ms.toFixed(0)).join(', ')} ms`,
    };
  },
};
