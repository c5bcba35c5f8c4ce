/*
 * Checks that pages left open over midnight ask for the new day's figures without being touched.
 * The browser's clock is set to one minute before today's midnight and then moved forward. Success
 * is a request whose start or end fits the new day, so the listener has to be set up before the
 * clock jumps.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('in an app left open over midnight the sales of the day begin anew', async ({ page }) => {
  const midnight = new Date();
  midnight.setHours(0, 0, 0, 0);
  await page.clock.install({ time: new Date(midnight.getTime() - 60_000) });
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.goto('/pedidos');
  await expect(page.getByText(/^R\$/).first()).toBeVisible();
  // Answers that still arrive would draw the page anew by themselves.
  await page.waitForLoadState('networkidle');

  // Not awaited here: the request comes only after the jump, and a listener set up later could
  // miss it.
  const readsSalesOfNewDay = page.waitForRequest(
    (request) =>
      request.url().endsWith('/rpc/get_vendas_desde') &&
      request.postDataJSON().p_inicio === midnight.toISOString(),
  );
  await page.clock.fastForward('02:00');
  await readsSalesOfNewDay;
});

test('the start page reads the new day by itself', async ({ page }) => {
  const midnight = new Date();
  midnight.setHours(0, 0, 0, 0);
  await page.clock.install({ time: new Date(midnight.getTime() - 60_000) });
  await signIn(page, 'vendedor@exemplo.com.br');
  await expect(page.getByText('Vendas Hoje')).toBeVisible();
  await page.waitForLoadState('networkidle');

  // The sales are asked for up to the end of tomorrow.
  const end = new Date(midnight);
  // If the new day is the 10th, the end is the 12th at 0:00. The day before would have asked up to
  // the 11th, so an earlier request does not match.
  end.setDate(end.getDate() + 2);
  const readsNewDay = page.waitForRequest(
    (request) =>
      request.url().endsWith('/rpc/get_relatorio_vendas') &&
      request.postDataJSON().p_fim === end.toISOString(),
  );
  // This means thirty minutes and already passes midnight, to about 0:29; the next jump adds two
  // minutes. The listener accepts the request from either one.
  await page.clock.fastForward('30:00');
  await expect(page.getByText(/vs ontem/).first()).toBeVisible();
  await page.clock.fastForward('02:00');
  await readsNewDay;
});
