/*
 * Takes one salesperson through a day on a phone-sized screen and checks that nothing is lost or
 * doubled. The starting figures are read first, then one order goes out with a signal and the rest
 * of the work is done without one. After a restart of the app the screens are compared with start
 * plus change, and once the signal is back the backend is asked directly. A last order then checks
 * the saved copies again, so each part builds on the sums of the part before.
 */
import { type BrowserContext, expect, type Page } from '@playwright/test';
import { addProduct, choose, openOrderFor, showTab, total, typeOnKeypad } from './orderForm';
import { waitUntilReadyForTheRoad, waitUntilSynced } from './ready';
import { signIn } from './signIn';
import { test } from './test';

test.use({
  permissions: ['geolocation'],
  geolocation: { latitude: -22.9056, longitude: -47.0608 },
  viewport: { width: 390, height: 844 },
});

/**
 * Keeps the digits alone, so "R$ 1.234,56" becomes 123456 and a count such as "12" stays 12. Whole
 * cents add up exactly, and a missing text gives 0.
 */
const toCents = (text: string | null | undefined) => Number((text ?? '').replace(/\D/g, ''));

/** What stands under a title: money in cents, or a number. */
async function figure(page: Page, title: string): Promise<number> {
  // The three nearest ancestors come in document order, the widest first. Reading them in reverse
  // tries the closest one first, so a neighbour's figure is taken only if nothing nearer has one.
  const place = page.getByText(title, { exact: true }).first().locator('xpath=ancestor::*[position()<=3]');
  const figures = async () => {
    for (const text of (await place.allInnerTexts()).reverse()) {
      // The title goes first, so that a digit in it can't pass for the figure.
      const [, found] = text.replace(title, '').match(/(R\$\s?[\d.]+,\d\d|\b\d+\b)/) ?? [];
      if (found) return toCents(found);
    }
    // A shown "0" is a found text and gives 0; null is kept for a figure that isn't there yet.
    return null;
  };
  await expect.poll(figures).not.toBeNull();
  return (await figures())!;
}

const STOCK_OF_1066 = '/estoque?busca=1066';

const visits = (page: Page) => page.getByRole('list', { name: 'Visitas' }).getByRole('article');
const visit = (page: Page, name: string) => visits(page).filter({ hasText: name }).first();

async function sendOrder(page: Page): Promise<number> {
  // Read before saving, while the form still shows it.
  const value = toCents(await total(page).locator('b').textContent());
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  return value;
}

/** The answer is lost after the backend has taken the write, as on a line that breaks. */
async function loseAnswers(context: BrowserContext, path: string, times: number) {
  let left = times;
  await context.route(`**/rest/v1/${path}*`, async (route) => {
    // Reads pass and don't use up the count; once it is at zero, writes pass too.
    if (route.request().method() === 'GET' || left === 0) return route.fallback();
    left -= 1;
    // The fetch really reaches the backend, and only then does the page see a broken connection.
    // An abort alone would be a write that never arrived.
    await route.fetch();
    await route.abort('connectionreset');
  });
}

test('a whole day without signal: each screen knows what was done, and the backend has it once', async ({
  page: morning,
  context,
}) => {
  // The three polls of the backend may wait 90, 60 and 60 seconds by themselves.
  test.setTimeout(240_000);
  // Taken before the first order, so that the queries at the end leave older rows out.
  const since = new Date().toISOString();
  // The rows are compared at the end, by the salesperson's own right.
  const asked = morning.waitForRequest((request) => request.url().includes('/rest/v1/pedidos'));
  // The wait above is set up before the sign-in, since a request that had already gone by would
  // not be caught.
  await signIn(morning, 'vendedor@exemplo.com.br');
  const backend = new URL((await asked).url()).origin;
  const apikey = (await asked).headers().apikey!;
  await waitUntilReadyForTheRoad(morning);
  await waitUntilSynced(morning, ['pedidos', 'itens', 'metas', 'flex', 'telas']);
  // Other orders may already count in these figures, so they are read and not assumed; the later
  // checks add the day's work to them.
  const soldBefore = await figure(morning, 'Vendas Hoje');
  const ordersBefore = await figure(morning, 'Pedidos Hoje');
  await morning.goto('/flex');
  const flexBefore = await figure(morning, 'Saldo Líquido');
  await morning.goto('/metas');
  const goalBefore = await figure(morning, 'Meta de Faturamento');
  await morning.goto(STOCK_OF_1066);
  const stockBefore = await figure(morning, 'Disponível');

  // Saved a moment before the signal goes.
  await openOrderFor(morning, '2097');
  await addProduct(morning, '1263', '48');
  const online = await sendOrder(morning);
  // Without this wait the signal could go while the order is on its way, and two orders would be
  // pending later instead of one.
  await expect(morning.getByText('Pedido criado com sucesso!')).toBeVisible();
  await context.setOffline(true);

  // An order with a discount on a visit, another visit without a sale.
  await morning.goto('/roteiro');
  const open = visits(morning).filter({ has: morning.getByRole('button', { name: 'Justificar' }) });
  // evaluateAll doesn't wait for elements, so the list has to be there first.
  await expect(open.first()).toBeVisible();
  // A visit leaves this filter once its button is gone. The names are kept to find both cards
  // again, which takes at least two open visits.
  const [sold, missed] = (await open.evaluateAll((cards) =>
    cards.map((card) => card.getAttribute('aria-label')),
  )) as [string, string];
  await visit(morning, sold).getByRole('button', { name: 'Pedido' }).click();
  await showTab(morning, 'Capa');
  await choose(morning, 'Condição de Pagamento', 'vista');
  await showTab(morning, 'Itens');
  const line = await addProduct(morning, '1066', '12');
  await line.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(morning, '6');
  const onVisit = await sendOrder(morning);
  await expect(visit(morning, sold)).toContainText('Realizada');
  await visit(morning, missed).getByRole('button', { name: 'Justificar' }).click();
  await morning.getByText('Não visitei o cliente').click();
  await morning.getByRole('button', { name: /^Motivo/ }).click();
  await morning.getByRole('option', { name: 'Cliente fechado' }).click();
  await morning.getByRole('dialog').getByRole('button', { name: 'Salvar' }).click();
  await expect(visit(morning, missed)).toContainText('Não Realizada');

  // A new customer.
  const name = `Empório da Serra ${Date.now()}`;
  await morning.goto('/clientes');
  await morning.getByRole('button', { name: 'Novo Cliente' }).click();
  // The signal is already gone, so this code has to come without the backend.
  await expect(morning.getByLabel('Código')).toHaveValue(/^CLI\d+$/);
  await morning.getByLabel('Razão Social').fill(name);
  await morning.getByRole('button', { name: 'Cadastrar' }).click();
  await expect(morning.getByText('Cliente salvo localmente')).toBeVisible();

  // The app is closed, and opened again an hour later, though not on another day.
  await morning.close();
  const midnight = new Date().setHours(23, 59, 0, 0);
  // At 14:00 the app opens at 15:00, but at 23:30 it opens at 23:59, because a new day would start
  // the figures of "Hoje" anew.
  await context.clock.install({ time: Math.min(Date.now() + 3_600_000, midnight) });
  const page = await context.newPage();
  const customers = page.getByRole('list', { name: 'Clientes' }).getByRole('article');
  /** Every screen of a salesperson, with what the day has changed there. */
  const screens: Record<string, (() => Promise<void>) | null> = {
    '/': async () => {
      // The order still waiting on the device counts like the one sent: 100000 before, 25000
      // online and 9000 on the visit make 134000 cents. The poll gives a figure that shows early
      // time to settle.
      await expect.poll(() => figure(page, 'Vendas Hoje')).toBe(soldBefore + online + onVisit);
      await expect.poll(() => figure(page, 'Pedidos Hoje')).toBe(ordersBefore + 2);
    },
    '/pedidos': async () => {
      await expect(page.getByRole('list', { name: 'Pedidos' }).getByText(/2097/).first()).toBeVisible();
      // Only the order from the visit waits; the first one was confirmed before the signal went.
      await expect(page.getByText('Pedidos pendentes de envio')).toContainText('1');
    },
    '/roteiro': async () => {
      await expect(visit(page, sold)).toContainText('Realizada');
      await expect(visit(page, missed)).toContainText('Não Realizada');
    },
    '/clientes': async () => {
      await page.getByRole('searchbox', { name: 'Buscar clientes' }).fill(name);
      await expect(customers).toHaveCount(1);
    },
    '/flex': () => expect.poll(() => figure(page, 'Saldo Líquido')).toBeLessThan(flexBefore),
    '/metas': () =>
      expect.poll(() => figure(page, 'Meta de Faturamento')).toBe(goalBefore + online + onVisit),
    // Only the order on the visit took this product, so 500 would become 488.
    [STOCK_OF_1066]: () => expect.poll(() => figure(page, 'Disponível')).toBe(stockBefore - 12),
    '/acoes': null,
    '/operacoes': null,
    '/clientes/prospeccao': null,
    '/vendedores': null,
    '/trade': null,
    '/trade/clientes': null,
  };
  for (const [path, knowsTheDay] of Object.entries(screens)) {
    await page.goto(path);
    // The path goes along as the message, so that a failure names its screen.
    await expect(page.getByText(/^Cópia salva há/), path).toHaveCount(1);
    await expect(page.getByRole('status', { name: 'Carregando' }), path).toHaveCount(0);
    await expect(page.getByText(/ainda não foram salvos|Não foi possível carregar/), path).toHaveCount(0);
    // Screens with null get the common checks alone.
    await knowsTheDay?.();
  }

  // Set up while still offline, so that the first write of each kind after the return is hit. The
  // app has to send it again, and the counts below show whether that made a second row.
  await loseAnswers(context, 'rpc/create_pedido_com_itens', 1);
  await loseAnswers(context, 'clientes', 1);
  await loseAnswers(context, 'roteiros_visita', 1);
  await context.setOffline(false);
  await page.goto('/pedidos');

  // The key is found by its ending, whatever stands before it.
  const session = await page.evaluate(() =>
    JSON.parse(Object.entries(localStorage).find(([key]) => key.endsWith('-auth-token'))![1]),
  );
  const rows = async (query: string) => {
    const headers = { apikey, Authorization: `Bearer ${session.access_token}` };
    return (await page.request.get(`${backend}/rest/v1/${query}`, { headers })).json();
  };
  const mine = `vendedor_id=eq.${(await rows(`vendedores?select=id&user_id=eq.${session.user.id}`))[0].id}`;
  const columns = 'valor_total,status,itens_pedido(quantidade)';
  // An array must match in length too, so a doubled order fails here. Sorted by creation, the
  // online one comes first; 12345 cents are compared as 123.45.
  await expect
    .poll(() => rows(`pedidos?select=${columns}&created_at=gte.${since}&${mine}&order=created_at`), {
      timeout: 90_000,
    })
    .toMatchObject([
      { valor_total: online / 100, itens_pedido: [{ quantidade: 48 }] },
      { valor_total: onVisit / 100, itens_pedido: [{ quantidade: 12 }] },
    ]);
  await expect
    .poll(() => rows(`clientes?select=id&razao_social=eq.${encodeURIComponent(name)}`), { timeout: 60_000 })
    .toHaveLength(1);
  // Sorted by status, the two rows don't depend on which was sent first.
  await expect
    .poll(
      async () =>
        (await rows(`roteiros_visita?select=status&data_visita=gte.${since}&order=status`)).map(
          ({ status }: { status: string }) => status,
        ),
      { timeout: 60_000 },
    )
    .toEqual(['nao_realizada', 'realizada']);
  await expect(page.getByText('Pedidos pendentes de envio')).toHaveCount(0, { timeout: 30_000 });

  // One more with a signal; the next form brings the stock without it to the device, and then the signal goes.
  await openOrderFor(page, '2097');
  await addProduct(page, '1066', '10');
  const last = await sendOrder(page);
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();
  // The page's clock was set ahead, so the time must come from the page to be comparable with what
  // the app notes.
  const sentAt = await page.evaluate(() => Date.now());
  await openOrderFor(page, '2097');
  const stockReadAt = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('offline:catalogReadiness')!).answeredAt.produtos);
  // Only an answer later than the last order has its 10 units taken off.
  await expect.poll(stockReadAt).toBeGreaterThan(sentAt);
  // The balance comes as a decimal. Rounding is needed below, as 19.99 * 100 gives
  // 1998.9999999999998 and not 1999.
  const [account] = await rows(`flex_account?select=current_balance&${mine}`);
  await context.setOffline(true);
  // Three orders count by now, and of product 1066 12 + 10 = 22 units are gone.
  const sales = online + onVisit + last;
  for (const [path, title, expected] of [
    ['/', 'Vendas Hoje', soldBefore + sales],
    ['/metas', 'Meta de Faturamento', goalBefore + sales],
    ['/flex', 'Saldo Líquido', Math.round(account.current_balance * 100)],
    [STOCK_OF_1066, 'Disponível', stockBefore - 22],
  ] as const) {
    await page.goto(path);
    await expect(page.getByText(/^Cópia salva há/), path).toHaveCount(1);
    await expect.poll(() => figure(page, title), path).toBe(expected);
  }
});
